#pragma once

#include "framework/component.h"
#include "net/protocol/shared_marker.h"

namespace game {

// How a weapon shoots. All of it stands on the weapon's entity and comes from the server. Angles in degrees.
// `Mend` puts standard values in place of numbers that nobody could shoot with, and tells the log.

// How it aims: one of these.

struct BarrelShotSettings : PlainComponent, SharedMarker {
  float Range = 0, Extent = 0;
  float BarrelFraction = 0;  // where on the barrel its rays start: 0 at the pivot, 1 at the muzzle
  FIELDS(PlainComponent, Range, Extent, BarrelFraction)
  void Mend();
};
/// Rays start at the muzzle; the gun tilts between these limits.
struct AimSettings : PlainComponent, SharedMarker {
  float Range = 0;
  float MaxUp = 0, MaxDown = 0;  // both positive
  FIELDS(PlainComponent, Range, MaxUp, MaxDown)
  void Mend();
};
/// Rays through all targets in a cone.
struct ConeAimSettings : PlainComponent, SharedMarker {
  float Range = 0;
  float MaxUp = 0, MaxDown = 0, HalfWidth = 0;
  FIELDS(PlainComponent, Range, MaxUp, MaxDown, HalfWidth)
  void Mend();
};
/// The shot's direction is given.
struct DirectedShotSettings : PlainComponent, SharedMarker {
  float Range = 0;
  FIELDS(PlainComponent, Range)
  void Mend();
};

// Which rays.

/// Rays on both sides of the central one, in one or more planes.
struct RayFanSettings : PlainComponent, SharedMarker {
  float Angle = 0;  // of the outermost rays
  int Count = 0;    // on each side
  int Rows = 0;     // planes
  FIELDS(PlainComponent, Angle, Count, Rows)
  void Mend();
};
/// Rays below and above the central one.
struct TwoSidedFanSettings : PlainComponent, SharedMarker {
  float FirstAngle = 0, SecondAngle = 0;  // of the lowest and of the highest ray
  int FirstCount = 0, SecondCount = 0;
  FIELDS(PlainComponent, FirstAngle, SecondAngle, FirstCount, SecondCount)
  void Mend();
};
struct ConeFanSettings : PlainComponent, SharedMarker {
  float RaysPerDegree = 0;
  FIELDS(PlainComponent, RaysPerDegree)
  void Mend();
};
/// Parallel rays around the central one; also on projectiles.
struct RingSettings : PlainComponent {
  float Radius = 0;
  float Count = 0;  // one ray for every whole number from 0 on that is smaller
  FIELDS(PlainComponent, Radius, Count)
  void Mend();
};

// Which target.

/// What each further target in a row still counts, in percent.
struct PierceFalloff : PlainComponent, SharedMarker {
  float Percent = 0;
  FIELDS(PlainComponent, Percent)
};
/// The weapon keeps a current target between shots.
struct TargetSelectionSettings : PlainComponent, SharedMarker {
  float Interval = 0;  // seconds between two reports of the same target
  bool SelectsSurface = false;
  FIELDS(PlainComponent, Interval, SelectsSurface)
};
/// The weapon looks for targets by itself.
struct AutoTargetingSettings : PlainComponent, SharedMarker {
  float Period = 1;  // seconds
  FIELDS(PlainComponent, Period)
};

// How hard it hits; impulses in units of 50,000 N for one physics step.

struct ImpactStrength : PlainComponent, SharedMarker {
  float Impulse = 0;
  FIELDS(PlainComponent, Impulse)
};
struct ImpactRange : PlainComponent, SharedMarker {
  float Upper = 0, Lower = 0;
  FIELDS(PlainComponent, Upper, Lower)
};
/// Full strength up to the inner radius, and from the outer one on this many percent.
struct FalloffSettings : PlainComponent, SharedMarker {
  float InnerRadius = 0, OuterRadius = 0, MinPercent = 0;
  FIELDS(PlainComponent, InnerRadius, OuterRadius, MinPercent)
};
/// The same for a blast, by the shooter's distance.
struct RangeFalloff : FalloffSettings {};
/// Each further target in a row gets this many percent of the one before.
struct PierceAttenuation : PlainComponent, SharedMarker {
  float Percent = 0;
  FIELDS(PlainComponent, Percent)
};
/// The shot explodes: everything that the blast sees this far away is hit too.
struct AreaRadius : PlainComponent, SharedMarker {
  float Radius = 0;
  float TargetHeight = 0;  // above a target's ground point, where the blast looks first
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

// What else leaves the barrel.

struct ProjectileSettings : PlainComponent, SharedMarker {
  float StandOff = 0;  // metres that it keeps from what it starts at and hits
  float Speed = 0;     // m/s
  FIELDS(PlainComponent, StandOff, Speed)
  void Mend();
};
struct ProjectileWeaponValue : PlainComponent, SharedMarker {
  int Value = 0;  // goes with every hit
  FIELDS(PlainComponent, Value)
};

// When it fires.

struct ShotCooldownSettings : PlainComponent, SharedMarker {
  float Seconds = 0;
  FIELDS(PlainComponent, Seconds)
};
struct ReadinessSettings : PlainComponent, SharedMarker {
  float ChargeTime = 1, DrainTime = 1;  // seconds for a change by 1
  FIELDS(PlainComponent, ChargeTime, DrainTime)
};
struct ShotDelay : PlainComponent, SharedMarker {
  float Seconds = 0;
  FIELDS(PlainComponent, Seconds)
};
/// How fast the gun tilts.
struct ElevationDrive : PlainComponent, SharedMarker {
  float MaxSpeed = 0;      // degrees/s
  float Acceleration = 0;  // degrees/s²
  FIELDS(PlainComponent, MaxSpeed, Acceleration)
  void Mend();
};

}  // namespace game
