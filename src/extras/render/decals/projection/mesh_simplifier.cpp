/*
 * Thins out the triangles of a builder's current entry by removing vertices that add no shape
 * within the tolerance. ClassifyEdges collects candidates from the triangle edges, the
 * neighbourhood test drops those that are needed, and RemoveCandidates lets Filler take out the
 * rest before it compacts the entry once. The candidate lists are members that each run refills.
 */
#include "extras/render/decals/projection/mesh_simplifier.h"

#include <algorithm>

#include "extras/render/decals/projection/projection_output.h"

namespace game {

void MeshSimplifier::Simplify(ProjectedMeshBuilder& builder) {
  const MeshTolerance& tolerance = Cast<ProjectionOutput>(*builder.Owner()).Tolerance;
  Simplify(builder, tolerance.Absolute, tolerance.Relative);
}

void MeshSimplifier::Simplify(ProjectedMeshBuilder& builder, float absoluteTolerance, float relativeTolerance) {
  if (!builder.CurrentEntry()) throw ArgumentNullError("the builder has no current entry");
  MeshTolerance tolerance;
  tolerance.SetAbsolute(absoluteTolerance);
  tolerance.SetRelative(relativeTolerance);
  // Has to come before ClassifyEdges, because IsStraightJoint reads Neighbourhood.Tolerance.
  Neighbourhood.Tolerance = Filler.Tolerance = tolerance;

  ClassifyEdges(builder);
  auto isNeeded = [&](int vertex) { return !Neighbourhood.IsRemovable(builder, vertex); };
  std::erase_if(InteriorCandidates, isNeeded);
  std::erase_if(BorderCandidates, isNeeded);
  RemoveCandidates(builder);
}

void MeshSimplifier::ClassifyEdges(const ProjectedMeshBuilder& builder) {
  const ProjectionEntry& entry = *builder.CurrentEntry();
  std::map<MeshEdge, int> uses;
  for (int position = entry.FirstIndex; position < entry.LastIndex; position += 3) {
    // The smaller index goes first, so that (7, 3) and (3, 7) count as one edge.
    for (int k = 0; k < 3; ++k)
      ++uses[std::minmax(At(builder.Triangles, position + k), At(builder.Triangles, position + (k + 1) % 3))];
  }
  std::set<int> borderVertices;
  std::vector<MeshEdge> singleEdges;
  // The triangles (0, 1, 2) and (0, 2, 3) use edge 0-2 twice and the other four edges once, so all
  // four vertices are on the border. An edge with three or more triangles bars its vertices from
  // the interior list but is no border edge either.
  for (const auto& [edge, count] : uses) {
    if (count != 2) borderVertices.insert({edge.first, edge.second});
    if (count == 1) singleEdges.push_back(edge);
  }
  InteriorCandidates.clear();
  for (int vertex = entry.FirstVertex; vertex <= entry.LastVertex; ++vertex) {
    if (!borderVertices.contains(vertex)) InteriorCandidates.push_back(vertex);
  }
  FindStraightJoints(builder.Vertices, singleEdges);
}

void MeshSimplifier::FindStraightJoints(const std::vector<Vector3>& places, const std::vector<MeshEdge>& border) {
  BorderCandidates.clear();
  for (auto a = border.begin(); a != border.end(); ++a) {
    for (auto b = a + 1; b != border.end(); ++b) {
      auto touches = [&](int vertex) { return vertex == b->first || vertex == b->second; };
      // For the edges (2, 5) and (5, 9) this gives 5. Without a common vertex it falls back to
      // a->second, which the next line rejects.
      const int joint = touches(a->first) ? a->first : a->second;
      if (!touches(joint) || std::ranges::count(BorderCandidates, joint) > 0) continue;
      if (IsStraightJoint(places, *a, *b)) BorderCandidates.push_back(joint);
    }
  }
}

bool MeshSimplifier::IsStraightJoint(const std::vector<Vector3>& places, const MeshEdge& a, const MeshEdge& b) const {
  const MeshTolerance& tolerance = Neighbourhood.Tolerance;
  const Vector3 u = (places[a.second] - places[a.first]).Normalized(),
                v = (places[b.second] - places[b.first]).Normalized();
  // An edge without length has no direction and counts as straight. The edges are ordered by
  // vertex index, not along the border, so neighbours can point in opposite directions; hence the
  // abs.
  return VectorCompare::NearlyEqual(u, Vector3::Zero, tolerance) ||
         VectorCompare::NearlyEqual(v, Vector3::Zero, tolerance) ||
         MeshMath::NearlyEqual(std::abs(Vector3::Dot(u, v)), 1, tolerance);
}

void MeshSimplifier::RemoveCandidates(ProjectedMeshBuilder& builder) {
  VertexIndexRemap remap;
  for (auto vertex = InteriorCandidates.rbegin(); vertex != InteriorCandidates.rend(); ++vertex) {
    if (Filler.RemoveInnerVertex(builder, *vertex)) remap.Remove(*vertex);
  }
  for (auto vertex = BorderCandidates.rbegin(); vertex != BorderCandidates.rend(); ++vertex) {
    if (Filler.RemoveBorderVertex(builder, *vertex)) remap.Remove(*vertex);
  }
  ProjectionEntry& entry = *builder.CurrentEntry();
  // Waits until both lists are done, since they hold vertex numbers from before the compaction.
  builder.CompactCurrentEntry(entry.FirstIndex, remap);
  entry.ForgetGenerated();
}

}  // namespace game
