#pragma once

#include "practice/battle/practice_topic.h"

namespace game {

/// What active modules do when they are used.
class PracticeModules : public BattleTopic {
 public:
  explicit PracticeModules(PracticeBattle& battle);
  void OnStart() override;

  void Use(PracticeFighter& user, const PracticeModule& module);
  /// For the slot of a module whose effect the player's machine calculates itself.
  static void AddSettings(std::vector<ComponentPointer>& components, const PracticeModule& module);

 private:
  void Shake(bool isUpwards);
  void Repair(float healthOfAStep);
  bool HasRoomForShield(const PracticeFighter& user) const;
  void RaiseShield(const PracticeFighter& user, float seconds);
  bool IsShielded(const Vector3& from, const Vector3& to) const;
  void SendDrone(PracticeFighter& user, float seconds);
  void ShootWithDrone(PracticeFighter& user, EntityId drone);
  void UseThoseOfBots();

  struct Shield {
    Vector3 Position;
    Quaternion Orientation;
  };
  std::map<EntityId, Shield> shields;
  std::size_t nextUser = 0;  // of the bots' modules
};

}  // namespace game
