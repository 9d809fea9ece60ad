#pragma once

#include "practice/battle/practice_topic.h"

namespace game {

/// How the slot of an active module looks and loads.
struct AbilityKind {
  EntityId Module = 0;    // on the market; 0 is the repair kit
  const char* Icon = "";  // on the screen
  float Pause = 20;       // seconds until the next use

  static const AbilityKind& Of(EntityId module);
};

/// What active modules do when they are used.
class PracticeAbilities : public BattleTopic {
 public:
  explicit PracticeAbilities(PracticeBattle& battle);
  void OnStart() override;

  void Use(PracticeFighter& user, const PracticeAbility& ability);
  /// For the slot of a module whose effect the player's machine calculates itself.
  static void AddSettings(std::vector<ComponentPointer>& components, const PracticeAbility& ability);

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
