/*
 * Follows a weapon's ray through the scene and records the targets and the surface that it meets.
 * The engine's Trace runs the loop, while the filter decides what to skip, what counts as a
 * target, where to stop and how the ray goes on. RayTargeting pairs an engine with a filter and
 * sends its casts through Refill. The filter keeps the hit count of the current ray, so Begin must
 * run before each trace, and traces that share a filter must not overlap.
 */
#include "battle/weapons/targeting/ray_targeting.h"

#include "battle/teams/hostility.h"
#include "battle/vehicle/contacts/entity_link.h"
#include "battle/vehicle/safe_physics.h"
#include "model/groups.h"
#include "services/math/math_util.h"

namespace game {

bool RayFilter::AcceptTarget(const IEntity& entity) {
  if (RequireTargetComponent && !entity.HasComponentOf<TargetMarkerComponent>()) return false;
  ++HitCount;
  return true;
}

int RayFilter::OnTargetHit(TargetHit& record, const RaycastHit& hit, const Ref<GameObject>& object, const Ray& ray,
                           float travelled) const {
  record.Point = hit.Point;
  record.LocalPoint = MathUtil::InverseTransformPoint(PhysicsUtil::LiftOffSurface(hit), object);
  record.ObjectPosition = object->GetTransform()->Position();
  record.Distance = travelled;
  record.Direction = ray.Direction;
  // AcceptTarget has already counted this hit, so the first counted hit gets index 0 and the
  // second gets 1.
  return record.PierceIndex = HitCount - 1;
}

Ray RayFilter::PassThrough(const Ray& ray, float distance) const {
  Ray next = ray;
  // With a distance of 10, the next origin lies 10.05 metres along the ray. Without Skin, the ray
  // could hit the same surface again.
  next.Origin += ray.Direction * (distance + Skin);
  return next;
}
Ray RayFilter::ContinueAfterStaticHit(const Ray& ray, const Vector3&, float distance) const {
  return PassThrough(ray, distance);
}
Ray RayFilter::ContinueAfterTarget(const Ray& ray, const Vector3&, float distance) const {
  return PassThrough(ray, distance);
}

bool RicochetFilter::IsExcluded(const IEntity& entity) const {
  return &entity == Self.get() || entity.IsInSameGroup<VehicleGroupComponent>(*Self);
}
Ray RicochetFilter::ContinueAfterStaticHit(const Ray& ray, const Vector3& normal, float distance) const {
  // Starts in front of the surface, so that the mirrored ray does not begin inside it: a distance
  // of 10 and a StandOff of 0.1 put the bounce at 9.9.
  return {ray.Origin + ray.Direction * (distance - StandOff), Vector3::Reflect(ray.Direction, normal)};
}
Ray RicochetFilter::ContinueAfterTarget(const Ray& ray, const Vector3& normal, float distance) const {
  return ContinueAfterStaticHit(ray, normal, distance);
}

namespace {

/// Returns the link to the entity that was hit, or null for a plain surface.
Ref<EntityLink> LinkOf(const RaycastHit& hit) {
  // A link without an entity counts as no link, so Trace can dereference Entity unchecked.
  Ref<Rigidbody> body = hit.Rigidbody();
  if (!body) return {};
  Ref<EntityLink> link = body->GetComponent<EntityLink>();
  return link && link->Entity ? link : Ref<EntityLink>();
}

}  // namespace

void TargetingEngine::Trace(RayFilter* filter, float maxDistance, RayTargetingResult& result, int layerMask) const {
  if (!filter) ThrowNullReference("ray filter");
  Ray ray(result.Origin, result.Direction);
  filter->Begin();
  if (layerMask == 0) layerMask = filter->LayerMask;

  // Each segment adds at most one entity, so MaxSegments entries are enough.
  std::array<const IEntity*, MaxSegments> hitEntities;
  int hitEntityCount = 0;
  const IEntity* lastExamined = nullptr;
  float travelled = 0;
  RaycastHit hit;
  for (int segments = MaxSegments; segments > 0; --segments) {
    // Earlier segments use up the range: with 100 metres and a first hit at 30, the next cast gets
    // 70. A miss keeps the hits recorded so far.
    if (!Physics::Raycast(ray, hit, maxDistance - travelled, layerMask)) return;
    travelled += hit.Distance;

    if (Ref<EntityLink> link = LinkOf(hit)) {
      const IEntity& entity = *link->Entity;
      const auto hitEnd = hitEntities.begin() + hitEntityCount;
      // A ray that goes on can meet the same entity again. Recorded entities are passed, so a
      // trace records each of them once.
      bool isPassed = &entity == lastExamined || std::find(hitEntities.begin(), hitEnd, &entity) != hitEnd;
      if (!isPassed) {
        lastExamined = &entity;
        isPassed = filter->IsExcluded(entity) || link->IgnoresRaysFrom(Owner.get());
      }
      if (isPassed) {
        ray = filter->PassThrough(ray, hit.Distance);
        continue;
      }
      if (filter->AcceptTarget(entity) && link->IsTargetFor(Owner.get())) {
        TargetHit& record = Pools->TakeHit().Init(link->Entity, link->OwnerEntity);
        filter->OnTargetHit(record, hit, link->GetGameObject(), ray, travelled);
        result.TargetHits.push_back(&record);
        hitEntities[hitEntityCount++] = &entity;
        if (filter->StopAtTarget(entity)) return;
        ray = filter->ContinueAfterTarget(ray, hit.Normal, hit.Distance);
        continue;
      }
    }
    // Plain surfaces and entities refused as targets both end up here. A later surface overwrites
    // an earlier one, so the last one remains.
    result.StaticHit = {PhysicsUtil::LiftOffSurface(hit), hit.Normal};
    if (filter->StopAtStaticHit()) return;
    ray = filter->ContinueAfterStaticHit(ray, hit.Normal, hit.Distance);
  }
}

RayTargetingResult& RayTargeting::CastRay(const Vector3& origin, const Vector3& direction, float maxDistance,
                                          int layerMask) {
  RayTargetingResult& result = TargetingEngine::Pools->TakeRay().Init(origin, direction, 0);
  Refill(maxDistance, result, layerMask);
  return result;
}
void RayTargeting::AddIfNeeded(IEntity& weapon) {
  // Tests both types, because a weapon with AltRayTargeting must not get a second ray component.
  if (weapon.HasComponentOf<RayTargeting>() || weapon.HasComponentOf<AltRayTargeting>()) return;
  weapon.AddComponent(std::make_shared<RayTargeting>(weapon));
}
void RayTargeting::CastAll(TargetingData& data, int layerMask) {
  for (RayTargetingResult* ray : data.Results) Refill(data.Distance, *ray, layerMask);
}
void RayTargeting::Refill(float maxDistance, RayTargetingResult& result, int layerMask) {
  Engine.Trace(Filter.get(), maxDistance, result, layerMask);
}

}  // namespace game
