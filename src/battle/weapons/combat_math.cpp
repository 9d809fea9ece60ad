/*
 * Provides the shared calculations of weapon systems: it adds rays to a targeting pass and turns
 * hits into ImpactEvents. The rays come from RayResultPool, and TargetingData keeps pointers to
 * them. The functions for impacts attach both the weapon and the hit entity to the event.
 */
#include "battle/weapons/combat_math.h"

#include "battle/weapons/hits/hit_snapshot.h"
#include "battle/weapons/hits/impact_event.h"
#include "battle/weapons/weapon_settings.h"

namespace game {

RayTargetingResult& CombatMath::CastRay(const Vector3& origin, const Vector3& direction, float angle,
                                        TargetingData& data) {
  RayTargetingResult& ray = RayResultPool->TakeRay().Init(origin, direction, angle);
  data.Results.push_back(&ray);
  return ray;
}
RayTargetingResult& CombatMath::CastRayMarked(const Vector3& origin, const Vector3& direction, float angle,
                                              TargetingData& data) {
  RayTargetingResult& ray = CastRay(origin, direction, angle, data);
  ray.Marked = true;
  return ray;
}

// Does not cast the middle ray itself. A step of 2 and a count of 3 give rays turned by -2, -4 and
// -6, stored with the angles 2, 4 and 6.
void CombatMath::CastRayFan(const Vector3& origin, const Vector3& direction, const Vector3& axis, float step, int count,
                            TargetingData& data) {
  float angle = 0;
  for (int i = 0; i < count; ++i) {
    angle += step;
    CastRay(origin, Quaternion::AngleAxis(-angle, axis) * direction, std::fabs(angle), data);
  }
}

// Falls linearly from 1 at the inner radius to MinPercent at the outer one. With radii of 5 and 15
// and 20 percent, a distance of 10 gives 0.6. Equal or swapped radii give 1, which also avoids a
// division by 0.
float CombatMath::SplashFalloff(float distance, const FalloffSettings& settings) {
  const auto& [inner, outer, percent] = std::tie(settings.InnerRadius, settings.OuterRadius, settings.MinPercent);
  if (outer - inner <= 0 || distance <= inner) return 1;
  if (distance >= outer) return percent * 0.01f;
  return ((outer - distance) * (100 - percent) / (outer - inner) + percent) * 0.01f;
}

// Grows with the distance up to 8: about 5.6 at 5, and 8 at 10.
float CombatMath::RayDensityFor(float distance) { return std::min(8.0f, 1 / (2 * std::atan(0.9f / (2 * distance)))); }

Vector3 CombatMath::ImpactForce(const HitSnapshot& hit, float impulse, float factor) {
  return hit.Direction.Normalized() * impulse * ImpactScale * factor;
}

void CombatMath::ApplyImpact(IEntity& weapon, const HitSnapshot& hit, float impulse, float factor) {
  ImpactEvent impact(hit.Point, ImpactForce(hit, impulse, factor), factor);
  NewEvent(impact).Attach(hit.Entity).Attach(weapon).Schedule();
}

// The order of the hits matters: with 50 percent, the factors are 1, 0.5 and 0.25.
void CombatMath::ApplySplashImpacts(IEntity& weapon, const std::vector<HitSnapshot>& hits, float impulse,
                                    float percent) {
  float factor = 1;
  for (const HitSnapshot& hit : hits) {
    ImpactEvent impact(hit.Point, ImpactForce(hit, impulse, factor), factor);
    NewEvent(impact).Attach(weapon).Attach(hit.Entity).Schedule();
    factor *= percent * 0.01f;
  }
}

}  // namespace game
