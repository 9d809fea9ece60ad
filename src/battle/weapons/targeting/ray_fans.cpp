/*
 * Fills a targeting pass with rays and traces them. On `CollectRaysEvent`, the components of a
 * weapon decide its pattern: a wheel of fans, a fan to two sides, or one central ray if it has
 * neither. A shooter with `RingSettings` works from `TargetingRequestEvent` instead, and runs the
 * tracing and the resolving of hits itself. On `CastRaysEvent`, rays are traced along their own
 * directions, and for weapons with a `SpreadPattern` a late handler then replaces those hits with
 * the hits of scattered directions.
 */
#include "battle/weapons/barrels/barrel_pose.h"
#include "battle/weapons/combat_math.h"
#include "battle/weapons/targeting/ray_targeting.h"
#include "battle/weapons/targeting/spread_pattern.h"
#include "battle/weapons/weapon_settings.h"
#include "model/vehicle/model_objects.h"

namespace game {

namespace {

/// Adds a single ray for weapons without a fan of rays.
class CentralRaySystem : public CombatMath {
 public:
  // Both fans cast a central ray of their own, so weapons with either are left out here.
  struct WeaponNode : Node {
    Lacks<RayFanSettings> HasNoFan;
    Lacks<TwoSidedFanSettings> HasNoSides;
  };
  CentralRaySystem() { On<&CentralRaySystem::AddCentralRay>(); }

  void AddCentralRay(CollectRaysEvent& event, WeaponNode&) {
    // With a single ray there is nothing to choose from, so it becomes the best one at once.
    event.Data->Best = &CastRay(event.Data->Origin, event.Data->Direction, 0, *event.Data);
  }
};

/// Adds fans of rays in several planes, like the spokes of a wheel.
class TargetingFanSystem : public CombatMath {
 public:
  struct WeaponNode : Node {
    Has<RayFanSettings> Fan;
    Has<MuzzlePoints> Muzzles;
    Has<SceneObjectComponent> Barrel;
  };
  TargetingFanSystem() { On<&TargetingFanSystem::CastRays>(); }

  void CastRays(CollectRaysEvent& event, WeaponNode& weapon) {
    TargetingData& data = *event.Data;
    RayFanSettings& fan = *weapon.Fan;
    // Comes first because `Count` and `Rows` are divisors below.
    fan.Mend();
    CastRay(data.Origin, data.Direction, 0, data);
    Vector3 axis = BarrelPose(*weapon.Muzzles, *weapon.Barrel).Left();
    const float step = fan.Angle / static_cast<float>(fan.Count);
    // Half a turn is enough, since each row casts to both sides of the centre: 3 rows lie 60
    // degrees apart and make 6 spokes.
    const Quaternion nextRow = Quaternion::AngleAxis(180 / static_cast<float>(fan.Rows), data.Direction);
    for (int row = 0; row < fan.Rows; ++row) {
      CastRayFan(data.Origin, data.Direction, axis, step, fan.Count, data);
      CastRayFan(data.Origin, data.Direction, axis, -step, fan.Count, data);
      // Turning the axis around the central ray tilts the plane of the next fan.
      axis = nextRow * axis;
    }
  }
};

/// Adds rays below and above the central ray.
class VerticalFanSystem : public CombatMath {
 public:
  struct WeaponNode : Node {
    Has<TwoSidedFanSettings> Fan;
    Has<MuzzlePoints> Muzzles;
    Has<SceneObjectComponent> Barrel;
  };
  VerticalFanSystem() { On<&VerticalFanSystem::CastRays>(); }

  void CastRays(CollectRaysEvent& event, WeaponNode& weapon) {
    TargetingData& data = *event.Data;
    TwoSidedFanSettings& fan = *weapon.Fan;
    fan.Mend();
    CastRay(data.Origin, data.Direction, 0, data);
    const Vector3 axis = BarrelPose(*weapon.Muzzles, *weapon.Barrel).Left();
    auto addSide = [&](float angle, int count) {
      // A count of 0 leaves this side out and avoids a division by zero. An angle of 10 with 5
      // rays gives steps of 2 degrees.
      if (count > 0) CastRayFan(data.Origin, data.Direction, axis, angle / static_cast<float>(count), count, data);
    };
    addSide(fan.FirstAngle, fan.FirstCount);
    // `SecondAngle` is an amount like `FirstAngle`; the sign sends its rays to the opposite side.
    addSide(-fan.SecondAngle, fan.SecondCount);
  }
};

/// Adds a ring of parallel rays around the central ray, and completes the targeting pass.
class RingTargetingSystem : public CombatMath {
 public:
  struct ShooterNode : Node {
    Has<RingSettings> Ring;
  };
  RingTargetingSystem() { On<&RingTargetingSystem::CastRing>(); }

