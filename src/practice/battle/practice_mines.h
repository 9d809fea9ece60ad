#pragma once

#include "practice/battle/practice_topic.h"

namespace game {

/// Manages objects that explode when a vehicle comes near: mines of players, and barrels of the map.
class PracticeMines : public BattleTopic {
 public:
  explicit PracticeMines(PracticeBattle& battle);
  void OnReady() override;
  void OnGone(PracticeFighter& left) override { RemoveThoseOf(left); }

  void Lay(PracticeFighter& owner, float bonus);
  void RemoveThoseOf(const PracticeFighter& owner);
  static void AddBlast(std::vector<ComponentPointer>& components, float radius, float impulse);  // `radius` in metres

 private:
  struct Mine {
    PracticeFighter* Owner = nullptr;  // null for a barrel
    float Damage = 0;
  };
  void PlaceBarrel(const Vector3& place);
  void ReplaceBarrel(EntityId barrel, const Vector3& place, double pause);
  void Remove(EntityId mine);

  std::map<EntityId, Mine> mines;
};

}  // namespace game
