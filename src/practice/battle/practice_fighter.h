#pragma once

#include "battle/vehicle/sync/movement.h"
#include "menus/results/result_tables.h"
#include "net/server/game_server.h"
#include "practice/practice_rules.h"
#include "practice/timeline.h"

namespace game {

/// A player in a battle: vehicle, movement and result. The player is a person or a bot.
class PracticeFighter {
 public:
  PracticeFighter(const ServerWorld& world, const Timeline& clock, EntityId idsAbove, int number, int side)
      : Number(number), Side(side), world(world), clock(clock), first(idsAbove) {}
  PracticeFighter(const PracticeFighter&) = delete;

  const int Number, Side;
  const ServerClient* Client = nullptr;  // of a person; null for a bot
  PracticeVehicle Vehicle;
  ResultRecord Result;
  double StrongerUntil = 0;  // seconds; shots do more damage until then
  double FliesUntil = 0;     // seconds; until then, the vehicle may be jumping without having reported it
  double HiddenUntil = 0;    // seconds; enemies cannot see the vehicle until then
  int Life = 0;              // number of the current life; delayed calls for an earlier life do nothing
  bool HasLeft = false;      // the player has left the battle, and does not count for its result

  bool IsPerson() const { return Client != nullptr; }
  EntityId PlayerId() const { return first + 100 + Number; }
  EntityId VehicleId() const { return first + 200 + Number; }
  EntityId WeaponId() const { return first + 300 + Number; }
  bool Has(EntityId id) const { return id == PlayerId() || id == VehicleId() || id == WeaponId(); }
  ServerEntity& PlayerEntity() const { return world.Get(PlayerId()); }
  ServerEntity& VehicleEntity() const { return world.Get(VehicleId()); }
  ServerEntity& WeaponEntity() const { return world.Get(WeaponId()); }

  bool IsHere() const;   // false without a vehicle, for example after the player has left the battle
  bool IsAlive() const;  // in the battle, and able to drive

  // Movement of the vehicle.
  void Appear(const MovementState& place);
  /// Handles a message about the vehicle's movement. Messages from before its last appearance are ignored.
  void Hear(const MovementPacket& packet);
  bool IsOutdated(const MovementPacket& packet) const;
  bool HasMoved() const { return hasMoved; }
  const SpawnMovementComponent& Latest() const { return latest; }  // from the last messages
  const MovementState& Movement() const { return latest.State; }
  Vector3 Position() const { return latest.State.Position; }
  Vector3 PresentPosition() const;  // estimated, because the vehicle has moved since the last message
  /// Returns the direction of the turret.
  Vector3 Aim() const { return Heading() * Quaternion::Euler(0, latest.TurretAngle, 0) * Vector3::Forward; }
  Quaternion Heading() const { return Quaternion::Euler(0, latest.State.Orientation.EulerAngles().Y, 0); }

 private:
  const ServerWorld& world;
  const Timeline& clock;
  const EntityId first;

  SpawnMovementComponent latest;
  bool hasMoved = false;  // since the vehicle appeared
  double appearedAt = 0;  // seconds
  double heardAt = 0;     // seconds
};

}  // namespace game
