/*
 * Builds a tree of boxes over the triangles of a sub-mesh and uses it to find hits along a segment
 * or around a point. `Build` reads the triangles and sorts them in place, so that each node covers
 * a contiguous range. A query first collects the triangles of all leaves whose boxes it reaches in
 * `Candidates`, then tests these exactly. `Candidates` and `Hits` are shared by the queries, and
 * building uses `Candidates` as scratch space, so one tree cannot serve two queries at the same
 * time.
 */
#include "extras/render/decals/paint/mesh_triangle_tree.h"

#include <algorithm>

namespace game {

static PerRun<MeshTriangleTree> sharedTree;

// Mixes the corners' coordinates by the barycentric weights: weights of 0.5, 0.5 and 0 give the
// middle between corners A and B.
Vector2 SurfaceHit::GetUv(int channel) const {
  auto mix = [&](Vector2 a, Vector2 b, Vector2 c) { return a * Barycentric.X + b * Barycentric.Y + c * Barycentric.Z; };
  if (channel == 0) return mix(Triangle.Uv0A, Triangle.Uv0B, Triangle.Uv0C);
  return channel == 1 ? mix(Triangle.Uv1A, Triangle.Uv1B, Triangle.Uv1C) : Vector2::Zero;
}

// All callers get the same tree, so a `Build` by one replaces the mesh of another.
MeshTriangleTree& MeshTriangleTree::Shared() { return *sharedTree; }

void MeshTriangleTree::Build(const Ref<platform::Mesh>& mesh, int submesh, bool force) {
  if (!mesh) return Clear();
  // Vertices that moved while their number stayed the same go unnoticed here. Such a mesh needs
  // `force`.
  if (!force && mesh == Mesh && submesh == Submesh && mesh->VertexCount() == VertexCount) return;
  Clear();
  Mesh = mesh;
  Submesh = submesh;
  VertexCount = mesh->VertexCount();
  ReadTriangles();
  // Without triangles this still adds an empty root, so `IsBuilt()` is true and queries find
  // nothing.
  BuildNode(0, static_cast<int>(Triangles.size()));
}

void MeshTriangleTree::BuildFromObject(const Ref<GameObject>& object, int submesh, bool force) {
  Ref<platform::Mesh> baked;
  Ref<platform::Mesh> mesh = PaintUtil::GetMesh(object, baked);
  if (baked) {
    // The baked mesh was created only for this call, so it is destroyed before the exception
    // leaves.
    PaintUtil::DestroyAndNull(baked);
    throw InvalidOperationError("a skinned object must be baked into a mesh first");
  }
  Build(mesh, submesh, force);
}

void MeshTriangleTree::Clear() {
  Mesh = nullptr;
  VertexCount = Submesh = 0;
  Triangles.clear();
  Nodes.clear();
}

void MeshTriangleTree::ReadTriangles() {
  if (Submesh < 0 || Mesh->SubMeshCount() == 0 || !Mesh->IsReadable()) return;
  const MeshData& data = Mesh->Data();
  // An index that is too high selects the last sub-mesh: 5 becomes 2 if there are three. `Submesh`
  // keeps the requested 5, so that `Build` recognizes the same request.
  const std::vector<int>& indices = data.SubMeshes[std::min(Submesh, Mesh->SubMeshCount() - 1)].Indices;
  auto second = [&](int i) { return data.Uv2.empty() ? Vector2::Zero : data.Uv2[i]; };
  // The signed size makes the loop end at once for an empty list. Indices that do not fill a
  // triangle are ignored: 7 of them give two triangles.
  for (auto k = std::ssize(indices) / 3 - 1; k >= 0; --k) {
    const int a = indices[3 * k], b = indices[3 * k + 1], c = indices[3 * k + 2];
    Triangles.push_back({At(data.Vertices, a), At(data.Vertices, b), At(data.Vertices, c), At(data.Uv, a),
                         At(data.Uv, b), At(data.Uv, c), second(a), second(b), second(c)});
  }
}

static Bounds BoundsOf(std::span<const MeshTriangle> triangles) {
  if (triangles.empty()) return {};
  // Starts at a real corner, because starting at zero would stretch the box to the origin.
  Vector3 min = triangles.front().V0, max = min;
  for (const MeshTriangle& triangle : triangles) {
    min = Vector3::Min(min, triangle.Min());
    max = Vector3::Max(max, triangle.Max());
  }
  Bounds bounds;
  bounds.SetMinMax(min, max);
  return bounds;
}

// Adds the node before its children, which puts the root at index 0. The range is halved by count,
// not at the mean that `Partition` uses, so the recursion ends even if all centroids coincide: 10
// triangles become 5 and 5, then 2 and 3 each. Boxes are computed from the actual ranges, so an
// uneven partition costs speed but no hits.
int MeshTriangleTree::BuildNode(int start, int end) {
  constexpr int leafSize = 4;
  const int index = static_cast<int>(Nodes.size()), count = end - start;
  Nodes.push_back({.Bounds = BoundsOf(std::span(Triangles).subspan(start, count)),
                   .HasChildren = count > leafSize,
                   .Start = start,
                   .Count = count});
  if (!Nodes[index].HasChildren) return index;
  // Must run before the children are built, because they store positions in `Triangles`. Later
  // partitions only reorder triangles within a child's range, so this node's range keeps its
  // content.
  Partition(start, end, Nodes[index].Bounds.Size());
  const int left = BuildNode(start, (start + end) / 2), right = BuildNode((start + end) / 2, end);
  // The node is looked up again by index, because adding the children can move the elements of
  // `Nodes`.
  Nodes[index].Left = left;
  Nodes[index].Right = right;
  return index;
}

/// Moves triangles that are below the mean along the longest axis to the front of the range.
void MeshTriangleTree::Partition(int start, int end, const Vector3& size) {
  float Vector3::* axis = &Vector3::Z;
  if (size.X > size.Y && size.X > size.Z) axis = &Vector3::X;
  if (size.Y > size.X && size.Y > size.Z) axis = &Vector3::Y;
  // Works from a copy, since the loop below overwrites the range.
  Candidates.assign(Triangles.begin() + start, Triangles.begin() + end);
  float sum = 0;
  for (const MeshTriangle& triangle : Candidates) sum += (triangle.V0 + triangle.V1 + triangle.V2).*axis;
  // The sum has three corners per triangle, so this is the mean centroid. For centroids at 1, 2
  // and 9 it is 4: the first two go to the front, the last to the back.
  const float split = sum / static_cast<float>(3 * (end - start));
  for (auto triangle = Candidates.rbegin(); triangle != Candidates.rend(); ++triangle) {
    Triangles[split <= triangle->Centroid().*axis ? --end : start++] = *triangle;
  }
}

template <class Test>
void MeshTriangleTree::CollectNode(int index, const Test& isReached) {
  const MeshTreeNode& node = Nodes[index];
  if (!isReached(node.Bounds)) return;
  if (node.HasChildren) {
    CollectNode(node.Left, isReached);
    CollectNode(node.Right, isReached);
  } else {
    Candidates.insert(Candidates.end(), Triangles.begin() + node.Start, Triangles.begin() + node.Start + node.Count);
  }
}

void MeshTriangleTree::QuerySegment(const Vector3& start, const Vector3& end) {
  Candidates.clear();
  if (!IsBuilt()) return;
  const Ray ray(start, end - start);
  // Slightly too long: rounding could put a box at the end of the segment out of reach. The triangles are tested
  // exactly later.
  const float length = Vector3::Distance(start, end) * 1.0001f;
  // The ray has no end of its own, so boxes that it enters beyond the segment are rejected by
  // distance.
  CollectNode(0, [&](const Bounds& box) {
    float entry;
    return box.IntersectRay(ray, entry) && entry <= length;
  });
}

void MeshTriangleTree::QuerySphere(const Vector3& point, float radius) {
  Candidates.clear();
  // Rejecting a radius of zero here also protects `SphereHits` and `Nearest`, which divide by the
  // radius for each candidate.
  if (IsBuilt() && radius > 0)
    CollectNode(0, [&](const Bounds& box) { return radius * radius > box.SqrDistance(point); });
}

const std::vector<SurfaceHit>& MeshTriangleTree::SegmentHits(const Vector3& start, const Vector3& end) {
  Hits.clear();
  QuerySegment(start, end);
  for (auto triangle = Candidates.rbegin(); triangle != Candidates.rend(); ++triangle) {
    Vector3 weights;
    float fraction;
    if (PaintUtil::IntersectSegmentTriangle(start, end, *triangle, weights, fraction))
      Hits.push_back({weights, *triangle, fraction});
  }
  return Hits;
}

const std::vector<SurfaceHit>& MeshTriangleTree::SphereHits(const Vector3& point, float radius) {
  Hits.clear();
  QuerySphere(point, radius);
  for (auto triangle = Candidates.rbegin(); triangle != Candidates.rend(); ++triangle) {
    Vector3 weights;
    float sqrDistance;
    if (PaintUtil::ProjectOntoTriangle(point, *triangle, weights, sqrDistance) && radius * radius >= sqrDistance) {
      // The distance is 0 at the point and 1 at the radius: a squared distance of 4 with a radius
      // of 4 gives 0.5.
      Hits.push_back({weights, *triangle, std::sqrt(sqrDistance) / radius});
    }
  }
  return Hits;
}

std::optional<SurfaceHit> MeshTriangleTree::Raycast(const Vector3& start, const Vector3& end) {
  // This refills `Hits`, so a list returned by an earlier `SegmentHits` changes too.
  const std::vector<SurfaceHit>& hits = SegmentHits(start, end);
  if (hits.empty()) return std::nullopt;
  return *std::ranges::min_element(hits, {}, &SurfaceHit::Distance);
}

std::optional<SurfaceHit> MeshTriangleTree::ClosestPoint(const Vector3& point, float radius) {
  return Nearest(point, radius,
                 [](const Vector3& from, const MeshTriangle& triangle, Vector3& weights, float& sqrDistance) {
                   // Accepts every candidate, since any triangle has a closest point, even if it
                   // lies on an edge.
                   sqrDistance = PaintUtil::ClosestPointOnTriangle(from, triangle, weights);
                   return true;
                 });
}

std::optional<SurfaceHit> MeshTriangleTree::NearestProjected(const Vector3& point, float radius) {
  return Nearest(point, radius, &PaintUtil::ProjectOntoTriangle);
}

std::optional<SurfaceHit> MeshTriangleTree::Nearest(const Vector3& point, float radius, Measure measure) {
  QuerySphere(point, radius);
  std::optional<SurfaceHit> nearest;
  // The limit starts at the radius and shrinks with each nearer triangle. A triangle exactly at
  // the radius still counts, and of equally near ones the last tested wins.
  float best = radius * radius;
  for (auto triangle = Candidates.rbegin(); triangle != Candidates.rend(); ++triangle) {
    Vector3 weights;
    float sqrDistance;
    if (measure(point, *triangle, weights, sqrDistance) && best >= sqrDistance) {
      best = sqrDistance;
      nearest = {weights, *triangle, std::sqrt(best) / radius};
    }
  }
  return nearest;
}

}  // namespace game
