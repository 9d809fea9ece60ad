#pragma once

#include "practice/battle/practice_topic.h"

namespace game {

/// Decides where vehicles appear, and when they become solid.
class PracticePlaces : public BattleTopic {
 public:
  explicit PracticePlaces(PracticeBattle& battle);
  void OnReturn(PracticeFighter& fighter) override;
  void OnCommand(INetCommand& command) override;

  MovementState FirstPlaceOf(const PracticeFighter& fighter) const;
  MovementState NextPlaceOf(const PracticeFighter& fighter);  // a safe place; another one at each call
  void Return(PracticeFighter& fighter);                      // the vehicle returns as a ghost, at a safe place
  void EndGhost(const PracticeFighter& fighter);              // makes the vehicle solid
  bool IsFree(const Vector3& place, float room) const;        // `room` in metres

 private:
  std::vector<Vector3> SafePlaces(const PracticeFighter& fighter) const;
  void Appear(PracticeFighter& fighter);
  bool TouchesAnother(const PracticeFighter& fighter) const;
  void EndGhostLater(const PracticeFighter& fighter, double pause);

  std::map<int, int> tries;  // places tried in the current life, by the number of the fighter
};

}  // namespace game
