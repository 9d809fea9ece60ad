#pragma once

#include "practice/battle/practice_topic.h"

namespace game {

/// Shares entities that appear during a battle and disappear before its end.
class PracticeObjects : public BattleTopic {
 public:
  using BattleTopic::BattleTopic;

  ServerEntity& Share(std::vector<ComponentPointer> components, std::string text);
  ServerEntity& ShareFor(double seconds, std::vector<ComponentPointer> components, std::string text);
  void Vanish(EntityId object);  // marks the object as destroyed, and removes it after its effect

 private:
  int count = 0;  // ids used so far
};

}  // namespace game
