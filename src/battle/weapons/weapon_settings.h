#pragma once

#include "framework/component.h"
#include "net/protocol/shared_marker.h"

namespace game {

// Settings of a weapon. The server adds them to the weapon's entity. Angles are in degrees. `Mend` replaces unusable
// numbers with defaults, and logs them.

// How the weapon aims. A weapon has one of these four components.

struct BarrelShotSettings : PlainComponent, SharedMarker {
  float Range = 0, Extent = 0;
  float BarrelFraction = 0;  // where the rays start on the barrel: 0 at the pivot, 1 at the muzzle
  FIELDS(PlainComponent, Range, Extent, BarrelFraction)
  void Mend();
};
/// The rays start at the muzzle. The gun can be raised by up to `MaxUp` and lowered by up to `MaxDown`.
struct AimSettings : PlainComponent, SharedMarker {
  float Range = 0;
  float MaxUp = 0, MaxDown = 0;  // both positive
  FIELDS(PlainComponent, Range, MaxUp, MaxDown)
  void Mend();
};
/// Aims at all targets in a cone in front of the gun.
struct ConeAimSettings : PlainComponent, SharedMarker {
  float Range = 0;
  float MaxUp = 0, MaxDown = 0, HalfWidth = 0;
  FIELDS(PlainComponent, Range, MaxUp, MaxDown, HalfWidth)
  void Mend();
};
/// Shoots towards a given point, or in the direction of the raised or lowered gun.
struct DirectedShotSettings : PlainComponent, SharedMarker {
  float Range = 0;
  FIELDS(PlainComponent, Range)
  void Mend();
};

// Which rays the weapon casts.

/// Rays on both sides of the central ray, in one or more planes.
struct RayFanSettings : PlainComponent, SharedMarker {
  float Angle = 0;  // between the central ray and the outermost rays
  int Count = 0;    // on each side
  int Rows = 0;     // number of planes
  FIELDS(PlainComponent, Angle, Count, Rows)
  void Mend();
};
/// Rays below and above the central ray.
struct TwoSidedFanSettings : PlainComponent, SharedMarker {
  float FirstAngle = 0, SecondAngle = 0;  // angles of the lowest and the highest ray
  int FirstCount = 0, SecondCount = 0;
  FIELDS(PlainComponent, FirstAngle, SecondAngle, FirstCount, SecondCount)
  void Mend();
};
struct ConeFanSettings : PlainComponent, SharedMarker {
  float RaysPerDegree = 0;
  FIELDS(PlainComponent, RaysPerDegree)
  void Mend();
};
/// A ring of parallel rays around the central ray. Projectiles use this, too.
struct RingSettings : PlainComponent {
  float Radius = 0;
  float Count = 0;  // number of rays; fractions are rounded up
  FIELDS(PlainComponent, Radius, Count)
  void Mend();
};

// Which target the weapon prefers.

/// How much each further target on a ray counts, in percent of the target before.
struct PierceFalloff : PlainComponent, SharedMarker {
  float Percent = 0;
  FIELDS(PlainComponent, Percent)
};
/// On a weapon that keeps its current target between shots.
struct TargetSelectionSettings : PlainComponent, SharedMarker {
  float Interval = 0;  // seconds between two reports of the same target
  bool SelectsSurface = false;
  FIELDS(PlainComponent, Interval, SelectsSurface)
};
/// On a weapon that searches for targets automatically.
struct AutoTargetingSettings : PlainComponent, SharedMarker {
  float Period = 1;  // seconds between two searches
  FIELDS(PlainComponent, Period)
};

// How hard the weapon hits. An impulse of 1 is a force of 50,000 N during one physics step.

struct ImpactStrength : PlainComponent, SharedMarker {
  float Impulse = 0;
  FIELDS(PlainComponent, Impulse)
};
struct ImpactRange : PlainComponent, SharedMarker {
  float Upper = 0, Lower = 0;
  FIELDS(PlainComponent, Upper, Lower)
};
/// Full strength up to the inner radius, then decreasing to `MinPercent` at the outer radius.
struct FalloffSettings : PlainComponent, SharedMarker {
  float InnerRadius = 0, OuterRadius = 0, MinPercent = 0;
  FIELDS(PlainComponent, InnerRadius, OuterRadius, MinPercent)
};
/// Reduces the push of an explosion by its distance from the shooter.
struct RangeFalloff : FalloffSettings {};
/// How hard each further target on a ray is pushed, in percent of the target before.
struct PierceAttenuation : PlainComponent, SharedMarker {
  float Percent = 0;
  FIELDS(PlainComponent, Percent)
};
/// On a weapon whose shots explode. The explosion hits all targets within the radius, except behind obstacles.
struct AreaRadius : PlainComponent, SharedMarker {
  float Radius = 0;
  float TargetHeight = 0;  // metres above a target's position: the point that is checked first
  FIELDS(PlainComponent, Radius, TargetHeight)
};
struct SplashSettings : PlainComponent, SharedMarker {
  float MaxRadius = 0, MinRadius = 0, MinPercent = 0;
  FIELDS(PlainComponent, MaxRadius, MinRadius, MinPercent)
};
struct RecoilStrength : PlainComponent, SharedMarker {
  float Value = 0;
  FIELDS(PlainComponent, Value)
};

// Projectiles.

struct ProjectileSettings : PlainComponent, SharedMarker {
  float StandOff = 0;  // metres between the projectile and the muzzle, or the hit surface
  float Speed = 0;     // m/s
  FIELDS(PlainComponent, StandOff, Speed)
  void Mend();
};
struct ProjectileWeaponValue : PlainComponent, SharedMarker {
  int Value = 0;  // sent with every hit
  FIELDS(PlainComponent, Value)
};

// When the weapon fires.

struct ShotCooldownSettings : PlainComponent, SharedMarker {
  float Seconds = 0;
  FIELDS(PlainComponent, Seconds)
};
struct ReadinessSettings : PlainComponent, SharedMarker {
  float ChargeTime = 1, DrainTime = 1;  // seconds for a change of WeaponReadiness by 1
  FIELDS(PlainComponent, ChargeTime, DrainTime)
};
struct ShotDelay : PlainComponent, SharedMarker {
  float Seconds = 0;
  FIELDS(PlainComponent, Seconds)
};
/// How fast the gun is raised and lowered.
struct ElevationDrive : PlainComponent, SharedMarker {
  float MaxSpeed = 0;      // degrees/s
  float Acceleration = 0;  // degrees/s²
  FIELDS(PlainComponent, MaxSpeed, Acceleration)
  void Mend();
};

}  // namespace game
