/*
 * Hides, shows or destroys objects after a time, by delayed calls or by watching the clock.
 */
#include "fx/timed_objects.h"

namespace game {

REGISTER(DelayedDeactivate);

void DelayedDeactivate::OnEnable() {
  // A call left from an earlier activation would end the new period too soon. The new delay starts
  // in the next `Update`.
  CancelInvoke(&DelayedDeactivate::Deactivate);
  Pending = true;
}
void DelayedDeactivate::Update() {
  if (!Pending) return;
  Pending = false;
  InvokeAfter(Delay, &DelayedDeactivate::Deactivate);
}

void TimedSelfDestroy::Start() {
  Object::Destroy(DestroyRoot ? GetTransform()->Root()->GetGameObject() : GetGameObject(), Delay);
}

void DelayedActivation::OnDisable() {
  CancelInvoke(&DelayedActivation::ActivateTarget);
  DeactivateTarget();
}

void DestroyAtTime::Update() {
  if (Time::Now() > DestroyTime) Destroy(GetGameObject());
}

}  // namespace game
