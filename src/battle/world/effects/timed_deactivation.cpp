#include "battle/world/effects/timed_deactivation.h"

#include "battle/world/effects/pooled_object.h"

namespace game {

/// Uses a delayed call, because an effect that is already inactive has no updates, but must still return to its pool.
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
