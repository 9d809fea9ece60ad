#pragma once

#include "extras/render/decals/paint/paint_util.h"

namespace game {

/// A point on a mesh that a query found.
struct SurfaceHit {
  Vector3 Barycentric;  // weights of the corners
  MeshTriangle Triangle;
  float Distance = 0;  // as a share of the segment or the radius

  Vector2 GetUv(int channel) const;  // zero for other channels than 0 and 1
  Vector2 Uv0() const { return GetUv(0); }
  Vector2 Uv1() const { return GetUv(1); }
};

/// A box around a run of the tree's triangles; its children have one half each.
struct MeshTreeNode {
  platform::Bounds Bounds;
  bool HasChildren = false;
  int Left = 0, Right = 0;
  int Start = 0, Count = 0;
};

/// Finds points on one sub-mesh without a collider, in the mesh's space. Its lists keep their memory between builds.
class MeshTriangleTree {
 public:
  Ref<platform::Mesh> Mesh;
  int VertexCount = 0, Submesh = 0;
  std::vector<MeshTreeNode> Nodes;  // depth-first
  std::vector<MeshTriangle> Triangles;

  static MeshTriangleTree& Shared();  // for callers that need one for a moment

  /// Without `force` it stays as it is while mesh, sub-mesh and number of vertices do. The mesh needs a first uv set.
  void Build(const Ref<platform::Mesh>& mesh, int submesh, bool force);
  void BuildFromObject(const Ref<GameObject>& object, int submesh, bool force);  // not from skinned ones
  void Clear();
  bool IsBuilt() const { return !Nodes.empty(); }

  // The lists are good until this tree's next query.
  const std::vector<SurfaceHit>& SegmentHits(const Vector3& start, const Vector3& end);
  const std::vector<SurfaceHit>& SphereHits(const Vector3& point, float radius);  // triangles right below the point
  std::optional<SurfaceHit> Raycast(const Vector3& start, const Vector3& end);
  std::optional<SurfaceHit> ClosestPoint(const Vector3& point, float radius);
  std::optional<SurfaceHit> NearestProjected(const Vector3& point, float radius);  // among those below it

 private:
  using Measure = bool (*)(const Vector3& point, const MeshTriangle&, Vector3& weights, float& sqrDistance);

  void ReadTriangles();
  int BuildNode(int start, int end);
  void Partition(int start, int end, const Vector3& size);
  template <class Test>
  void CollectNode(int index, const Test& isReached);
  void QuerySegment(const Vector3& start, const Vector3& end);
  void QuerySphere(const Vector3& point, float radius);
  std::optional<SurfaceHit> Nearest(const Vector3& point, float radius, Measure measure);

  std::vector<MeshTriangle> Candidates;  // the last one is looked at first
  std::vector<SurfaceHit> Hits;
};

}  // namespace game
