/*
 * Cuts the current entry's triangles down to the part inside its projection box, one face plane
 * after another. For each plane, ClipToPlane sorts the vertices by side, lets ClipTriangle rewrite
 * or discard each triangle, and then compacts the builder's lists. New vertices come from
 * SplitEdge, which interpolates the stored channels; the skinned clipper also blends bind
 * positions and bone weights there. Sides, CutEdges, TrianglesToRemove and Remap describe one
 * plane only and are reset for the next, since compacting renumbers vertices.
 */
#include "extras/render/decals/projection/projection_clipper.h"

#include <algorithm>

namespace game {

namespace {

struct WeightedIndex {
  int Index = 0;
  float Weight = 0;

  /// Sorts by descending weight, and NaN last.
  bool ComesBefore(const WeightedIndex& other) const {
    // With the first comparison alone, NaN would tie with every number, which breaks the
    // consistent order that sorting requires.
    return Weight > other.Weight || (std::isnan(other.Weight) && !std::isnan(Weight));
  }
};

ProjectionEntry& CurrentOf(const ProjectionBuilder& builder) {
  if (!builder.CurrentEntry()) throw NullReferenceError("the builder has no current entry");
  return *builder.CurrentEntry();
}

template <class T>
void AppendBetween(std::vector<T>& channel, int a, int b, float t) {
  channel.push_back(T::Lerp(At(channel, a), At(channel, b), t));
}

}  // namespace

PlaneSide ProjectionClipper::SideOfPlane(const Vector3& pointOnPlane, const Vector3& normal, const Vector3& point) {
  const float height = Vector3::Dot(point - pointOnPlane, normal);
  // The normal points outwards, and heights near 0 count as on the plane, which avoids cutting off
  // slivers.
  return Mathf::Approximately(height, 0) ? PlaneSide::OnPlane : height < 0 ? PlaneSide::Inside : PlaneSide::Outside;
}

float ProjectionClipper::EdgeParameter(const Vector3& origin, const Vector3& direction, const Vector4& plane) {
  const float across = Vector3::Dot(Vector3(plane), direction);
  // For an edge in the plane, rounding can put its ends on different sides.
  return across == 0 ? 0 : (plane.W - Vector3::Dot(Vector3(plane), origin)) / across;
}

void ProjectionClipper::ClipToBox(ProjectionBuilder& builder) {
  // The box spans -0.5 to 0.5 in x and z but -1 to 0 in y, so its top face passes through the
  // origin.
  static constexpr std::pair<Vector3, Vector3> faces[] = {
      {{0.5f, 0, 0}, Vector3::Right}, {{-0.5f, 0, 0}, Vector3::Left}, {{0, 0, 0.5f}, Vector3::Forward},
      {{0, 0, -0.5f}, Vector3::Back}, {{0, 0, 0}, Vector3::Up},       {{0, -1, 0}, Vector3::Down}};
  const Matrix4x4 toOutput = builder.BoxToOutput(CurrentOf(builder)), normalMatrix = MeshMath::NormalMatrix(toOutput);
  for (const auto& [point, outwards] : faces) {
    const Vector3 normal = normalMatrix.MultiplyVector(outwards).Normalized();
    // W is the plane's distance from the origin along the normal, the form that EdgeParameter
    // expects.
    ClipToPlane(builder, {normal, Vector3::Dot(normal, toOutput.MultiplyPoint3x4(point))});
  }
}

void ProjectionClipper::ClipToPlane(ProjectionBuilder& builder, const Vector4& plane) {
  ProjectionEntry& entry = CurrentOf(builder);
  Sides.clear();
  TrianglesToRemove.clear();
  CutEdges.clear();
  Remap.Clear();
  for (int i = entry.FirstVertex; i <= entry.LastVertex; ++i) {
    Sides.push_back(SideOfPlane(PlanePoint(plane), Vector3(plane), At(builder.Vertices, i)));
    if (Sides.back() == PlaneSide::Outside) Remap.Remove(i);
  }
  // The end is fixed before cutting, because ClipTriangle appends triangles that are already
  // clipped and whose new vertices have no element in Sides.
  const int end = static_cast<int>(builder.Triangles.size());
  for (int position = entry.FirstIndex; position < end; position += 3) ClipTriangle(builder, plane, position);
  // Discarded triangles must go before compacting, since their corners may map to negative
  // indexes. The loop collected their positions in ascending order, as the removal needs.
  builder.RemoveTrianglesAt(TrianglesToRemove);
  builder.CompactCurrentEntry(entry.FirstIndex, Remap);
  entry.ForgetGenerated();
}

void ProjectionClipper::ClipTriangle(ProjectionBuilder& builder, const Vector4& plane, int position) {
  using Corners = std::array<int, 3>;
  std::vector<int>& triangles = builder.Triangles;
  const int i0 = triangles[position], i1 = triangles[position + 1], i2 = triangles[position + 2];
  auto side = [&, first = builder.CurrentEntry()->FirstVertex](int vertex) { return At(Sides, vertex - first); };
  auto isInside = [&](int vertex) { return side(vertex) == PlaneSide::Inside; };
  // A triangle lying in the plane has no corner inside and is removed too.
  if (!isInside(i0) && !isInside(i1) && !isInside(i2)) return TrianglesToRemove.push_back(position);

  auto cut = [&](int a, int b) {
    // Relies on Inside and Outside having opposite signs and OnPlane being 0, so an edge that
    // merely touches the plane is not cut.
    const bool crosses = static_cast<int>(side(a)) * static_cast<int>(side(b)) < 0;
    return crosses ? GetCutVertex(builder, plane, a, b) : -1;
  };
  auto become = [&](const Corners& corners, std::optional<Corners> rest = {}) {
    std::ranges::copy(corners, triangles.begin() + position);
    if (rest) triangles.insert(triangles.end(), rest->begin(), rest->end());
  };
  const int c01 = cut(i0, i1), c02 = cut(i0, i2), c12 = cut(i1, i2);
  if (c01 >= 0 && c02 >= 0) {
    // Two cuts at i0 mean it is alone on its side. If it is inside, one smaller triangle remains;
    // otherwise the four-cornered rest is split in two. The corner order keeps the original
    // winding, as in the next two cases.
    isInside(i0) ? become({i0, c01, c02}) : become({c01, i1, i2}, Corners{i2, c02, c01});
  } else if (c01 >= 0 && c12 >= 0) {
    isInside(i1) ? become({c01, i1, c12}) : become({i0, c01, i2}, Corners{i2, c01, c12});
  } else if (c02 >= 0 && c12 >= 0) {
    isInside(i2) ? become({c02, c12, i2}) : become({i0, i1, c02}, Corners{i1, c12, c02});
  } else {  // the plane contains a corner, or does not cut the triangle
    // Here at most one edge was cut. An outside corner then faces an inside one across that edge,
    // so the maximum is its cut vertex and not -1.
    auto kept = [&](int vertex) { return side(vertex) == PlaneSide::Outside ? std::max({c01, c02, c12}) : vertex; };
    become({kept(i0), kept(i1), kept(i2)});
  }
}

int ProjectionClipper::GetCutVertex(ProjectionBuilder& builder, const Vector4& plane, int a, int b) {
  // The key is ordered, so two triangles that share an edge also share the cut vertex, whichever
  // way each runs along it. The index is the one SplitEdge is about to fill.
  auto [cut, isNew] = CutEdges.try_emplace(std::minmax(a, b), static_cast<int>(builder.Vertices.size()));
  if (isNew)
    SplitEdge(builder, a, b, EdgeParameter(builder.Vertices[a], builder.Vertices[b] - builder.Vertices[a], plane));
  return cut->second;
}

void ProjectionClipper::SplitEdge(ProjectionBuilder& builder, int a, int b, float t) {
  const ProjectionChannels& channels = builder.Owner()->Channels();
  AppendBetween(builder.Vertices, a, b, t);
  AppendBetween(builder.Normals, a, b, t);
  if (channels.CopiesUv()) AppendBetween(builder.Uv(), a, b, t);
  if (channels.CopiesUv2()) AppendBetween(builder.Uv2(), a, b, t);
  if (channels.CopiesTangents()) AppendBetween(builder.Tangents(), a, b, t);
  if (channels.UseColors) {
    AppendBetween(builder.RawColors, a, b, t);
    AppendBetween(builder.Colors, a, b, t);
  }
  // Keeps the new vertex inside the entry's range while the remaining triangles are cut.
  ++builder.CurrentEntry()->LastVertex;
}

void SkinnedTriangleClipper::SplitEdge(ProjectionBuilder& builder, int a, int b, float t) {
  auto& skinned = Cast<ProjectedSkinnedMeshBuilder>(builder);
  AppendBetween(skinned.BindPositions, a, b, t);
  skinned.BoneWeights.push_back(BlendBoneWeights(At(skinned.BoneWeights, a), At(skinned.BoneWeights, b), t));
  ProjectionClipper::SplitEdge(builder, a, b, t);
}

BoneWeight SkinnedTriangleClipper::BlendBoneWeights(const BoneWeight& a, const BoneWeight& b, float t) {
  std::array<WeightedIndex, 8> bones;
  for (int k = 0; k < 4; ++k) {
    bones[k] = {a.Indices[k], a.Weights[k] * (1 - t)};
    bones[k + 4] = {b.Indices[k], b.Weights[k] * t};
  }
  for (WeightedIndex& own : std::span(bones).first(4)) {
    for (WeightedIndex& other : std::span(bones).last(4)) {
      // Taking the other weight leaves zero behind, so a bone shared by both ends is counted once.
      // With t 0.5, weights 1 and 0.5 for it give 0.75.
      if (own.Index == other.Index) own.Weight += std::exchange(other, {}).Weight;
    }
  }
  std::ranges::sort(bones, &WeightedIndex::ComesBefore);
  const float sum = bones[0].Weight + bones[1].Weight + bones[2].Weight + bones[3].Weight;
  // Avoids dividing by zero by giving the first bone of `a` the full weight.
  if (sum == 0) return {{1, 0, 0, 0}, a.Indices};
  BoneWeight blend;
  for (int k = 0; k < 4; ++k) {
    blend.Indices[k] = bones[k].Index;
    // Dropping the weaker bones loses weight, so the rest is scaled to a sum of 1: eight different
    // bones at 0.125 leave four at 0.25.
    blend.Weights[k] = bones[k].Weight * (1 / sum);
  }
  return blend;
}

}  // namespace game
