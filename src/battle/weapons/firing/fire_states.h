#pragma once

#include "battle/weapons/timestamps.h"
#include "net/protocol/shared_marker.h"
#include "services/loop/game_time.h"

namespace game {

// Weapons that charge are in one of these states at a time.

struct TriggerWaitState : PlainComponent, SharedMarker {};
struct TriggerDownState : PlainComponent, SharedMarker {};
struct ReadyToFireState : PlainComponent {};
struct FiringState : PlainComponent {};
struct DrainingState : PlainComponent {};
struct ResetState : PlainComponent {};
struct StandbyState : PlainComponent {};
/// A weapon that was ready when the fire key was held: it shoots.
struct TimestampedValueComponent : TimestampedComponent {
  GameTime Time;
  FIELDS(TimestampedComponent, Time)
};
/// The trigger was let go; the flag tells whether a shot had left.
struct TimestampedFlagComponent : TimestampedComponent {
  bool Flag = false;
  FIELDS(TimestampedComponent, Flag)
};

// Weapons whose trigger has to be held.

struct FireIdleState : PlainComponent {};
struct FirePressedState : PlainComponent {};
struct FireChargedState : PlainComponent {};   // held long enough
struct FireReleasedState : PlainComponent {};  // let go, which fires
struct FireShotState : TimestampedComponent {
  float Value = 0;
  Vector3 Direction;
  FIELDS(TimestampedComponent, Value, Direction)
};

struct FireBlocked : PlainComponent, SharedMarker {};  // forces the weapon to idle
struct FireNoticesEnabled : PlainComponent, SharedMarker {};

// One of these says how the trigger works.
struct HoldLevels : PlainComponent, SharedMarker {
  float Level = 0;                      // from 1 on the weapon can fire
  float Lockout = 0;                    // above 0 it ends without notice
  float HoldNeeded = 0, HoldTimer = 0;  // seconds
  float Ceiling = 0;                    // below this level it ends without notice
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
