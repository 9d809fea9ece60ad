#pragma once

#include "battle/weapons/timestamps.h"
#include "net/protocol/shared_marker.h"

namespace game {

// To the weapon, for each shot, in this order.
struct FireEvent : EcsEvent {};         // the shot leaves the barrel
struct FireFollowEvent : EcsEvent {};   // finds out what the shot hits
struct FireSustainEvent : EcsEvent {};  // only for weapons that fire continuously

/// To the weapon, on every client: a shot has left the barrel.
struct BarrelDirectionEvent : TimestampedEvent, SharedMarker {
  Vector3 Direction;
  FIELDS(TimestampedEvent, Direction)
};

/// To the weapon, after FireFollowEvent: the strength of the shot, 0 to 1. It scales the recoil and the push of the
/// hit.
struct ShotStrengthEvent : EcsEvent {
  float Scale = 1;
  FIELDS(EcsEvent, Scale)
};

/// Sends a weapon the events of one shot.
void FireWeapon(IEntity& weapon, float strength = 1);

/// To the weapon: the barrel with this index fires next.
struct MuzzleIndexEvent : EcsEvent, SharedMarker {
  int Index = 0;
  FIELDS(EcsEvent, Index)
};
/// To the weapon: switches to its next barrel.
struct MuzzleAdvanceEvent : EcsEvent {};

// To a weapon that fires with a delay.
struct DelayedFireEvent : EcsEvent {};  // the trigger was pulled
struct DelayedShotEvent : EcsEvent {};  // the shot leaves the barrel

// To a weapon that has stopped firing, in this order.
struct FireStoppedEvent : EcsEvent {};
struct FireStopFollowEvent : EcsEvent {};
/// To the weapon: the trigger was released, and the shot goes to this position.
struct FireReleasedEvent : EcsEvent {
  Vector3 Position;
  FIELDS(EcsEvent, Position)
};

}  // namespace game
