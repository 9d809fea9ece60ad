#pragma once

#include "menus/results/result_tables.h"
#include "net/movement/movement_packet.h"
#include "net/server/game_server.h"
#include "practice/practice_rules.h"
#include "practice/timeline.h"

namespace game {

/// A player in a battle: what the player drives, where that is, and what the player has done. Number 1 is the person at
/// the machine; all others are bots.
class PracticeFighter {
 public:
  PracticeFighter(const ServerClient& client, const Timeline& clock, EntityId idsAbove, int number, int side)
      : Number(number), Side(side), client(client), clock(clock), first(idsAbove) {}
  PracticeFighter(const PracticeFighter&) = delete;

  const int Number, Side;
  PracticeVehicle Vehicle;
  ResultRecord Result;
  double StrongerUntil = 0;  // shots do more damage until then; seconds
  int Life = 0;              // number of the current life; delayed calls for an earlier one do nothing

  bool IsPerson() const { return Number == 1; }
  EntityId PlayerId() const { return first + 100 + Number; }
  EntityId VehicleId() const { return first + 200 + Number; }
  EntityId WeaponId() const { return first + 300 + Number; }
  bool Has(EntityId id) const { return id == PlayerId() || id == VehicleId() || id == WeaponId(); }
  ServerEntity& PlayerEntity() const { return client.Get(PlayerId()); }
  ServerEntity& VehicleEntity() const { return client.Get(VehicleId()); }
  ServerEntity& WeaponEntity() const { return client.Get(WeaponId()); }

  bool IsHere() const;   // players can leave, and come back
  bool IsAlive() const;  // here, and able to drive

  // Where the vehicle is.
  void Appear(const MovementState& place);
  /// From the machine that drives it. Messages that were sent before the vehicle appeared at a new place are ignored.
  void Hear(const MovementPacket& packet);
  bool HasMoved() const { return hasMoved; }
  const MovementState& Movement() const { return movement; }  // the last that is known
  Vector3 Position() const { return movement.Position; }
  Vector3 PresentPosition() const;  // estimated: the vehicle has driven on since the last message
  Quaternion Heading() const { return Quaternion::Euler(0, movement.Orientation.EulerAngles().Y, 0); }

 private:
  bool IsOutdated(const MovementState& heard) const;

  const ServerClient& client;
  const Timeline& clock;
  const EntityId first;

  MovementState movement;
  bool hasMoved = false;  // since it appeared
  double appearedAt = 0;  // seconds
  double heardAt = 0;     // seconds
  float moveAxis = 0;     // of the last message
};

}  // namespace game
