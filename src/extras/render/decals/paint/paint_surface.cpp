/*
 * Paints stamps onto the textures of an object, at places given as uv coordinates, physics hits,
 * or segments and spheres in world space. The latter are converted to local space and looked up in
 * the surface's `MeshTriangleTree`, and the resulting hits go through `PaintHit` to
 * `PaintTargets`, which paints each target whose layer is in `groups`. The static methods do the
 * same for all registered surfaces whose object is in `layers`: some paint every surface, others
 * only the best hit, chosen by `PaintBest`. Changed textures are applied at intervals in `Update`.
 */
#include "extras/render/decals/paint/paint_surface.h"

#include "platform/physics/collider.h"

namespace game {

REGISTER(PaintSurface);

void PaintSurface::Awake() {
  for (auto target = Targets.rbegin(); target != Targets.rend(); ++target) target->Init(GetGameObject());
  Rebuild();
}

void PaintSurface::Update() {
  ApplyTimer -= Time::DeltaTime();
  if (ApplyTimer <= 0) {
    ApplyTimer = ApplyInterval;
    for (auto target = Targets.rbegin(); target != Targets.rend(); ++target) target->PaintTexture.ApplyIfDirty();
  }
  // Only counts down. The rebuild itself waits in `PrepareTree` until a query needs the tree, so
  // surfaces that nobody paints are not rebuilt.
  RebuildTimer -= Time::DeltaTime();
}

void PaintSurface::Rebuild() {
  Ref<Mesh> mesh = PaintUtil::GetMesh(GetGameObject(), BakedMesh);
  if (!Tree) Tree.emplace();
  // A baked mesh can have new vertex positions with the same vertex count, which `Build` would not
  // notice, so it is forced.
  Tree->Build(mesh, SubmeshIndex, BakedMesh != nullptr);
}

// Returns false as long as no tree was made. A negative interval turns repeated rebuilding off.
// With an interval of 0, the timer has to fall below 0 in `Update` first, so several queries in
// one frame share a rebuild.
bool PaintSurface::PrepareTree() {
  if (Tree && RebuildInterval >= 0 && RebuildTimer < 0) {
    RebuildTimer = RebuildInterval;
    Rebuild();
  }
  return Tree.has_value();
}

void PaintSurface::PaintTargets(const TextureStamp& stamp, int groups, const std::function<Vector2(int)>& uvOf) {
  for (auto target = Targets.rbegin(); target != Targets.rend(); ++target) {
    // The coordinates are requested per target, because targets on one mesh can use different uv
    // channels.
    if (PaintUtil::LayerInMask(LayerIndex(target->Layer), groups)) target->Paint(stamp, uvOf(target->UvChannel));
  }
}

void PaintSurface::PaintUv(const TextureStamp& stamp, const Vector2& uv, int groups) {
  // The same coordinates apply to every target, whatever its channel.
  PaintTargets(stamp, groups, [&](int) { return uv; });
}

void PaintSurface::PaintRaycastHit(const TextureStamp& stamp, const RaycastHit& hit, int groups) {
  PaintTargets(stamp, groups, [&](int channel) { return PaintUtil::TexCoord(hit, channel); });
}

void PaintSurface::PaintHit(const TextureStamp& stamp, const std::optional<SurfaceHit>& hit, int groups) {
  if (hit) PaintTargets(stamp, groups, [&](int channel) { return hit->GetUv(channel); });
}

void PaintSurface::PaintHits(const TextureStamp& stamp, std::span<const SurfaceHit> hits, int groups) {
  for (const SurfaceHit& hit : hits) PaintHit(stamp, hit, groups);
}

void PaintSurface::PaintRay(const TextureStamp& stamp, const Vector3& start, const Vector3& end, int groups) {
  if (PrepareTree()) PaintHit(stamp, Tree->Raycast(ToLocal(start), ToLocal(end)), groups);
}

void PaintSurface::PaintSegment(const TextureStamp& stamp, const Vector3& start, const Vector3& end, int groups) {
  // Paints at every triangle that the segment crosses, while `PaintRay` stops at the first.
  if (PrepareTree()) PaintHits(stamp, Tree->SegmentHits(ToLocal(start), ToLocal(end)), groups);
}

void PaintSurface::PaintNearest(const TextureStamp& stamp, const Vector3& point, float radius, int groups) {
  PaintHit(stamp, FindNearest(&MeshTriangleTree::ClosestPoint, point, radius), groups);
}

void PaintSurface::PaintNearestProjected(const TextureStamp& stamp, const Vector3& point, float radius, int groups) {
  PaintHit(stamp, FindNearest(&MeshTriangleTree::NearestProjected, point, radius), groups);
}

void PaintSurface::PaintSphere(const TextureStamp& stamp, const Vector3& point, float radius, int groups) {
  if (PrepareTree()) PaintHits(stamp, Tree->SphereHits(ToLocal(point), ToLocal(radius)), groups);
}

// The radius is converted along with the point. The hit's distance is a share of that radius, so
// it can be compared between surfaces of different scale.
std::optional<SurfaceHit> PaintSurface::FindNearest(NearestQuery query, const Vector3& point, float radius) {
  return PrepareTree() ? (*Tree.*query)(ToLocal(point), ToLocal(radius)) : std::nullopt;
}

// Searches only the first `share` of the segment. The hit's distance refers to this shortened
// part: 0.4 with a share of 0.5 lies at 0.2 of the whole.
std::optional<SurfaceHit> PaintSurface::FindAlong(const Vector3& start, const Vector3& end, float share) {
  if (!PrepareTree()) return std::nullopt;
  return Tree->Raycast(ToLocal(start), ToLocal(Vector3::Lerp(start, end, share)));
}

std::vector<Ref<PaintSurface>> PaintSurface::OnLayers(int layers) {
  std::vector<Ref<PaintSurface>> surfaces(Registry->rbegin(), Registry->rend());
  std::erase_if(surfaces,
                [&](const auto& surface) { return !PaintUtil::LayerInMask(surface->GetGameObject()->Layer, layers); });
  return surfaces;
}

// Finds the nearest hit among the surfaces and paints only that one. `limit` is a radius or a
// share of a segment, depending on `find`. The result tells whether there was a hit, not whether a
// target was in `groups`.
bool PaintSurface::PaintBest(const TextureStamp& stamp, int layers, int groups, float limit,
                             const std::function<std::optional<SurfaceHit>(PaintSurface&, float)>& find) {
  Ref<PaintSurface> bestSurface;
  std::optional<SurfaceHit> best;
  for (const Ref<PaintSurface>& surface : OnLayers(layers)) {
    if (std::optional<SurfaceHit> hit = find(*surface, limit)) {
      bestSurface = surface;
      best = hit;
      // Turns the relative distance into the next limit: a radius of 2 with a hit at 0.5 leaves 1.
      // Later surfaces can only report hits that are at least as near, so the last hit is the best
      // without a comparison.
      limit *= hit->Distance;
    }
  }
  if (best) bestSurface->PaintHit(stamp, best, groups);
  return best.has_value();
}

void PaintSurface::PaintSegmentAll(const TextureStamp& stamp, const Vector3& start, const Vector3& end, int layers,
                                   int groups) {
  for (const Ref<PaintSurface>& surface : OnLayers(layers)) surface->PaintSegment(stamp, start, end, groups);
}

void PaintSurface::PaintSphereAll(const TextureStamp& stamp, const Vector3& point, float radius, int layers,
                                  int groups) {
  for (const Ref<PaintSurface>& surface : OnLayers(layers)) surface->PaintSphere(stamp, point, radius, groups);
}

void PaintSurface::PaintRayAll(const TextureStamp& stamp, const Vector3& start, const Vector3& end, int layers,
                               int groups) {
  if (start == end) return;
  PaintBest(stamp, layers, groups, 1,
            [&](PaintSurface& surface, float share) { return surface.FindAlong(start, end, share); });
}

void PaintSurface::PaintRaycastAll(const TextureStamp& stamp, const Vector3& start, const Vector3& end, int layers,
                                   int groups) {
  const float length = Vector3::Distance(start, end);
  // The length is a divisor below.
  if (length == 0) return;
  float share = 1;
  RaycastHit stop;
  Ref<PaintSurface> stoppedAt;
  // The first collider limits the search, even if it has no `PaintSurface`, so nothing behind it
  // is painted. With a length of 10 and a collider at 4, the share is about 0.4.
  if (Physics::Raycast(start, end - start, stop, length, layers)) {
    stoppedAt = stop.Collider->GetComponent<PaintSurface>();
    share = stop.Distance / length * 1.0001f;  // slightly longer, because rounding could end the ray above the mesh
  }
  auto find = [&](PaintSurface& surface, float part) { return surface.FindAlong(start, end, part); };
  // If no tree has a hit up to there, the collider's own hit supplies the coordinates, provided
  // that its object is a surface.
  if (!PaintBest(stamp, layers, groups, share, find) && stoppedAt) stoppedAt->PaintRaycastHit(stamp, stop, groups);
}

void PaintSurface::PaintNearestAll(const TextureStamp& stamp, const Vector3& point, float radius, int layers,
                                   int groups) {
  // Here the limit is a radius in world units, which `FindNearest` converts for each surface.
  PaintBest(stamp, layers, groups, radius, [&](PaintSurface& surface, float limit) {
    return surface.FindNearest(&MeshTriangleTree::ClosestPoint, point, limit);
  });
}

void PaintSurface::PaintNearestProjectedAll(const TextureStamp& stamp, const Vector3& point, float radius, int layers,
                                            int groups) {
  PaintBest(stamp, layers, groups, radius, [&](PaintSurface& surface, float limit) {
    return surface.FindNearest(&MeshTriangleTree::NearestProjected, point, limit);
  });
}

}  // namespace game