  void CastRing(TargetingRequestEvent& event, ShooterNode& shooter) {
    TargetingData& data = *event.Data;
    RingSettings& ring = *shooter.Ring;
    ring.Mend();
    CastRay(data.Origin, data.Direction, 0, data);
    // At right angles to the ray, so that turning it around the ray draws the ring.
    const Vector3 side = Vector3::Cross(data.Direction, Vector3::Up).Normalized();
    // 8 rays stand 45 degrees apart.
    const float step = 360 / ring.Count;
    for (int i = 0; static_cast<float>(i) < ring.Count; ++i) {
      Vector3 offset = Quaternion::AngleAxis(static_cast<float>(i) * step, data.Direction) * side * ring.Radius;
      // Only the origin moves. The direction stays the same, which keeps the rays parallel and
      // their angle 0.
      CastRay(data.Origin + offset, data.Direction, 0, data);
    }
    // Tracing comes before resolving, because the handlers of `ResolveHitsEvent` work on the hits
    // that tracing has put into the same data.
    CastRaysEvent cast(data);
    ScheduleEventOnNode(cast, shooter);
    ResolveHitsEvent resolve(data);
    ScheduleEventOnNode(resolve, shooter);
  }
};

/// Traces each ray in many scattered directions instead of its own, and adds all hits to this ray.
class SpreadTraceSystem : public CombatMath {
 public:
  struct WeaponNode : Node {
    Has<SpreadPattern> Pattern;
    Has<RayTargeting> Targeting;
    Has<MuzzlePoints> Muzzles;
  };
  // Late, so that the plain trace of `RayCastSystem` is over and its hits can be discarded.
  SpreadTraceSystem() { OnLate<&SpreadTraceSystem::TraceSpread>(); }

  void TraceSpread(CastRaysEvent& event, WeaponNode& weapon) {
    for (RayTargetingResult* ray : event.Data->Results) Trace(*event.Data, *ray, weapon);
  }

 private:
  static std::size_t Trace(const TargetingData& data, RayTargetingResult& ray, WeaponNode& weapon) {
    // Cleared once, before the loop, so that the hits of all scattered directions add up in this
    // ray.
    ray.ClearHits();
    const Vector3 direction = ray.Direction;
    // `Refill` traces along `ray.Direction`, which the loop therefore overwrites. The original is
    // put back on leaving, for whoever reads the ray afterwards.
    ScopeExit restore([&] { ray.Direction = direction; });
    const Transform& muzzle = *weapon.Muzzles->Current();
    // The pattern gets the ray's direction relative to the muzzle, together with the muzzle's
    // rotation.
    auto directions = weapon.Pattern->GenerateDirections(muzzle.Rotation(), muzzle.InverseTransformVector(direction));
    for (const Vector3& scattered : directions) {
      ray.Direction = scattered;
      weapon.Targeting->Refill(data.Distance, ray);
    }
    return directions.size();
  }
};

/// Traces the rays of a targeting pass.
class RayCastSystem : public EntityLookup {
 public:
  struct ShooterNode : Node {
    Has<RayTargeting> Targeting;
  };
  struct OtherShooterNode : Node {
    Has<AltRayTargeting> Targeting;
  };
  // The targeting component that a shooter carries decides which handler traces its rays.
  RayCastSystem() {
    On<&RayCastSystem::CastRays>();
    On<&RayCastSystem::CastOtherRays>();
  }
  void CastRays(CastRaysEvent& event, ShooterNode& shooter) { shooter.Targeting->CastAll(*event.Data); }
  void CastOtherRays(CastRaysEvent& event, OtherShooterNode& shooter) { shooter.Targeting->CastAll(*event.Data); }
};

}  // namespace

INSTALL("BattleInstaller.RegisterCoreSystems", 500, CentralRaySystem);
INSTALL("BattleInstaller.RegisterCoreSystems", 500, TargetingFanSystem);
INSTALL("BattleInstaller.RegisterCoreSystems", 500, VerticalFanSystem);
INSTALL("BattleInstaller.RegisterCoreSystems", 500, RingTargetingSystem);
INSTALL("BattleInstaller.RegisterCoreSystems", 67, SpreadTraceSystem);
INSTALL("BattleInstaller.RegisterCoreSystems", 500, RayCastSystem);

}  // namespace game
