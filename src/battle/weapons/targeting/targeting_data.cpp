/*
 * Fills, clears and queries the records of a targeting pass, and sets up the pools that reuse
 * them. The records refer to each other by plain pointers, so clearing a list here drops the links
 * and frees no ray or hit. The pools are cleared together when a frame ends, so a pointer that is
 * kept longer would see reused contents.
 */
#include "battle/weapons/targeting/targeting_data.h"

#include <algorithm>

namespace game {

RayTargetingResult& RayTargetingResult::Init(const Vector3& origin, const Vector3& direction, float angle) {
  Origin = origin;
  Direction = direction;
  AngleFromAxis = angle;
  Score = 0;
  Marked = false;
  ClearHits();
  return *this;
}

void RayTargetingResult::ClearHits() {
  TargetHits.clear();
  StaticHit.reset();
}

// A surface wins over targets, because a ray that pierces targets ends at the surface behind them.
// Without a surface the first target counts, even if the ray went on to a second one.
Vector3 RayTargetingResult::EndPoint() const {
  if (StaticHit) return StaticHit->Point;
  if (!HasTargetHits()) throw Error("a ray that hit nothing has no end point");
  return TargetHits.front()->Point;
}

float RayTargetingResult::EndDistance() const { return Vector3::Distance(Origin, EndPoint()); }

// Without a surface the reversed ray direction stands in for the normal: a ray along (0, 0, 1)
// yields (0, 0, -1).
Vector3 RayTargetingResult::EndNormal() const {
  if (StaticHit) return StaticHit->Normal;
  if (!HasTargetHits()) throw Error("a ray that hit nothing has no end normal");
  return -Direction;
}

std::string RayTargetingResult::ToText() const {
  std::string hits;
  for (const TargetHit* hit : TargetHits) (hits += hits.empty() ? "" : ", ") += hit->ToText();
  return FormatText("score {0}, from {1} along {2}, {3} degrees off; hits: {4}; {5}; marked {6}", Score, Origin,
                    Direction, AngleFromAxis, hits, StaticHit, Marked);
}

TargetingData& TargetingData::Reset() {
  Results.clear();
  Origin = Direction = {};
  Distance = Extent = 0;
  Best = nullptr;
  BestIndex = 0;
  return *this;
}

bool TargetingData::Any(bool (RayTargetingResult::*hasHit)() const) const {
  return std::any_of(Results.begin(), Results.end(), [&](const RayTargetingResult* ray) { return (ray->*hasHit)(); });
}
bool TargetingData::AnyHit() const { return Any(&RayTargetingResult::HasAnyHit); }
bool TargetingData::AnyTargetHit() const { return Any(&RayTargetingResult::HasTargetHits); }
bool TargetingData::AnyStaticHit() const { return Any(&RayTargetingResult::HasStaticHit); }
bool TargetingData::FirstResultHasStaticHit() const {
  if (Results.empty()) throw InvalidOperationError("a targeting pass without rays has no first result");
  return Results.front()->HasStaticHit();
}

TargetingPools::TargetingPools()
    : data(CreatePool<TargetingData>([](TargetingData& item) { item.Reset(); })),
      rays(CreatePool<RayTargetingResult>([](RayTargetingResult& item) { item.Reset(); })),
      hits(CreatePool<TargetHit>([](TargetHit& item) { item.Reset(); })) {
  rays.SetCapacity(1000);
  hits.SetCapacity(1000);
  // Clears the pools after each frame, too: `EngineListener` clears them only after messages from the server, but a
  // battle can run without a server.
  Frame::Ended().AddListener([this, known = std::weak_ptr(isThere)] {
    // The listener can outlive the pools. It holds only a weak pointer, which expires together
    // with isThere, so the pools are not touched after they are gone.
    if (!known.expired()) ForEachClear();
  });
}

static void RegisterTargetingPools() {
  ServiceRegistry::Instance().Register<TargetingPools>(std::make_shared<TargetingPools>());
}
INSTALL("BattleInstaller.Install", 500, RegisterTargetingPools);

}  // namespace game
