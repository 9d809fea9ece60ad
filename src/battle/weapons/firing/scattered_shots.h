#pragma once

#include "battle/vehicle/bot_brain.h"
#include "battle/vehicle/vehicle_state.h"
#include "battle/weapons/timestamps.h"
#include "framework/node.h"
#include "net/protocol/shared_marker.h"

namespace game {

// Shots of many pellets. The frame of a shot is the random seed, so that its pellets always get the same directions.

/// On a weapon that fires pellets: the frame of its last shot, which is the random seed of the pellets.
struct FrameStampComponent : EcsComponent, SharedMarker {
  int Frame = 0;
  FIELDS(EcsComponent, Frame)
};

/// On a weapon that shoots in the direction of its turret, not along the ray that `TargetSelection` has chosen.
struct StraightShotMarker : PlainComponent, SharedMarker {};

/// To the weapon: a shot in this direction. The frame is the random seed of its pellets.
struct StampedDirectionEvent : TimestampedEvent {
  Vector3 Direction;
  int Frame = 0;
  FIELDS(TimestampedEvent, Direction, Frame)
};

/// For code that shows pellets. If this client fires a weapon with a FrameStampComponent, StampedDirectionEvent
/// announces the shot. BarrelDirectionEvent announces all other shots.
struct ScatteredShots {
  template <class WeaponNode>
  struct Unstamped : WeaponNode {
    Lacks<FrameStampComponent> HasNoStamp;
  };
  template <class WeaponNode>
  struct Stamped : WeaponNode {
    Has<FrameStampComponent> Stamp;
  };
  /// A vehicle that another client controls.
  template <class VehicleNode>
  struct OfOthers : VehicleNode {
    Lacks<DriveInputComponent> HasNoPerson;
    Lacks<BotBrain> HasNoBot;
  };
};

}  // namespace game
