/*
 * Derives collision data from a mesh and shares it between all users of that mesh. CollisionMeshOf
 * looks up an earlier result by instance id and version, and builds a new one if none is still
 * alive. The hull and the table of sharp edges are worked out on first demand and then kept in
 * mutable fields, so const calls can write to the object.
 */
#include "platform/physics/collision_mesh.h"

#include <algorithm>
#include <numeric>
#include <tuple>
#include <unordered_map>

#include "platform/core/per_run.h"
#include "platform/graphics/mesh.h"
#include "platform/physics/distances.h"

namespace platform {

const Hull& CollisionMesh::Around() const {
  if (!hull) hull = SimpleHullAround(Triangles.Points());
  return *hull;
}

// The table has one entry per triangle corner, for the edge that starts there; `i` must be 0 to 2.
bool CollisionMesh::IsSharp(int triangle, int i) const {
  if (sharpEdges.empty()) FindSharpEdges();
  return sharpEdges[3 * static_cast<std::size_t>(triangle) + i];
}

void CollisionMesh::FindSharpEdges() const {
  const std::vector<Vector3>& points = Triangles.Points();
  const std::vector<int>& corners = Triangles.Triangles();
  // Edges start as sharp and are only ever cleared below, so borders need no case of their own.
  sharpEdges.assign(corners.size(), true);

  // Meshes repeat a point for each of its texture coordinates. Points at the same position therefore count as one.
  auto place = [&](int i) { return std::tuple(points[i].X, points[i].Y, points[i].Z); };
  std::vector<int> order(points.size()), sameAs(points.size());
  std::iota(order.begin(), order.end(), 0);
  // NaN would break the strict order that std::sort requires.
  std::erase_if(order, [&](int i) { return !std::isfinite(points[i].X + points[i].Y + points[i].Z); });
  std::sort(order.begin(), order.end(),
            [&](int a, int b) { return std::tuple(place(a), a) < std::tuple(place(b), b); });
  // Equal positions are now neighbours with the lowest index first, which the whole run takes
  // over: points 4 and 9 at one place both become 4.
  for (std::size_t i = 0; i < order.size(); ++i) {
    sameAs[order[i]] = i > 0 && place(order[i]) == place(order[i - 1]) ? sameAs[order[i - 1]] : order[i];
  }

  struct Edge {
    int From, To, Index;
  };
  std::vector<Edge> edges;
  Triangles.VisitBox(Triangles.Box(), [&](int triangle, const Triangle&) {
    for (int i = 0; i < 3; ++i) {
      int from = sameAs[corners[3 * triangle + i]], to = sameAs[corners[3 * triangle + (i + 1) % 3]];
      // Neighbouring triangles usually run along their common edge in opposite directions;
      // ordering the ends gives both the same key.
      edges.push_back({std::min(from, to), std::max(from, to), 3 * triangle + i});
    }
  });
  std::sort(edges.begin(), edges.end(), [](const Edge& a, const Edge& b) {
    return std::tie(a.From, a.To, a.Index) < std::tie(b.From, b.To, b.Index);
  });
  auto normal = [&](int edge) {
    auto [a, b, c] = Triangles.Corners(edge / 3);
    return NormalOf({a, b, c});
  };
  for (std::size_t begin = 0, end; begin < edges.size(); begin = end) {
    for (end = begin + 1;
         end < edges.size() && edges[end].From == edges[begin].From && edges[end].To == edges[begin].To;) {
      ++end;
    }
    // One triangle means a border, and three or more have no single neighbour to compare with;
    // both stay sharp.
    if (end - begin != 2) continue;
    int one = edges[begin].Index, other = edges[begin + 1].Index;
    constexpr float cosineOfFlat = 0.996f;  // 5°
    Vector3 up = normal(one);
    // The corner opposite the edge: index 16 is edge 1 of triangle 5, and 18 % 3 gives corner 0.
    Vector3 across = Triangles.Corners(other / 3)[(other + 2) % 3];
    // If that corner rises above the first triangle's plane, the surface folds inwards here and
    // nothing can catch.
    bool isHollow = Vector3::Dot(up, across - points[edges[begin].From]) > 0;
    if (isHollow || Vector3::Dot(up, normal(other)) > cosineOfFlat) sharpEdges[one] = sharpEdges[other] = false;
  }
}

namespace {

struct KnownMesh {
  std::uint32_t Version = 0;  // version of the mesh that was analysed
  std::weak_ptr<const CollisionMesh> Found;
};
// Weak pointers leave ownership to the callers, so a result dies with its last user.
PerRun<std::unordered_map<int, KnownMesh>> knownMeshes;  // by instance id

}  // namespace

std::shared_ptr<const CollisionMesh> CollisionMeshOf(const Ref<Mesh>& mesh) {
  if (!mesh) return nullptr;
  auto known = knownMeshes->find(mesh->GetInstanceID());
  if (known != knownMeshes->end() && known->second.Version == mesh->Version()) {
    if (auto found = known->second.Found.lock()) return found;
  }
  auto made = std::make_shared<const CollisionMesh>(mesh->Data().Vertices, mesh->Triangles());
  if (made->Triangles.IsEmpty()) return nullptr;
  std::erase_if(*knownMeshes, [](const auto& each) { return each.second.Found.expired(); });
  (*knownMeshes)[mesh->GetInstanceID()] = {mesh->Version(), made};
  return made;
}

}  // namespace platform
