#pragma once

#include "battle/weapons/barrels/muzzle_points.h"

namespace game {

struct SceneObjectComponent;

/// Where a weapon's current barrel is and points, in the world. For the length of one call.
struct BarrelPose {
  BarrelPose(const game::MuzzlePoints& muzzles, const SceneObjectComponent& barrel);

  const game::MuzzlePoints& MuzzlePoints;
  const Ref<Transform> BarrelTransform;

  int CurrentIndex() const { return MuzzlePoints.CurrentIndex; }
  Vector3 MuzzlePosition() const { return PointAlongBarrel(1); }
  Vector3 AxisPoint() const { return PointAlongBarrel(0); }  // behind the muzzle, level with the barrel's pivot
  Vector3 PointAlongBarrel(float fraction) const;
  Vector3 MuzzleCentre() const;  // of all barrels
  Vector3 Forward() const { return BarrelTransform->Forward(); }
  Vector3 Left() const { return -BarrelTransform->Right(); }
  Vector3 Up() const { return BarrelTransform->Up(); }
};

/// The same, asked from the muzzles alone.
struct IndexedTransformList {
  const game::MuzzlePoints& MuzzlePoints;

  int CurrentIndex() const { return MuzzlePoints.CurrentIndex; }
  Vector3 CurrentPosition() const { return MuzzlePoints.Current()->Position(); }
  Vector3 CurrentLocalOffset() const { return PointAlongBarrel(0); }  // in the world, on the barrel's axis
  Vector3 PointAlongBarrel(float fraction) const;
  Vector3 Centre() const;
  Vector3 CurrentRotation() const { return MuzzlePoints.Current()->Forward(); }  // the direction of fire
  Vector3 CurrentLeft() const { return -MuzzlePoints.Current()->Right(); }
  Vector3 CurrentUp() const { return MuzzlePoints.Current()->Up(); }
};

}  // namespace game
