#pragma once

#include "extras/render/decals/projection/projected_mesh_builder.h"
#include "extras/render/decals/projection/vertex_neighbourhood.h"

namespace game {

/// Removes unnecessary vertices from a builder's current entry: those inside flat areas and on straight borders.
class MeshSimplifier {
 public:
  void Simplify(ProjectedMeshBuilder& builder);  // uses the tolerances of the builder's output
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
