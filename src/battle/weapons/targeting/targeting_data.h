#pragma once

#include "battle/weapons/hits/target_hit.h"
#include "framework/engine/engine_listener.h"

namespace game {

/// One ray of a targeting pass, and everything that it hit.
struct RayTargetingResult {
  float Score = 0;
  Vector3 Origin, Direction;
  float AngleFromAxis = 0;  // degrees between the ray and the main direction of the targeting pass
  bool Marked = false;
  std::vector<TargetHit*> TargetHits;        // in the order in which the ray hit them
  std::optional<game::StaticHit> StaticHit;  // surface where the ray ended

  RayTargetingResult& Init(const Vector3& origin, const Vector3& direction, float angle);
  RayTargetingResult& Reset() { return Init({}, {}, 0); }
  void ClearHits();  // keeps the ray, so that it can be traced again

  bool HasTargetHits() const { return !TargetHits.empty(); }
  bool HasStaticHit() const { return StaticHit.has_value(); }
  bool HasAnyHit() const { return HasTargetHits() || HasStaticHit(); }
  // The point where the ray ended. Throws Error if the ray hit nothing.
  Vector3 EndPoint() const;
  float EndDistance() const;
  Vector3 EndNormal() const;
  std::string ToText() const;
};

/// A targeting pass: finds out what a shot would hit.
struct TargetingData {
  Vector3 Origin, Direction;
  float Distance = 0;                  // length of each ray
  float Extent = 0;                    // the weapon's widest angle, for systems that rate the hits
  RayTargetingResult* Best = nullptr;  // the ray that `TargetSelection` has chosen, one of `Results`
  int BestIndex = 0;
  std::vector<RayTargetingResult*> Results;

  TargetingData() { Results.reserve(10); }
  TargetingData& Reset();

  bool AnyHit() const;
  bool AnyTargetHit() const;
  bool AnyStaticHit() const;
  bool FirstResultHasStaticHit() const;  // throws InvalidOperationError if there are no rays

 private:
  bool Any(bool (RayTargetingResult::*hasHit)() const) const;
};

// The events of a targeting pass, in this order. They share the same data, and go to the weapon or projectile.

struct TargetingEvent : EcsEvent {
  explicit TargetingEvent(TargetingData& data) : Data(&data) {}
  TargetingData* Data;
};
/// Requests a targeting pass. The pass is complete when the event returns.
struct TargetingRequestEvent : TargetingEvent {
  using TargetingEvent::TargetingEvent;
};
struct CollectRaysEvent : TargetingEvent {
  using TargetingEvent::TargetingEvent;
};
struct CastRaysEvent : TargetingEvent {
  using TargetingEvent::TargetingEvent;
};
/// First phase: hits and rays get their weights. Late phase: the best ray is chosen.
struct ResolveHitsEvent : TargetingEvent {
  using TargetingEvent::TargetingEvent;
};
/// To a projectile: the check of its path since the last step is complete.
struct TargetingResultEvent : TargetingEvent {
  using TargetingEvent::TargetingEvent;
};
/// To the weapon: the targeting pass of its shot is complete.
struct TargetingCastEvent : TargetingEvent {
  using TargetingEvent::TargetingEvent;
};
/// To the weapon: the last event of a shot. Handlers must copy the hits that they want to keep.
struct ShotFinishedEvent : TargetingEvent {
  using TargetingEvent::TargetingEvent;
};

/// The records of all targeting passes. They are valid until the end of the frame, then they are reused.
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
  std::shared_ptr<bool> isThere = std::make_shared<bool>(true);  // tells the frame's listener that the pools exist
};

}  // namespace game
