#pragma once

#include "practice/battle/practice_topic.h"

namespace game {

struct HitSnapshot;

/// Produces the effects of active modules.
class PracticeModules : public BattleTopic {
 public:
  explicit PracticeModules(PracticeBattle& battle);
  void OnStart() override;

  void Use(PracticeFighter& user, const PracticeModule& module);
  bool IsShielded(const Vector3& from, const Vector3& to) const;  // whether a shield stops this shot
  /// Removes a drone that was hit. Does nothing for other entities, and for drones of the shooter's side.
  void ShootDownDrone(const EntityPointer& hit, const PracticeFighter& shooter);
  /// Adds the settings of a module whose effect the player's client calculates.
  static void AddSettings(std::vector<ComponentPointer>& components, const PracticeModule& module);

 private:
  void OnHits(const Targets& source, const std::vector<HitSnapshot>& hits, float damage);
  void Shake(const PracticeFighter& user, bool isUpwards);
  void Repair(PracticeFighter& user, float healthOfAStep);
  bool HasRoomForShield(const PracticeFighter& user) const;
  void RaiseShield(const PracticeFighter& user, float seconds);
  void Hide(PracticeFighter& user, float seconds);
  void SendDrone(PracticeFighter& user, float seconds);
  void ShootWithDrone(PracticeFighter& user, EntityId drone);
  void UseThoseOfBots();

  struct Shield {
    Vector3 Position;
    Quaternion Orientation;
  };
  std::map<EntityId, Shield> shields;
  std::size_t nextUser = 0;  // index of the bot that is asked next to use its module
};

}  // namespace game
