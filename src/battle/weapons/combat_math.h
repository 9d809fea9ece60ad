#pragma once

#include "battle/weapons/targeting/targeting_data.h"
#include "framework/system.h"

namespace game {

struct FalloffSettings;
struct HitSnapshot;

/// Base of weapon systems: adds rays to a pass, and turns hits into pushes.
class CombatMath : public EntityLookup {
 public:
  static constexpr float ImpactScale = 50000;  // newtons for an impulse of 1

  // They only add rays; the cast phase follows them. Angles in degrees.
  static RayTargetingResult& CastRay(const Vector3& origin, const Vector3& direction, float angle, TargetingData& data);
  static RayTargetingResult& CastRayMarked(const Vector3& origin, const Vector3& direction, float angle,
                                           TargetingData& data);
  /// Turned about the axis by one step more each, against its sense.
  static void CastRayFan(const Vector3& origin, const Vector3& direction, const Vector3& axis, float step, int count,
                         TargetingData& data);

  static float SplashFalloff(float distance, const FalloffSettings& settings);  // 1 is full strength
  static float RayDensityFor(float distance);

  /// Newtons in the hit's direction.
  static Vector3 ImpactForce(const HitSnapshot& hit, float impulse, float factor);
  void ApplyImpact(IEntity& weapon, const HitSnapshot& hit, float impulse, float factor);
  /// Each hit gets `percent` of the push of the one before it.
  void ApplySplashImpacts(IEntity& weapon, const std::vector<HitSnapshot>& hits, float impulse, float percent);

  static inline Injected<TargetingPools> RayResultPool;
};

}  // namespace game
