#pragma once

#include "battle/weapons/hits/hit_snapshot.h"
#include "battle/weapons/hits/target_hit.h"
#include "battle/weapons/timestamps.h"
#include "net/protocol/shared_marker.h"

namespace game {

/// An explosion: its cause, and the targets that it reaches.
struct AreaHitRequest {
  AreaHitRequest(std::vector<HitSnapshot> hitList, std::optional<StaticHit> hit, IEntity& source)
      : HitList(std::move(hitList)), Hit(std::move(hit)), Source(source.Share()) {}

  std::vector<HitSnapshot> HitList;  // direct hits
  std::optional<StaticHit> Hit;      // the surface that was hit
  std::shared_ptr<IEntity> Source;   // the entity that has the AreaRadius
  std::vector<HitSnapshot> Collected;
  std::vector<Ref<GameObject>> IgnoreList;  // objects that do not protect targets behind them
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
/// To the source: starts the explosion. When the event returns, all targets have been pushed.
struct AreaHitEvent : AreaRequestEvent {
  using AreaRequestEvent::AreaRequestEvent;
};
/// To the source and each target: adds the target to the request if the explosion reaches it.
struct AreaHitTargetEvent : AreaRequestEvent {
  using AreaRequestEvent::AreaRequestEvent;
};
/// To the source: all targets of the explosion are known.
struct AreaHitResolvedEvent : AreaRequestEvent {
  using AreaRequestEvent::AreaRequestEvent;
};
/// To the target that was hit directly.
struct DirectHitNotice : AreaRequestEvent {
  DirectHitNotice(AreaHitRequest& request, const Vector3& point) : AreaRequestEvent(request), Point(point) {}
  Vector3 Point;  // in the target's local space
};
/// To the source, if no target was hit directly.
struct NoDirectHitNotice : AreaRequestEvent {
  using AreaRequestEvent::AreaRequestEvent;
};
/// To the source: all hits of the explosion. The client that controls the vehicle sends this event to the others.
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
}  // namespace game
