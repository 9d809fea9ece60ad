#include "battle/world/effects/timed_deactivation.h"

#include "battle/world/effects/pooled_object.h"

namespace game {

/// A delayed call, since an effect that hid itself earlier gets no frames and has to go back all the same.
void TimedDeactivation::OnEnable() {
  CancelInvoke();
  InvokeAfter(Delay, &TimedDeactivation::Deactivate);
}

void TimedDeactivation::Deactivate() {
  if (!Enabled()) return;
  if (Ref<IPooledObject> item = GetComponent<IPooledObject>()) {
    item->Release(true);
  } else {
    GetGameObject()->SetActive(false);
  }
}

}  // namespace game
