#pragma once

#include "battle/weapons/hits/hit_snapshot.h"
#include "battle/weapons/hits/target_hit.h"
#include "battle/weapons/timestamped_component.h"
#include "framework/engine/event_builder.h"
#include "net/protocol/shared_marker.h"

namespace game {

/// The last configuration of a weapon to arrive: whatever a weapon needs is added on it.
struct WeaponKindComponent : PlainComponent, SharedMarker {
  std::uint8_t Kind = 0;  // 1 to 11
  FIELDS(PlainComponent, Kind)
};

/// Seconds until the next shot.
struct ShotCooldown : PlainComponent {
  float Value = 0;
  FIELDS(PlainComponent, Value)
};
/// 1 and more: the weapon can shoot. Only on weapons that charge.
struct WeaponReadiness : PlainComponent, SharedMarker {
  float Value = 0;
  FIELDS(PlainComponent, Value)
};

// A weapon with a gauge does not fire while the value is above the limit.
struct WeaponGaugeValue : PlainComponent, SharedMarker {
  float Value = 0;
  FIELDS(PlainComponent, Value)
};
struct WeaponGaugeLimit : PlainComponent, SharedMarker {
  float Value = 0;
  FIELDS(PlainComponent, Value)
};

/// On a weapon while it has a target.
struct CurrentTarget : PlainComponent {
  std::optional<HitSnapshot> Target;
  std::optional<StaticHit> Surface;
  FIELDS(PlainComponent, Target, Surface)
};
/// What the weapon's last pass found.
struct LatestTargetResult : PlainComponent {
  std::optional<HitSnapshot> Target;
  std::optional<StaticHit> Surface;
  FIELDS(PlainComponent, Target, Surface)
};
/// What the others know of the weapon's target.
struct TargetTracking : PlainComponent {
  float LastSentTime = 0, LastCheckTime = 0;  // seconds
  std::optional<HitSnapshot> Target;
  std::optional<StaticHit> Surface;
  FIELDS(PlainComponent, LastSentTime, LastCheckTime, Target, Surface)

  ScheduledEvent Scan;
};
/// The ray that was best in the weapon's last successful pass.
struct TrackedResult : PlainComponent {
  std::optional<int> BestIndex;
  FIELDS(PlainComponent, BestIndex)
};
/// The same target has moved.
struct TargetUpdateEvent : EcsEvent {
  std::optional<HitSnapshot> Target;
  std::optional<StaticHit> Surface;
  FIELDS(EcsEvent, Target, Surface)
};
/// On a weapon that aims by itself.
struct TargetLock : PlainComponent {
  std::shared_ptr<IEntity> Target, Owner;
  FIELDS(PlainComponent, Target, Owner)
};

/// How the gun tilts; up is positive.
struct GunElevationState : TimestampedComponent {
  float Angle = 0;    // degrees
  Vector3 Direction;  // in which it aims
  float Speed = 0;    // degrees/s, never negative
  int LastDirection = 0;
  bool Moving = false;
  FIELDS(TimestampedComponent, Angle, Direction, Speed, LastDirection, Moving)
};
/// Where the gun aims now.
struct AimPoint : PlainComponent {
  Vector3 Point;
  bool Several = false;  // the vehicle has more than one gun
  float Angle = 0;       // the gun's when the point was published last
  FIELDS(PlainComponent, Point, Several, Angle)
};
/// What the others know of it.
struct PublishedAimPoint : EcsComponent, SharedMarker {
  Vector3 Point;
  bool Several = false;
  FIELDS(EcsComponent, Point, Several)
};

}  // namespace game
