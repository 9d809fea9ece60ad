#pragma once

#include "battle/weapons/targeting/targeting_data.h"
#include "framework/system.h"

namespace game {

struct FalloffSettings;
struct HitSnapshot;

/// Base of weapon systems. Adds rays to a targeting pass, and turns hits into pushes.
class CombatMath : public EntityLookup {
 public:
  static constexpr float ImpactScale = 50000;  // newtons for an impulse of 1

  // These functions only add rays; `CastRaysEvent` traces them. Angles are in degrees.
  static RayTargetingResult& CastRay(const Vector3& origin, const Vector3& direction, float angle, TargetingData& data);
  static RayTargetingResult& CastRayMarked(const Vector3& origin, const Vector3& direction, float angle,
                                           TargetingData& data);
  /// Adds rays that are each turned by `-step` around the axis, relative to the ray before.
  static void CastRayFan(const Vector3& origin, const Vector3& direction, const Vector3& axis, float step, int count,
                         TargetingData& data);

  static float SplashFalloff(float distance, const FalloffSettings& settings);  // 1 is full strength
  static float RayDensityFor(float distance);

  /// Returns the force of a hit in newtons, in the direction of the shot.
  static Vector3 ImpactForce(const HitSnapshot& hit, float impulse, float factor);
  void ApplyImpact(IEntity& weapon, const HitSnapshot& hit, float impulse, float factor);
  /// Pushes all hit objects. Each gets `percent` of the force on the object before.
  void ApplySplashImpacts(IEntity& weapon, const std::vector<HitSnapshot>& hits, float impulse, float percent);

  static inline Injected<TargetingPools> RayResultPool;
};

}  // namespace game
