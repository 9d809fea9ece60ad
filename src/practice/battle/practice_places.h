#pragma once

#include "practice/battle/practice_topic.h"

namespace game {

/// Where vehicles appear, and when they become solid.
class PracticePlaces : public BattleTopic {
 public:
  explicit PracticePlaces(PracticeBattle& battle);
  void OnReturn(PracticeFighter& fighter) override;
  void OnCommand(INetCommand& command) override;

  MovementState FirstPlaceOf(const PracticeFighter& fighter) const;
  void Return(PracticeFighter& fighter);                // to a safe place, as a ghost
  void EndGhost(const PracticeFighter& fighter);        // the vehicle becomes solid
  bool IsFree(const Vector3& place, float room) const;  // metres

 private:
  std::vector<Vector3> SafePlaces(const PracticeFighter& fighter) const;
  void Appear(PracticeFighter& fighter);
  bool TouchesAnother(const PracticeFighter& fighter) const;
  void EndGhostLater(const PracticeFighter& fighter, double pause);

  std::map<int, int> tries;  // places that a fighter has had in this life, by number
};

}  // namespace game
