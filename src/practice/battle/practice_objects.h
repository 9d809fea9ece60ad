#pragma once

#include "practice/battle/practice_topic.h"

namespace game {

/// Shares entities that appear during a battle and disappear before its end.
class PracticeObjects : public BattleTopic {
 public:
  using BattleTopic::BattleTopic;

  // With a `player`, only this person sees the object.
  ServerEntity& Share(std::vector<ComponentPointer> components, std::string text, EntityId player = 0);
  ServerEntity& ShareFor(double seconds, std::vector<ComponentPointer> components, std::string text,
                         EntityId player = 0);
  /// Shares an entity that a person keeps. The first person's entity has the id `place` in the battle.
  ServerEntity& ShareOwn(const PracticeFighter& person, int place, std::vector<ComponentPointer> components,
                         std::string text, bool isForAll = false);
  void OnGone(PracticeFighter& left) override;
  void Vanish(EntityId object);  // marks the object as destroyed, and removes it after its effect

 private:
  EntityId FreeId();
  ServerEntity& ShareAs(EntityId id, std::vector<ComponentPointer> components, std::string text, EntityId player);

  int count = 0;                       // ids used so far
  std::multimap<int, EntityId> owned;  // entities that people keep, by the number of the person
};

}  // namespace game
