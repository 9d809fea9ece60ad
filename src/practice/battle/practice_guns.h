#pragma once

#include "practice/battle/practice_topic.h"

namespace game {

struct HitSnapshot;

/// Loads the guns, and counts what they hit.
class PracticeGuns : public BattleTopic {
 public:
  explicit PracticeGuns(PracticeBattle& battle);
  void OnReady() override;  // what appears where the person's shots land

  void ShareWeapon(const PracticeFighter& fighter);
  void FireRapidly(const PracticeFighter& fighter, float seconds);

 private:
  struct Magazine {
    int Shells = 0;  // that are left
    bool IsRapid = false;
  };
  void OnShot(const PracticeFighter& shooter);
  /// `share` is that of the gun's damage.
  void OnHits(PracticeFighter& shooter, const std::vector<HitSnapshot>& hits, float share = 1);
  void SetShells(const PracticeFighter& fighter, int shells);
  float PauseOf(const PracticeFighter& fighter) const;  // until the next shot; seconds
  void SetPause(const PracticeFighter& fighter);

  std::map<int, Magazine> magazines;  // by the number of the fighter
};

}  // namespace game
