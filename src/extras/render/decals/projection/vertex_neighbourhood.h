#pragma once

#include "render/decals/projection/projection_builder.h"

namespace game {

/// Decides whether a vertex can go without changing the surface or its channels.
class VertexNeighbourhood {
 public:
  MeshTolerance Tolerance;

  bool IsRemovable(ProjectionBuilder& builder, int vertex);  // one of the current entry

 private:
  struct Neighbour {
    int Vertex;
    float Distance;
    int Triangles = 0;  // that it shares with the vertex: one at the border, otherwise two
    float Weight = 0;
  };

  void AddTriangle(const ProjectionBuilder& builder, int vertex, int position);
  void AddNeighbour(const ProjectionBuilder& builder, int vertex, int other, float angleWeight);
  bool IsFlat() const;
  bool BalanceWeights();
  bool AttributesMatch(ProjectionBuilder& builder, int vertex, int other) const;
  bool InterpolationMatches(ProjectionBuilder& builder, int vertex) const;
  bool IsTwin(const Neighbour& neighbour) const { return MeshMath::NearlyEqual(neighbour.Distance, 0, Tolerance); }

  std::vector<Vector3> FaceNormals;  // of its triangles that have an area
  std::vector<Neighbour> Neighbours;
};

/// Takes the triangles around a vertex out of the current entry and closes the hole without that vertex.
class HoleFiller {
 public:
  MeshTolerance Tolerance;

  // False, and nothing changes, when the triangles form no fan, or would cover another area without the vertex. The
  // vertex itself stays in the lists.
  bool RemoveInnerVertex(ProjectionBuilder& builder, int vertex);
  bool RemoveBorderVertex(ProjectionBuilder& builder, int vertex);

 private:
  /// The edge of a triangle that lies opposite the vertex.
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
  std::vector<int> FanTriangles;  // their positions, ascending
  std::vector<Rim> Work;          // not yet in the ring
  std::vector<int> Ring;
  std::vector<int> Filling;  // triangles that take the place of the fan
};

}  // namespace game
