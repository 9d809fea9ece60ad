#pragma once

#include "extras/render/decals/paint/paint_util.h"

namespace game {

/// A point on a mesh, found by a query.
struct SurfaceHit {
  Vector3 Barycentric;  // weights of the corners
  MeshTriangle Triangle;
  float Distance = 0;  // as a share of the segment or the radius

  Vector2 GetUv(int channel) const;  // zero for channels other than 0 and 1
  Vector2 Uv0() const { return GetUv(0); }
  Vector2 Uv1() const { return GetUv(1); }
};

/// A box around a range of the tree's triangles. Each of the box's two children contains half of the range.
struct MeshTreeNode {
  platform::Bounds Bounds;
  bool HasChildren = false;
  int Left = 0, Right = 0;
  int Start = 0, Count = 0;
};

/// Finds points on a sub-mesh without a collider, in the mesh's local space. Reuses its memory when it is rebuilt.
class MeshTriangleTree {
 public:
  Ref<platform::Mesh> Mesh;
  int VertexCount = 0, Submesh = 0;
  std::vector<MeshTreeNode> Nodes;  // in depth-first order
  std::vector<MeshTriangle> Triangles;

  static MeshTriangleTree& Shared();  // for callers that need a tree only briefly

  /// Without `force`, rebuilds the tree only if the mesh, the sub-mesh or the number of vertices has changed. The mesh
  /// needs a first uv set.
  void Build(const Ref<platform::Mesh>& mesh, int submesh, bool force);
  void BuildFromObject(const Ref<GameObject>& object, int submesh, bool force);  // skinned objects are not supported
  void Clear();
  bool IsBuilt() const { return !Nodes.empty(); }

  // The returned lists are valid until the next query of this tree.
  const std::vector<SurfaceHit>& SegmentHits(const Vector3& start, const Vector3& end);
  // Only finds triangles onto which the point can be projected.
  const std::vector<SurfaceHit>& SphereHits(const Vector3& point, float radius);
  std::optional<SurfaceHit> Raycast(const Vector3& start, const Vector3& end);
  std::optional<SurfaceHit> ClosestPoint(const Vector3& point, float radius);
  // Only finds triangles onto which the point can be projected.
  std::optional<SurfaceHit> NearestProjected(const Vector3& point, float radius);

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

  std::vector<MeshTriangle> Candidates;  // triangles to be tested, starting with the last one
  std::vector<SurfaceHit> Hits;
};

}  // namespace game
