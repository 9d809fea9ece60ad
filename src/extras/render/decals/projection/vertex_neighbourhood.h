#pragma once

#include "extras/render/decals/projection/projection_builder.h"

namespace game {

/// Decides whether a vertex can be removed without changing the surface or its channels.
class VertexNeighbourhood {
 public:
  MeshTolerance Tolerance;

  bool IsRemovable(ProjectionBuilder& builder, int vertex);  // `vertex` belongs to the current entry

 private:
  struct Neighbour {
    int Vertex;
    float Distance;
    int Triangles = 0;  // number of triangles shared with the vertex: one at the border, otherwise two
    float Weight = 0;
  };

  void AddTriangle(const ProjectionBuilder& builder, int vertex, int position);
  void AddNeighbour(const ProjectionBuilder& builder, int vertex, int other, float angleWeight);
  bool IsFlat() const;
  bool BalanceWeights();
  bool AttributesMatch(ProjectionBuilder& builder, int vertex, int other) const;
  bool InterpolationMatches(ProjectionBuilder& builder, int vertex) const;
  bool IsTwin(const Neighbour& neighbour) const { return MeshMath::NearlyEqual(neighbour.Distance, 0, Tolerance); }

  std::vector<Vector3> FaceNormals;  // normals of the triangles around the vertex, except those without area
  std::vector<Neighbour> Neighbours;
};

/// Removes the triangles around a vertex from the current entry and fills the hole without that vertex.
class HoleFiller {
 public:
  MeshTolerance Tolerance;

  // Return false and change nothing if the triangles form no fan, or if the new ones would cover another area. The
  // vertex itself is not removed from the lists.
  bool RemoveInnerVertex(ProjectionBuilder& builder, int vertex);
  bool RemoveBorderVertex(ProjectionBuilder& builder, int vertex);

 private:
  /// The edge of a triangle opposite the vertex.
  struct Rim {
    int From, To;
  };

  void CollectFan(const ProjectionBuilder& builder, int vertex);
  bool StartRing();
  bool BuildOpenRing();
  bool BuildClosedRing();
  bool ReplaceFan(ProjectionBuilder& builder);
  bool ClipEar(const std::vector<Vector3>& places, bool needsArea);
  bool Covers(const std::vector<Vector3>& places, const std::array<int, 3>& ear, int vertex) const;

  Vector3 Normal;
  std::vector<int> FanTriangles;  // positions of the triangles, in ascending order
  std::vector<Rim> Work;          // edges that are not part of the ring yet
  std::vector<int> Ring;
  std::vector<int> Filling;  // triangles that replace the fan
};

}  // namespace game
