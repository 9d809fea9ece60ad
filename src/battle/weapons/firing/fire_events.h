#pragma once

#include "battle/weapons/timestamps.h"
#include "net/protocol/shared_marker.h"

namespace game {

// To the weapon, one after the other, from whatever pulls its trigger.
struct FireEvent : EcsEvent {};         // the shot leaves
struct FireFollowEvent : EcsEvent {};   // what it hits
struct FireSustainEvent : EcsEvent {};  // weapons that fire on and on

/// A shot has left the barrel; on every machine.
struct BarrelDirectionEvent : TimestampedEvent, SharedMarker {
  Vector3 Direction;
  FIELDS(TimestampedEvent, Direction)
};

/// Then, for those who are pushed: how strong the shot was, 0 to 1.
struct ShotStrengthEvent : EcsEvent {
  float Scale = 1;
  FIELDS(EcsEvent, Scale)
};

/// Sends a weapon the events of one shot.
void FireWeapon(IEntity& weapon, float strength = 1);

/// The next barrel is the one with this number.
struct MuzzleIndexEvent : EcsEvent, SharedMarker {
  int Index = 0;
  FIELDS(EcsEvent, Index)
};
/// The weapon moves on to its next barrel.
struct MuzzleAdvanceEvent : EcsEvent {};

// Shots that leave some time after the trigger.
struct DelayedFireEvent : EcsEvent {};  // the trigger
struct DelayedShotEvent : EcsEvent {};  // the shot

// Fire control came to rest; sent one after the other.
struct FireStoppedEvent : EcsEvent {};
struct FireStopFollowEvent : EcsEvent {};
/// The trigger was let go, and the shot goes to this place.
struct FireReleasedEvent : EcsEvent {
  Vector3 Position;
  FIELDS(EcsEvent, Position)
};

}  // namespace game
