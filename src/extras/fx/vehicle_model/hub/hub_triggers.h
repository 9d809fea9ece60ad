#pragma once

#include "fx/vehicle_model/hub/effect_hub.h"

namespace game {

/// Plays its effect whenever its object is enabled.
class HubPlayTrigger : public Behaviour {
 public:
  FIELDS(Behaviour)
  Ref<EffectFadeHub> Hub;
  bool Started = false;

  void Start() override;
  void OnEnable() override;

 private:
  void Play();
};

/// Creates copies of an effect, one after the other.
class HubRepeater : public Behaviour {
 public:
  Ref<GameObject> ClonePrefab;
  float Interval = 0.3f, Duration = 3;  // seconds
  FIELDS(Behaviour, ClonePrefab, Interval, Duration)

  std::vector<Ref<GameObject>> Clones;
  Ref<EffectFadeHub> Hub;
  int NextClone = 0, StoppedClones = 0, CloneCount = 0;
  bool Started = false;

  void Start() override;
  void OnEnable() override;
  void ScheduleClones();
  void ShowNextClone();
  void OnClonePlayed(EffectFadeHub& clone, const EffectPlayArgs& args) { Hub->Play(args); }
  void OnCloneStopped(EffectFadeHub& clone);

 private:
  void AddClone();
};

}  // namespace game
