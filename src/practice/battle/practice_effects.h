#pragma once

#include "practice/battle/practice_topic.h"

namespace game {

/// Shows on vehicles what happens to them: modules at work, heat and fire.
class PracticeEffects : public BattleTopic {
 public:
  using BattleTopic::BattleTopic;
  void OnStart() override;

  /// Adds a component to the vehicle for this time. If the vehicle already has such a component, it stays longer.
  void Show(const PracticeFighter& fighter, const ComponentPointer& effect, double seconds);
  void Heat(const PracticeFighter& victim);  // after a hit of a flame thrower

 private:
  void CoolDown();

  std::map<std::pair<EntityId, const ClassInfo*>, double> ends;  // times in seconds, by vehicle and component
};

}  // namespace game
