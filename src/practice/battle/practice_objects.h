#pragma once

#include "practice/battle/practice_topic.h"

namespace game {

/// Entities that appear during a battle and disappear before its end.
class PracticeObjects : public BattleTopic {
 public:
  using BattleTopic::BattleTopic;

  ServerEntity& Share(std::vector<ComponentPointer> components, std::string text);
  ServerEntity& ShareFor(double seconds, std::vector<ComponentPointer> components, std::string text);
  void Vanish(EntityId object);  // after the client has shown its end

 private:
  int count = 0;  // that have appeared
};

}  // namespace game
