/*
 * Runs an effect's timeline: Play schedules the hiding and showing of listed objects, tells the
 * listeners and may arm an automatic stop. Enabling the hub restores the objects, and disabling it
 * cancels what is pending, so each activation starts afresh.
 */
#include "fx/vehicle_model/hub/effect_hub.h"

namespace game {

Ref<EffectFadeHub> EffectFadeHub::FindAbove(const Component& member) {
  // Starts at the parent, so a hub on the member's own object is not found. The nearest one above
  // wins.
  for (Ref<Transform> place = member.GetTransform()->Parent(); place; place = place->Parent()) {
    if (Ref<EffectFadeHub> hub = place->GetComponent<EffectFadeHub>()) return hub;
  }
  return {};
}

void EffectFadeHub::Play(const EffectPlayArgs& args) {
  for (const auto& entry : hidden.Entries) InvokeAfter(entry.Delay, &EffectFadeHub::HideNext);
  for (const auto& entry : shown.Entries) InvokeAfter(entry.Delay, &EffectFadeHub::ShowNext);
  Played.Invoke(*this, args);
  // Stays armed until ResetObjects, so playing again does not schedule a second stop.
  if (AutoStopMode != 0 || AutoStopArmed) return;
  AutoStopArmed = true;
  InvokeAfter(AutoStopDelay, &EffectFadeHub::StopAndHide);
}

void EffectFadeHub::StopAndHide() {
  RaiseStopped();
  GetGameObject()->SetActive(false);
}

void EffectFadeHub::ResetObjects() {
  hidden.SwitchAll(true);
  shown.SwitchAll(false);
  AutoStopArmed = false;
}
void EffectFadeHub::CancelAll() {
  CancelInvoke();
  hidden.Next = shown.Next = 0;
}

void EffectFadeHub::SwitchList::Add(const Ref<GameObject>& object, float delay) {
  if (Entries.size() >= MaximumObjects) ThrowIndexError(MaximumObjects, MaximumObjects);
  Entries.push_back({object, delay});
}
void EffectFadeHub::SwitchList::SwitchAll(bool on) const {
  // Iterates over a copy, because switching an object can run code that adds entries to this list.
  for (const Entry& entry : std::vector(Entries)) {
    if (entry.Object) entry.Object->SetActive(on);
  }
}
void EffectFadeHub::SwitchList::SwitchNext(bool on) {
  Ref<GameObject> object = At(Entries, static_cast<std::ptrdiff_t>(Next)).Object;
  // Wraps around, so that after a complete run the next Play begins with the first object again.
  Next = (Next + 1) % Entries.size();
  if (object) object->SetActive(on);
}

}  // namespace game
