#pragma once

#include "extras/render/decals/projection/projected_mesh_builder.h"
#include "extras/render/decals/projection/vertex_neighbourhood.h"

namespace game {

/// Takes those vertices out of a builder's current entry that lie within flat areas and on straight borders.
class MeshSimplifier {
 public:
  void Simplify(ProjectedMeshBuilder& builder);  // within the tolerances of its output
  void Simplify(ProjectedMeshBuilder& builder, float absoluteTolerance, float relativeTolerance);

 private:
  void ClassifyEdges(const ProjectedMeshBuilder& builder);
  void FindStraightJoints(const std::vector<Vector3>& places, const std::vector<MeshEdge>& border);
  bool IsStraightJoint(const std::vector<Vector3>& places, const MeshEdge& a, const MeshEdge& b) const;
  void RemoveCandidates(ProjectedMeshBuilder& builder);

  std::vector<int> InteriorCandidates, BorderCandidates;
  VertexNeighbourhood Neighbourhood;
  HoleFiller Filler;
};

}  // namespace game
