#pragma once

#include "battle/weapons/hits/target_hit.h"
#include "framework/engine/engine_listener.h"

namespace game {

/// One ray of a targeting pass and all that it met.
struct RayTargetingResult {
  float Score = 0;
  Vector3 Origin, Direction;
  float AngleFromAxis = 0;  // degrees between it and the main direction of the pass
  bool Marked = false;
  std::vector<TargetHit*> TargetHits;        // in the order in which the ray met them
  std::optional<game::StaticHit> StaticHit;  // where it ended

  RayTargetingResult& Init(const Vector3& origin, const Vector3& direction, float angle);
  RayTargetingResult& Reset() { return Init({}, {}, 0); }
  void ClearHits();  // the ray itself stays, to be traced again

  bool HasTargetHits() const { return !TargetHits.empty(); }
  bool HasStaticHit() const { return StaticHit.has_value(); }
  bool HasAnyHit() const { return HasTargetHits() || HasStaticHit(); }
  // Where it ended; an error for a ray that hit nothing.
  Vector3 EndPoint() const;
  float EndDistance() const;
  Vector3 EndNormal() const;
  std::string ToText() const;
};

/// A targeting pass: what would a shot from here hit?
struct TargetingData {
  Vector3 Origin, Direction;
  float Distance = 0;                  // the length of every ray
  float Extent = 0;                    // a weapon setting for those who read the results
  RayTargetingResult* Best = nullptr;  // one of the results
  int BestIndex = 0;
  std::vector<RayTargetingResult*> Results;

  TargetingData() { Results.reserve(10); }
  TargetingData& Reset();

  bool AnyHit() const;
  bool AnyTargetHit() const;
  bool AnyStaticHit() const;
  bool FirstResultHasStaticHit() const;  // an error for a pass without rays

 private:
  bool Any(bool (RayTargetingResult::*hasHit)() const) const;
};

// The events of a pass carry the same data, one after the other. They go to the weapon or projectile.

struct TargetingEvent : EcsEvent {
  explicit TargetingEvent(TargetingData& data) : Data(&data) {}
  TargetingData* Data;
};
/// Asks for a whole pass; it is complete when the event returns.
struct TargetingRequestEvent : TargetingEvent {
  using TargetingEvent::TargetingEvent;
};
struct CollectRaysEvent : TargetingEvent {
  using TargetingEvent::TargetingEvent;
};
struct CastRaysEvent : TargetingEvent {
  using TargetingEvent::TargetingEvent;
};
/// First phase: hits and rays get their weights. Late phase: the best is chosen.
struct ResolveHitsEvent : TargetingEvent {
  using TargetingEvent::TargetingEvent;
};
/// A projectile's sweep is complete.
struct TargetingResultEvent : TargetingEvent {
  using TargetingEvent::TargetingEvent;
};
/// A weapon's pass is complete; nothing is cast any more.
struct TargetingCastEvent : TargetingEvent {
  using TargetingEvent::TargetingEvent;
};
/// The last word on a shot: what it hit leaves the pass now.
struct ShotFinishedEvent : TargetingEvent {
  using TargetingEvent::TargetingEvent;
};

/// The records of all passes. They are good until the end of the frame, when all come back.
class TargetingPools : public EngineListener {
 public:
  TargetingPools();

  TargetingData& TakeData() { return data.Take(); }
  RayTargetingResult& TakeRay() { return rays.Take(); }
  TargetHit& TakeHit() { return hits.Take(); }

 private:
  RecyclingPool<TargetingData>& data;
  RecyclingPool<RayTargetingResult>& rays;
  RecyclingPool<TargetHit>& hits;
  std::shared_ptr<bool> isThere = std::make_shared<bool>(true);  // for the frame, which may outlive it
};

}  // namespace game
