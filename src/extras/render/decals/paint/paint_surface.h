#pragma once

#include "extras/render/decals/paint/paint_target.h"

namespace game {

/// Lets the player paint on an object with a mesh. Points and lengths are in world space. `groups` selects targets by
/// their layers.
class PaintSurface : public Behaviour {
 public:
  int SubmeshIndex = 0;
  float RebuildInterval = -1;   // seconds until painting reads the mesh again; negative values disable this
  float ApplyInterval = 0.01f;  // seconds between two uploads
  std::vector<PaintTarget> Targets;
  FIELDS(Behaviour, SubmeshIndex, RebuildInterval, ApplyInterval, Targets)

  std::optional<MeshTriangleTree> Tree;
  Ref<Mesh> BakedMesh;  // the current pose of a skinned object
  float RebuildTimer = 0, ApplyTimer = 0;

  static inline PerRun<std::vector<Ref<PaintSurface>>> Registry;  // all enabled surfaces

  void Awake() override;
  void OnEnable() override { Registry->push_back(this); }
  void OnDisable() override { std::erase(*Registry, Ref(this)); }
  void Update() override;

  PaintTarget& AddTarget() { return Targets.emplace_back(); }
  void Rebuild();
  bool PrepareTree();  // rebuilds the tree if necessary; false if there is none
  MeshTriangleTree* GetTree() { return PrepareTree() ? &*Tree : nullptr; }
  bool IsReady() const { return Tree && Tree->IsBuilt(); }

  void PaintUv(const TextureStamp& stamp, const Vector2& uv, int groups = ~0);
  void PaintRaycastHit(const TextureStamp& stamp, const RaycastHit& hit, int groups = ~0);
  void PaintHit(const TextureStamp& stamp, const std::optional<SurfaceHit>& hit, int groups = ~0);
  void PaintHits(const TextureStamp& stamp, std::span<const SurfaceHit> hits, int groups = ~0);
  // Paints on the first hit.
  void PaintRay(const TextureStamp& stamp, const Vector3& start, const Vector3& end, int groups = ~0);
  // Paints on all hits.
  void PaintSegment(const TextureStamp& stamp, const Vector3& start, const Vector3& end, int groups = ~0);
  void PaintNearest(const TextureStamp& stamp, const Vector3& point, float radius, int groups = ~0);
  void PaintNearestProjected(const TextureStamp& stamp, const Vector3& point, float radius, int groups = ~0);
  void PaintSphere(const TextureStamp& stamp, const Vector3& point, float radius, int groups = ~0);

  // Paint on surfaces on the given `layers`. PaintSegmentAll and PaintSphereAll paint on every surface that they hit,
  // the other functions only on the surface with the nearest hit.
  static void PaintSegmentAll(const TextureStamp& stamp, const Vector3& start, const Vector3& end, int layers = ~0,
                              int groups = ~0);
  static void PaintSphereAll(const TextureStamp& stamp, const Vector3& point, float radius, int layers = ~0,
                             int groups = ~0);
  static void PaintRayAll(const TextureStamp& stamp, const Vector3& start, const Vector3& end, int layers = ~0,
                          int groups = ~0);
  /// Only paints up to the first collider on the ray.
  static void PaintRaycastAll(const TextureStamp& stamp, const Vector3& start, const Vector3& end, int layers = ~0,
                              int groups = ~0);
  static void PaintNearestAll(const TextureStamp& stamp, const Vector3& point, float radius, int layers = ~0,
                              int groups = ~0);
  static void PaintNearestProjectedAll(const TextureStamp& stamp, const Vector3& point, float radius, int layers = ~0,
                                       int groups = ~0);

 private:
  using NearestQuery = std::optional<SurfaceHit> (MeshTriangleTree::*)(const Vector3& point, float radius);

  Vector3 ToLocal(const Vector3& point) const { return GetTransform()->InverseTransformPoint(point); }
  float ToLocal(float radius) const { return PaintUtil::SafeDivide(radius, PaintUtil::AverageScale(*GetTransform())); }
  void PaintTargets(const TextureStamp& stamp, int groups, const std::function<Vector2(int channel)>& uvOf);
  std::optional<SurfaceHit> FindNearest(NearestQuery query, const Vector3& point, float radius);
  // Searches only the first `share` of the segment; 1 is the whole segment.
  std::optional<SurfaceHit> FindAlong(const Vector3& start, const Vector3& end, float share);
  // Returns the surfaces on `layers`, from the newest to the oldest.
  static std::vector<Ref<PaintSurface>> OnLayers(int layers);
  /// Paints on the surface with the best hit. Searches each one only up to the best hit so far. Returns false without a
  /// hit.
  static bool PaintBest(const TextureStamp& stamp, int layers, int groups, float limit,
                        const std::function<std::optional<SurfaceHit>(PaintSurface&, float limit)>& find);
};

}  // namespace game
