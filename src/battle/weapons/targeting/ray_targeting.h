#pragma once

#include "battle/weapons/targeting/targeting_data.h"
#include "framework/injected.h"
#include "platform/physics/physics.h"
#include "services/math/game_layers.h"

namespace game {

/// Decides whether the rays of a weapon ignore an object, hit it or stop there. Can trace only one ray at a time.
class RayFilter {
 public:
  static constexpr float Skin = 0.05f;  // metres behind a hit where the ray continues

  explicit RayFilter(IEntity& owner) : Self(owner.Share()) {}
  virtual ~RayFilter() = default;

  virtual void Begin() { HitCount = 0; }
  virtual bool StopAtStaticHit() const { return true; }
  virtual bool IsExcluded(const IEntity& entity) const { return IgnoreSelf && &entity == Self.get(); }
  virtual bool AcceptTarget(const IEntity& entity);
  virtual int OnTargetHit(TargetHit& record, const RaycastHit& hit, const Ref<GameObject>& object, const Ray& ray,
                          float travelled) const;  // returns PierceIndex
  virtual bool StopAtTarget(const IEntity&) const { return true; }
  virtual Ray PassThrough(const Ray& ray, float distance) const;
  virtual Ray ContinueAfterStaticHit(const Ray& ray, const Vector3& normal, float distance) const;
  virtual Ray ContinueAfterTarget(const Ray& ray, const Vector3& normal, float distance) const;

  int HitCount = 0;  // targets that the current ray has hit
  const std::shared_ptr<IEntity> Self;
  int LayerMask = LayerMasks::SurfacesTargetsAndGhosts;
  bool IgnoreSelf = true;
  bool RequireTargetComponent = true;
};

/// Lets rays pass through targets.
class RayFilterVariant : public RayFilter {
 public:
  using RayFilter::RayFilter;
  bool StopAtTarget(const IEntity&) const override { return false; }
};

/// Lets rays bounce off everything that they hit, but pass through the shooter's own vehicle.
class RicochetFilter : public RayFilter {
 public:
  RicochetFilter(IEntity& owner, float standOff) : RayFilter(owner), StandOff(standOff) {}
  bool IsExcluded(const IEntity& entity) const override;
  Ray ContinueAfterStaticHit(const Ray& ray, const Vector3& normal, float distance) const override;
  Ray ContinueAfterTarget(const Ray& ray, const Vector3& normal, float distance) const override;

  float StandOff;  // metres between the surface and the point where a ray bounces
};

/// Traces rays through the scene.
struct TargetingEngine {
  static constexpr int MaxSegments = 20;  // for each ray

  std::shared_ptr<IEntity> Owner;  // the vehicle that carries the weapon

  /// Traces the ray of `result`, and adds the hits to `result`. A mask of 0 selects the filter's mask.
  void Trace(RayFilter* filter, float maxDistance, RayTargetingResult& result, int layerMask) const;

  static inline Injected<TargetingPools> Pools;
};

/// On everything that shoots. Distances are in metres. A mask of 0 selects the filter's mask.
struct RayTargeting : PlainComponent {
  RayTargeting(IEntity& owner, std::shared_ptr<RayFilter> filter) : Engine{owner.Share()}, Filter(std::move(filter)) {}
  explicit RayTargeting(IEntity& owner) : RayTargeting(owner, std::make_shared<RayFilter>(owner)) {}

  TargetingEngine Engine;
  std::shared_ptr<RayFilter> Filter;

  RayTargetingResult& CastRay(const Vector3& origin, const Vector3& direction, float maxDistance, int layerMask = 0);
  void CastAll(TargetingData& data, int layerMask = 0);
  void Refill(float maxDistance, RayTargetingResult& result, int layerMask = 0);

  static void AddIfNeeded(IEntity& weapon);  // does nothing if the weapon already has one
};

/// Replaces RayTargeting on arc guns.
struct AltRayTargeting : RayTargeting {
  using RayTargeting::RayTargeting;
};

}  // namespace game
