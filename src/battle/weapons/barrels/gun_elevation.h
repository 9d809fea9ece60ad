#pragma once

#include "battle/weapons/barrels/barrel_pose.h"
#include "battle/weapons/timestamps.h"
#include "net/protocol/shared_marker.h"

namespace game {

class IEntity;

/// How far a gun is raised (positive) or lowered (negative).
struct GunElevationState : TimestampedComponent {
  float Angle = 0;    // degrees
  Vector3 Direction;  // direction of the gun in world space
  float Speed = 0;    // degrees/s, never negative
  int LastDirection = 0;
  bool Moving = false;
  FIELDS(TimestampedComponent, Angle, Direction, Speed, LastDirection, Moving)

  static float TiltOf(const IEntity& weapon);  // degrees; 0 without an ElevationDrive
  /// Returns the direction of a shot, including the elevation of the gun.
  static Vector3 DirectionOf(const IEntity& weapon, const BarrelPose& barrel);
};
/// The point that the gun aims at now.
struct AimPoint : PlainComponent {
  Vector3 Point;
  bool Several = false;  // the vehicle has more than one gun
  float Angle = 0;       // the gun's angle when the point was last published
  FIELDS(PlainComponent, Point, Several, Angle)
  bool IsPublished = false;
};
/// The aim point that other players receive.
struct PublishedAimPoint : EcsComponent, SharedMarker {
  Vector3 Point;
  bool Several = false;
  FIELDS(EcsComponent, Point, Several)
};

}  // namespace game
