#pragma once

#include "battle/weapons/barrels/barrel_pose.h"
#include "battle/weapons/timestamps.h"
#include "net/protocol/shared_marker.h"

namespace game {

class IEntity;

/// How the gun tilts; up is positive.
struct GunElevationState : TimestampedComponent {
  float Angle = 0;    // degrees
  Vector3 Direction;  // in which it aims
  float Speed = 0;    // degrees/s, never negative
  int LastDirection = 0;
  bool Moving = false;
  FIELDS(TimestampedComponent, Angle, Direction, Speed, LastDirection, Moving)

  static float TiltOf(const IEntity& weapon);  // 0 without a drive
  /// Where the weapon shoots: ahead, unless it tilts.
  static Vector3 DirectionOf(const IEntity& weapon, const BarrelPose& barrel);
};
/// Where the gun aims now.
struct AimPoint : PlainComponent {
  Vector3 Point;
  bool Several = false;  // the vehicle has more than one gun
  float Angle = 0;       // the gun's when the point was published last
  FIELDS(PlainComponent, Point, Several, Angle)
  bool IsPublished = false;
};
/// What the others know of it.
struct PublishedAimPoint : EcsComponent, SharedMarker {
  Vector3 Point;
  bool Several = false;
  FIELDS(EcsComponent, Point, Several)
};

}  // namespace game
