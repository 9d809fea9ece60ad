#pragma once

#include "battle/weapons/timestamps.h"
#include "net/protocol/shared_marker.h"
#include "services/loop/game_time.h"

namespace game {

// States of weapons that charge before each shot.

struct TriggerWaitState : PlainComponent, SharedMarker {};
struct TriggerDownState : PlainComponent, SharedMarker {};
struct ReadyToFireState : PlainComponent {};
struct FiringState : PlainComponent {};
struct DrainingState : PlainComponent {};
struct ResetState : PlainComponent {};
struct StandbyState : PlainComponent {};
/// The weapon is charged and its trigger is held, so it fires after its cooldown.
struct TimestampedValueComponent : TimestampedComponent {
  GameTime Time;
  FIELDS(TimestampedComponent, Time)
};
/// The trigger was released. `Flag` tells whether the weapon had fired.
struct TimestampedFlagComponent : TimestampedComponent {
  bool Flag = false;
  FIELDS(TimestampedComponent, Flag)
};

// States of weapons whose trigger has to be held before they fire.

struct FireIdleState : PlainComponent {};
struct FirePressedState : PlainComponent {};
struct FireChargedState : PlainComponent {};   // the trigger was held long enough
struct FireReleasedState : PlainComponent {};  // the trigger was released, which fires the weapon
struct FireShotState : TimestampedComponent {
  float Value = 0;
  Vector3 Direction;
  FIELDS(TimestampedComponent, Value, Direction)
};

struct FireBlocked : PlainComponent, SharedMarker {};  // keeps the weapon idle
struct FireNoticesEnabled : PlainComponent, SharedMarker {};

// How the trigger works.
struct HoldLevels : PlainComponent, SharedMarker {
  float Level = 0;                      // the weapon can fire if the level is at least 1
  float Lockout = 0;                    // above 0, the release sends no FireStoppedEvent
  float HoldNeeded = 0, HoldTimer = 0;  // seconds
  float Ceiling = 0;                    // if the level is lower, the release sends no FireStoppedEvent
  FIELDS(PlainComponent, Level, Lockout, HoldNeeded, HoldTimer, Ceiling)
};
struct ShotHold : PlainComponent, SharedMarker {
  float HoldNeeded = 0, HoldTimer = 0;
  float ShotValue = 0;
  FIELDS(PlainComponent, HoldNeeded, HoldTimer, ShotValue)
};
struct ReleasePoint : PlainComponent, SharedMarker {
  Vector3 Position;
  FIELDS(PlainComponent, Position)
};
struct TimedHold : PlainComponent, SharedMarker {
  float HoldNeeded = 0, HoldTimer = 0;
  FIELDS(PlainComponent, HoldNeeded, HoldTimer)
};

}  // namespace game
