#pragma once

#include "battle/vehicle/turret/muzzle_points.h"

namespace game {

struct SceneObjectComponent;

/// The position and direction of a weapon's current barrel in world space. Contains references: use it only within one
/// call.
struct BarrelPose {
  BarrelPose(const game::MuzzlePoints& muzzles, const SceneObjectComponent& barrel);

  const game::MuzzlePoints& MuzzlePoints;
  const Ref<Transform> BarrelTransform;

  int CurrentIndex() const { return MuzzlePoints.CurrentIndex; }
  Vector3 MuzzlePosition() const { return PointAlongBarrel(1); }
  Vector3 AxisPoint() const { return PointAlongBarrel(0); }  // on the axis of the barrel, next to the pivot
  Vector3 PointAlongBarrel(float fraction) const;
  Vector3 MuzzleCentre() const;  // centre of all muzzles
  Vector3 Forward() const { return BarrelTransform->Forward(); }
  Vector3 Left() const { return -BarrelTransform->Right(); }
  Vector3 Up() const { return BarrelTransform->Up(); }
};

/// Works like BarrelPose, but needs only the muzzle points.
struct IndexedTransformList {
  const game::MuzzlePoints& MuzzlePoints;

  int CurrentIndex() const { return MuzzlePoints.CurrentIndex; }
  Vector3 CurrentPosition() const { return MuzzlePoints.Current()->Position(); }
  Vector3 CurrentLocalOffset() const { return PointAlongBarrel(0); }  // in world space, on the axis of the barrel
  Vector3 PointAlongBarrel(float fraction) const;
  Vector3 Centre() const;
  Vector3 CurrentRotation() const { return MuzzlePoints.Current()->Forward(); }  // the direction of a shot
  Vector3 CurrentLeft() const { return -MuzzlePoints.Current()->Right(); }
  Vector3 CurrentUp() const { return MuzzlePoints.Current()->Up(); }
};

}  // namespace game
