/*
 * Decides whether a vertex can go without a noticeable change, and fills the hole that it leaves.
 * VertexNeighbourhood gathers the triangles around the vertex, then requires a flat surface and
 * channels that a weighted mean of the neighbours reproduces. HoleFiller joins the outer edges of
 * the same triangles into a ring, cuts triangles from it, and swaps them in only if the area stays
 * the same. Both scan from the current entry's first index to the end of the triangle list, so
 * that entry must be the last one. Their lists are refilled for each vertex.
 */
#include "extras/render/decals/projection/vertex_neighbourhood.h"

#include <algorithm>

namespace game {

/// Returns the two corners that follow `vertex` in the triangle at `position`, or nothing if the triangle does not
/// contain `vertex`.
static std::optional<std::pair<int, int>> CornersAfter(const ProjectionBuilder& builder, int position, int vertex) {
  const int* corners = &At(builder.Triangles, position + 2) - 2;
  for (int k = 0; k < 3; ++k) {
    // Wrapping around preserves the winding: for the corners 7, 4, 9 and vertex 4, the result is 9
    // and 7.
    if (corners[k] == vertex) return std::pair(corners[(k + 1) % 3], corners[(k + 2) % 3]);
  }
  return std::nullopt;
}

static int FirstIndexOf(const ProjectionBuilder& builder) {
  if (!builder.CurrentEntry()) throw NullReferenceError("the builder has no current entry");
  return builder.CurrentEntry()->FirstIndex;
}

bool VertexNeighbourhood::IsRemovable(ProjectionBuilder& builder, int vertex) {
  FaceNormals.clear();
  Neighbours.clear();
  for (int position = FirstIndexOf(builder); position < std::ssize(builder.Triangles); position += 3)
    AddTriangle(builder, vertex, position);
  // A vertex without triangles has no neighbours and counts as not removable.
  if (Neighbours.empty() || !IsFlat()) return false;
  for (const Neighbour& neighbour : Neighbours) {
    // A twin lies at the same place and gets no weight later, so the interpolation test would miss
    // a seam between the two. Their attributes are therefore compared directly.
    if (IsTwin(neighbour) && !AttributesMatch(builder, vertex, neighbour.Vertex)) return false;
  }
  // The order matters: InterpolationMatches reads the weights that BalanceWeights leaves behind.
  return BalanceWeights() && InterpolationMatches(builder, vertex);
}

void VertexNeighbourhood::AddTriangle(const ProjectionBuilder& builder, int vertex, int position) {
  const auto others = CornersAfter(builder, position, vertex);
  if (!others) return;
  const Vector3 &centre = builder.Vertices[vertex], &a = builder.Vertices[others->first],
                &b = builder.Vertices[others->second];
  // A triangle without area has no direction to compare, but its corners still count as
  // neighbours.
  if (const Vector3 normal = MeshMath::TriangleNormal(centre, a, b); normal != Vector3::Zero)
    FaceNormals.push_back(normal);
  // For unit vectors, |u - v| / |u + v| is the tangent of half the angle between them.
  const Vector3 u = (a - centre).Normalized(), v = (b - centre).Normalized();
  // At a right angle both lengths are the square root of 2, which gives 1, the tangent of 45
  // degrees. The lower limit avoids a division by zero when the edges point in opposite
  // directions.
  const float halfTangent = (u - v).Magnitude() / std::max((u + v).Magnitude(), vectors::ShortestLength);
  AddNeighbour(builder, vertex, others->first, halfTangent);
  AddNeighbour(builder, vertex, others->second, halfTangent);
}

// A neighbour inside the surface is reached from two triangles, so its weight collects two half
// tangents. BalanceWeights divides them by the distance.
void VertexNeighbourhood::AddNeighbour(const ProjectionBuilder& builder, int vertex, int other, float angleWeight) {
  auto neighbour = std::ranges::find(Neighbours, other, &Neighbour::Vertex);
  if (neighbour == Neighbours.end())
    neighbour =
        Neighbours.insert(neighbour, {other, Vector3::Distance(builder.Vertices[vertex], builder.Vertices[other])});
  ++neighbour->Triangles;
  neighbour->Weight += angleWeight;
}

bool VertexNeighbourhood::IsFlat() const {
  // Without any normals this is true and front() is not called, so a vertex with only triangles
  // without area counts as flat.
  return std::ranges::all_of(FaceNormals, [&](const Vector3& normal) {
    return MeshMath::NearlyEqual(Vector3::Dot(FaceNormals.front(), normal), 1, Tolerance);
  });
}

/// Calculates weights that sum up to 1 and give the vertex's position as a mean of its neighbours: mean value
/// coordinates inside the surface, and only the two neighbours along the border at the border. Returns false if that is
/// impossible.
bool VertexNeighbourhood::BalanceWeights() {
  // A neighbour that belongs to a single triangle marks an open edge of the surface.
  const bool isAtBorder = std::ranges::count(Neighbours, 1, &Neighbour::Triangles) > 0;
  float sum = 0;
  for (Neighbour& neighbour : Neighbours) {
    if (isAtBorder) neighbour.Weight = neighbour.Triangles == 1 ? 1 : 0;
    // At the border, distances of 1 and 3 give 1 and 1/3, which become 0.75 and 0.25 after the
    // division by the sum. Twins get zero, because their distance is too close to zero to divide
    // by.
    neighbour.Weight = IsTwin(neighbour) ? 0 : neighbour.Weight / neighbour.Distance;
    sum += neighbour.Weight;
  }
  // If all neighbours are twins, the sum is zero and the quotients are unusable. The result is
  // then false, which keeps IsRemovable from reading them.
  for (Neighbour& neighbour : Neighbours) neighbour.Weight /= sum;
  return sum > 0;
}

/// Whether `matches(channel, isDirection)` is true for all channels that are copied from the surface.
static bool AllChannels(ProjectionBuilder& builder, const auto& matches) {
  // Comparing positions rejects a vertex at a bend of the border, since the mean of its two border
  // neighbours lies beside it.
  if (!matches(builder.Vertices, false)) return false;
  if (!builder.Owner()) return true;
  const ProjectionChannels& channels = builder.Owner()->Channels();
  return (!channels.HasNormals() || matches(builder.Normals, true)) &&
         (!channels.CopiesTangents() || matches(builder.Tangents(), true)) &&
         (!channels.CopiesUv() || matches(builder.Uv(), false)) &&
         (!channels.CopiesUv2() || matches(builder.Uv2(), false));
}

bool VertexNeighbourhood::AttributesMatch(ProjectionBuilder& builder, int vertex, int other) const {
  return AllChannels(builder, [&](const auto& channel, bool) {
    return VectorCompare::NearlyEqual(Vector3(At(channel, vertex)), Vector3(At(channel, other)), Tolerance);
  });
}

bool VertexNeighbourhood::InterpolationMatches(ProjectionBuilder& builder, int vertex) const {
  return AllChannels(builder, [&]<class T>(const std::vector<T>& channel, bool isDirection) {
    T mix;
    for (const Neighbour& neighbour : Neighbours) {
      mix += At(channel, neighbour.Vertex) * neighbour.Weight;
      // A mean of unit vectors is shorter than 1 if they differ, so directions are brought back to
      // unit length to be comparable.
      if (isDirection) mix.Normalize();
    }
    return VectorCompare::NearlyEqual(mix, At(channel, vertex), Tolerance);
  });
}

bool HoleFiller::RemoveInnerVertex(ProjectionBuilder& builder, int vertex) {
  CollectFan(builder, vertex);
  // Only ReplaceFan writes to the builder, so a ring that does not close leaves it untouched.
  return BuildClosedRing() && ReplaceFan(builder);
}

bool HoleFiller::RemoveBorderVertex(ProjectionBuilder& builder, int vertex) {
  CollectFan(builder, vertex);
  return BuildOpenRing() && ReplaceFan(builder);
}

void HoleFiller::CollectFan(const ProjectionBuilder& builder, int vertex) {
  FanTriangles.clear();
  Work.clear();
  Normal = Vector3::Zero;
  const std::vector<Vector3>& places = builder.Vertices;
  for (int position = FirstIndexOf(builder); position < std::ssize(builder.Triangles); position += 3) {
    const auto others = CornersAfter(builder, position, vertex);
    if (!others) continue;
    FanTriangles.push_back(position);
    Work.push_back({others->first, others->second});
    // The first triangle with an area supplies the normal that decides later which way the new
    // triangles must face.
    if (VectorCompare::NearlyEqual(Normal, Vector3::Zero, Tolerance))
      Normal = MeshMath::TriangleNormal(places[vertex], places[others->first], places[others->second]);
  }
}

bool HoleFiller::StartRing() {
  if (Work.empty()) return false;
  Ring = {Work.back().From, Work.back().To};
  Work.pop_back();
  return true;
}

// The edges follow the winding, so one fits only where its start meets the ring's end or its end
// meets the ring's start. From 5-6, the edges 6-7 and 4-5 lead to 4, 5, 6, 7. The link from the
// last corner back to the first replaces the vertex's two border edges.
bool HoleFiller::BuildOpenRing() {
  if (!StartRing()) return false;
  while (!Work.empty()) {
    auto next =
        std::ranges::find_if(Work, [&](const Rim& rim) { return rim.From == Ring.back() || rim.To == Ring.front(); });
    if (next == Work.end()) return false;
    next->From == Ring.back() ? Ring.insert(Ring.end(), next->To) : Ring.insert(Ring.begin(), next->From);
    Work.erase(next);
  }
  return true;
}

bool HoleFiller::BuildClosedRing() {
  if (!StartRing() || Work.empty()) return false;
  // The last edge is held back, since it must lead from the ring's end to its start and would only
  // repeat the first corner. The edges 1-2, 2-3 and 3-1 give the ring 3, 1, 2.
  while (Work.size() > 1) {
    auto next = std::ranges::find(Work, Ring.back(), &Rim::From);
    if (next == Work.end()) return false;
    Ring.push_back(next->To);
    Work.erase(next);
  }
  return Work[0].From == Ring.back() && Work[0].To == Ring.front();
}

static float AreaOf(const std::vector<Vector3>& places, std::span<const int> triangle) {
  const Vector3& first = places[triangle[0]];
  return Vector3::Cross(places[triangle[1]] - first, places[triangle[2]] - first).Magnitude() / 2;
}

bool HoleFiller::ReplaceFan(ProjectionBuilder& builder) {
  Filling.clear();
  // Ears with an area go first. Flat ones are cut only if there is no other, so that corners on a
  // straight line cannot stall the loop. A ring of five corners yields three triangles.
  while (Ring.size() >= 3 && (ClipEar(builder.Vertices, true) || ClipEar(builder.Vertices, false))) {
  }
  float before = 0, after = 0;
  for (int position : FanTriangles)
    before += AreaOf(builder.Vertices, std::span(builder.Triangles).subspan(position, 3));
  for (std::size_t i = 0; i < Filling.size(); i += 3)
    after += AreaOf(builder.Vertices, std::span(Filling).subspan(i, 3));
  constexpr float rounding = 1e-3f;
  // Detects rings that were filled incompletely or across another area. For an area of 2, a
  // difference of about 0.002 still passes, or more with a larger relative tolerance.
  if (std::abs(after - before) > std::max(before, after) * std::max(rounding, Tolerance.Relative)) return false;

  // The collected positions refer to the list before the insertion, so the removal comes first.
  // The new triangles at the end belong to the current entry through its inclusive LastIndex.
  builder.RemoveTrianglesAt(FanTriangles);
  builder.Triangles.insert(builder.Triangles.end(), Filling.begin(), Filling.end());
  builder.CurrentEntry()->LastIndex = static_cast<int>(builder.Triangles.size()) - 1;
  return true;
}

/// Cuts a triangle from the first corner of the ring where this triangle would face the same way as the surface.
bool HoleFiller::ClipEar(const std::vector<Vector3>& places, bool needsArea) {
  for (std::size_t i = 0; i < Ring.size(); ++i) {
    // The indexes wrap around: in a ring of four, i = 3 makes corner 0 the tip and corner 1 the
    // end. Erasing the tip joins its two neighbours.
    const std::size_t tip = (i + 1) % Ring.size();
    const std::array ear{Ring[i], Ring[tip], Ring[(i + 2) % Ring.size()]};
    const float turn = Vector3::Dot(MeshMath::TriangleNormal(places[ear[0]], places[ear[1]], places[ear[2]]), Normal);
    // A negative turn means that the ring bends inwards at the tip, so the triangle would lie
    // outside of it.
    if (turn < 0 || (needsArea && turn == 0)) continue;
    if (needsArea && std::ranges::any_of(Ring, [&](int vertex) { return Covers(places, ear, vertex); })) continue;
    Filling.insert(Filling.end(), ear.begin(), ear.end());
    Ring.erase(Ring.begin() + tip);
    return true;
  }
  return false;
}

/// Whether the ear contains another vertex of the ring. Such an ear would overlap triangles outside of the ring.
bool HoleFiller::Covers(const std::vector<Vector3>& places, const std::array<int, 3>& ear, int vertex) const {
  for (int k = 0; k < 3; ++k) {
    const Vector3 &from = places[ear[k]], &to = places[ear[(k + 1) % 3]];
    // A vertex at the place of one of the ear's corners does not count, which also excludes the
    // corners themselves. A vertex on an edge does count.
    if (places[vertex] == from || Vector3::Dot(MeshMath::TriangleNormal(from, to, places[vertex]), Normal) < 0)
      return false;
  }
  return true;
}

}  // namespace game
