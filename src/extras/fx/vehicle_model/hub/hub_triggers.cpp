/*
 * Starts effects through the hub above, either once per enabling or as a timed series of clones.
 * The clones are created inactive in Start and reused in each round. A clone's play callback is
 * forwarded to the main hub, and the last clone to stop ends the main effect.
 */
#include "extras/fx/vehicle_model/hub/hub_triggers.h"

namespace game {

void HubPlayTrigger::Start() {
  Hub = EffectFadeHub::FindAbove(*this);
  Play();
  Started = true;
}
// The first OnEnable comes before Start, when Hub is not yet found; Start plays the effect that
// time.
void HubPlayTrigger::OnEnable() {
  if (Started) Play();
}
void HubPlayTrigger::Play() {
  if (Hub) Hub->Play({});
}

void HubRepeater::Start() {
  Hub = EffectFadeHub::FindAbove(*this);
  if (!Hub) return;
  // Duration 1 and Interval 0.25 give 4 clones, shown after 0, 0.25, 0.5 and 0.75 seconds. A
  // negative quotient gives none.
  CloneCount = std::max(TruncToInt32(Duration / Interval), 0);
  for (int i = 0; i < CloneCount; ++i) AddClone();
  ScheduleClones();
  Started = true;
}

void HubRepeater::AddClone() {
  Ref<GameObject> clone = Object::Instantiate(ClonePrefab, GetTransform()->Position(), Quaternion::Identity);
  clone->GetTransform()->SetParent(GetTransform());
  Ref<EffectFadeHub> hub = clone->GetComponent<EffectFadeHub>();
  hub->PassThroughObject = Hub->PassThroughObject;
  hub->PassThroughFlag = Hub->PassThroughFlag;
  hub->TravelDistance = Hub->TravelDistance;
  hub->PassThroughFloatC = Hub->PassThroughFloatC;
  hub->AddListener(this, &HubRepeater::OnClonePlayed);
  hub->PassThroughFloatA = Hub->PassThroughFloatA;
  hub->PassThroughFloatB = Hub->PassThroughFloatB;
  hub->AddStopListener(this, &HubRepeater::OnCloneStopped);
  Clones.push_back(clone);
  clone->SetActive(false);
}

void HubRepeater::OnEnable() {
  if (Started) ScheduleClones();
}
void HubRepeater::ScheduleClones() {
  for (int i = 0; i < CloneCount; ++i) InvokeAfter(static_cast<float>(i) * Interval, &HubRepeater::ShowNextClone);
}
void HubRepeater::ShowNextClone() {
  Ref<GameObject> clone = At(Clones, NextClone);
  // Wraps to 0 after the last clone, so the next round starts with the first one again.
  NextClone = (NextClone + 1) % static_cast<int>(Clones.size());
  clone->SetActive(true);
}

void HubRepeater::OnCloneStopped(EffectFadeHub& clone) {
  clone.GetTransform()->SetPosition(GetTransform()->Position());
  if (++StoppedClones < CloneCount) return;
  // Cleared before the main hub is hidden, so that the next round counts from zero.
  StoppedClones = 0;
  Hub->StopAndHide();
}

}  // namespace game
