#pragma once

#include "battle/weapons/hits/hit_snapshot.h"
#include "battle/weapons/hits/target_hit.h"
#include "battle/weapons/timestamps.h"
#include "net/protocol/shared_marker.h"

namespace game {

/// An explosion: what it was raised by, and all targets that it sees.
struct AreaHitRequest {
  AreaHitRequest(std::vector<HitSnapshot> hitList, std::optional<StaticHit> hit, IEntity& source)
      : HitList(std::move(hitList)), Hit(std::move(hit)), Source(source.Share()) {}

  std::vector<HitSnapshot> HitList;  // direct hits
  std::optional<StaticHit> Hit;      // the surface that was hit
  std::shared_ptr<IEntity> Source;   // with the AreaRadius
  std::vector<HitSnapshot> Collected;
  std::vector<Ref<GameObject>> IgnoreList;  // hide nothing from it
  Vector3 Centre;
  OrderedSet<std::shared_ptr<IEntity>> Excluded;

  void Exclude(IEntity& entity);
  void SetCentre(const Vector3& point);
  void ClearCentre() { hasCentre = false; }
  bool HasCentre() const { return hasCentre; }
  std::string ToText() const;

 private:
  bool hasCentre = false;
};

struct AreaRequestEvent : EcsEvent {
  explicit AreaRequestEvent(AreaHitRequest& request) : Request(&request) {}
  AreaHitRequest* Request;
};
/// To the source: explode. Everything has been pushed when it returns.
struct AreaHitEvent : AreaRequestEvent {
  using AreaRequestEvent::AreaRequestEvent;
};
/// To the source and each target: does it see this one?
struct AreaHitTargetEvent : AreaRequestEvent {
  using AreaRequestEvent::AreaRequestEvent;
};
/// To the source: all targets are known.
struct AreaHitResolvedEvent : AreaRequestEvent {
  using AreaRequestEvent::AreaRequestEvent;
};
/// To the target that was hit directly.
struct DirectHitNotice : AreaRequestEvent {
  DirectHitNotice(AreaHitRequest& request, const Vector3& point) : AreaRequestEvent(request), Point(point) {}
  Vector3 Point;  // in its space
};
/// To the source, when there was none.
struct NoDirectHitNotice : AreaRequestEvent {
  using AreaRequestEvent::AreaRequestEvent;
};
/// To the source: what it hit, for the pushes. The machine that drives its vehicle tells the others.
struct SplashResultEvent : TimestampedEvent, SharedMarker {
  std::vector<HitSnapshot> HitList;
  std::optional<StaticHit> Surface;
  std::vector<HitSnapshot> SplashHits;
  FIELDS(TimestampedEvent, HitList, Surface, SplashHits)
};

/// On a source that explodes at a fixed place of the map.
struct FixedSurfaceComponent : PlainComponent, SharedMarker {
  StaticHit Surface;
  FIELDS(PlainComponent, Surface)
};
/// On a source that explodes only when an enemy sets it off.
struct HostileHitMarker : PlainComponent, SharedMarker {};

}  // namespace game
