#pragma once

#include "extras/render/decals/projection/projected_mesh_builder.h"
#include "extras/render/decals/projection/skinned_mesh_builder.h"

namespace game {

using MeshEdgeSet = std::map<MeshEdge, int>;  // the new vertex on each edge that was cut

enum class PlaneSide { Outside = -1, OnPlane, Inside };

/// Clips a builder's current entry to its box. A plane is (n, d) with n of unit length. Points with n · p < d are kept.
class ProjectionClipper {
 public:
  virtual ~ProjectionClipper() = default;

  static PlaneSide SideOfPlane(const Vector3& pointOnPlane, const Vector3& normal, const Vector3& point);
  static Vector3 PlanePoint(const Vector4& plane) { return Vector3(plane) * plane.W; }
  static float EdgeParameter(const Vector3& origin, const Vector3& direction, const Vector4& plane);

 protected:
  void ClipToBox(ProjectionBuilder& builder);
  void ClipToPlane(ProjectionBuilder& builder, const Vector4& plane);
  /// Appends a vertex between a and b, where t is the share of b. Interpolates every channel that is not generated.
  virtual void SplitEdge(ProjectionBuilder& builder, int a, int b, float t);

 private:
  void ClipTriangle(ProjectionBuilder& builder, const Vector4& plane, int position);
  int GetCutVertex(ProjectionBuilder& builder, const Vector4& plane, int a, int b);

  std::vector<PlaneSide> Sides;  // side of each vertex of the entry
  std::vector<int> TrianglesToRemove;
  MeshEdgeSet CutEdges;  // lets two triangles share the vertex on their common edge
  VertexIndexRemap Remap;
};

template <class TBuilder>
class ProjectionClipperBase : public ProjectionClipper {
 public:
  void Clip(TBuilder& builder) { ClipToBox(builder); }
  void ClipByPlane(TBuilder& builder, const Vector4& plane) { ClipToPlane(builder, plane); }
};

class MeshTriangleClipper : public ProjectionClipperBase<ProjectedMeshBuilder> {};

class SkinnedTriangleClipper : public ProjectionClipperBase<ProjectedSkinnedMeshBuilder> {
 public:
  // Keeps the four largest weights.
  static BoneWeight BlendBoneWeights(const BoneWeight& a, const BoneWeight& b, float t);

 protected:
  void SplitEdge(ProjectionBuilder& builder, int a, int b, float t) override;
};

}  // namespace game
