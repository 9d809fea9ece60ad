#pragma once

#include "battle/vehicle/vehicle_state.h"
#include "battle/weapons/timestamps.h"
#include "battle/world/bots/bot_brain.h"
#include "framework/node.h"
#include "net/protocol/shared_marker.h"

namespace game {

// Shots of many pellets. Everybody who knows the frame of a shot scatters its pellets alike.

/// On a weapon that scatters: the frame of its last shot, from which the pellets take their random numbers.
struct FrameStampComponent : PlainComponent, SharedMarker {
  int Frame = 0;
  FIELDS(PlainComponent, Frame)
};

/// It shoots where its turret points, not along the best ray of its targeting.
struct StraightShotMarker : PlainComponent, SharedMarker {};

/// A shot into a direction, in a frame that gives it its random numbers.
struct StampedDirectionEvent : TimestampedEvent {
  Vector3 Direction;
  int Frame = 0;
  FIELDS(TimestampedEvent, Direction, Frame)
};

/// For whoever shows the pellets. A weapon with a stamp that is fired at this machine, by the person or by a bot, tells
/// of its shots by StampedDirectionEvent; all others do by BarrelDirectionEvent.
struct ScatteredShots {
  template <class WeaponNode>
  struct Unstamped : WeaponNode {
    Lacks<FrameStampComponent> HasNoStamp;
  };
  template <class WeaponNode>
  struct Stamped : WeaponNode {
    Has<FrameStampComponent> Stamp;
  };
  /// A vehicle that another machine drives.
  template <class VehicleNode>
  struct OfOthers : VehicleNode {
    Lacks<DriveInputComponent> HasNoPerson;
    Lacks<BotBrain> HasNoBot;
  };
};

}  // namespace game
