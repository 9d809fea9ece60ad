#pragma once

#include "extras/render/decals/paint/paint_target.h"

namespace game {

/// Makes an object with a mesh paintable. Points and lengths are the world's; `groups` chooses targets by their layers.
class PaintSurface : public Behaviour {
 public:
  int SubmeshIndex = 0;
  float RebuildInterval = -1;   // seconds after which the next painting reads the mesh anew; below 0: never
  float ApplyInterval = 0.01f;  // seconds between two uploads
  std::vector<PaintTarget> Targets;
  FIELDS(Behaviour, SubmeshIndex, RebuildInterval, ApplyInterval, Targets)

  std::optional<MeshTriangleTree> Tree;
  Ref<Mesh> BakedMesh;  // the pose of a skinned object
  float RebuildTimer = 0, ApplyTimer = 0;

  static inline PerRun<std::vector<Ref<PaintSurface>>> Registry;  // the enabled ones

  void Awake() override;
  void OnEnable() override { Registry->push_back(this); }
  void OnDisable() override { std::erase(*Registry, Ref(this)); }
  void Update() override;

  PaintTarget& AddTarget() { return Targets.emplace_back(); }
  void Rebuild();
  bool PrepareTree();  // rebuilds it when that is due; false without one
  MeshTriangleTree* GetTree() { return PrepareTree() ? &*Tree : nullptr; }
  bool IsReady() const { return Tree && Tree->IsBuilt(); }

  void PaintUv(const TextureStamp& stamp, const Vector2& uv, int groups = ~0);
  void PaintRaycastHit(const TextureStamp& stamp, const RaycastHit& hit, int groups = ~0);
  void PaintHit(const TextureStamp& stamp, const std::optional<SurfaceHit>& hit, int groups = ~0);
  void PaintHits(const TextureStamp& stamp, std::span<const SurfaceHit> hits, int groups = ~0);
  void PaintRay(const TextureStamp& stamp, const Vector3& start, const Vector3& end, int groups = ~0);      // first hit
  void PaintSegment(const TextureStamp& stamp, const Vector3& start, const Vector3& end, int groups = ~0);  // all hits
  void PaintNearest(const TextureStamp& stamp, const Vector3& point, float radius, int groups = ~0);
  void PaintNearestProjected(const TextureStamp& stamp, const Vector3& point, float radius, int groups = ~0);
  void PaintSphere(const TextureStamp& stamp, const Vector3& point, float radius, int groups = ~0);

  // The same over all surfaces on these layers.
  static void PaintSegmentAll(const TextureStamp& stamp, const Vector3& start, const Vector3& end, int layers = ~0,
                              int groups = ~0);
  static void PaintSphereAll(const TextureStamp& stamp, const Vector3& point, float radius, int layers = ~0,
                             int groups = ~0);
  static void PaintRayAll(const TextureStamp& stamp, const Vector3& start, const Vector3& end, int layers = ~0,
                          int groups = ~0);
  /// Colliders stop the ray.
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
  std::optional<SurfaceHit> FindAlong(const Vector3& start, const Vector3& end, float share);  // of the way
  static std::vector<Ref<PaintSurface>> OnLayers(int layers);                                  // the latest first
  /// Each surface is searched only as far as the best hit so far. False when none was found.
  static bool PaintBest(const TextureStamp& stamp, int layers, int groups, float limit,
                        const std::function<std::optional<SurfaceHit>(PaintSurface&, float limit)>& find);
};

}  // namespace game
