#pragma once

#include "practice/battle/practice_topic.h"

namespace game {

struct HitSnapshot;

/// Loads the guns, and damages the vehicles that they hit.
class PracticeGuns : public BattleTopic {
 public:
  explicit PracticeGuns(PracticeBattle& battle);
  void OnStart() override;
  void OnReturn(PracticeFighter& fighter) override { FillGauge(fighter); }
  void OnJoin(PracticeFighter& person) override;  // shares the person's mark, which everybody sees on walls

  void ShareWeapon(const PracticeFighter& fighter);
  void FireRapidly(const PracticeFighter& fighter, float seconds);

 private:
  struct Magazine {
    int Shells = 0;     // left in the magazine
    int RapidUses = 0;  // running uses of the module for rapid fire
    int Shots = 0;      // fired so far
  };
  void AddCountdown(std::vector<ComponentPointer>& components) const;
  void OnShot(const PracticeFighter& shooter);
  void SeekTarget(const PracticeFighter& shooter);
  void FillGauge(const PracticeFighter& shooter, float value = 1);
  void DrainGauge(const PracticeFighter& shooter);
  /// `share` is the part of the gun's damage that a hit causes.
  void OnHits(PracticeFighter& shooter, const std::vector<HitSnapshot>& hits, float share = 1);
  void SetShells(const PracticeFighter& fighter, int shells);
  float PauseOf(const PracticeFighter& fighter) const;  // seconds
  void SetPause(const PracticeFighter& fighter);

  std::map<int, Magazine> magazines;  // by the number of the fighter
};

}  // namespace game
