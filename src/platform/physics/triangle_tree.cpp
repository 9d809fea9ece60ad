/*
 * Builds a box tree over the usable triangles of a mesh and finds the nearest one that a ray
 * meets. The constructor filters the triangles, then copies the corners of up to four into each
 * leaf, grouped by corner and axis, so that Raycast can test a whole leaf with one set of vector
 * operations. Raycast narrows its hit from leaf to leaf and fetches the corners only for the final
 * one.
 */
#include "platform/physics/triangle_tree.h"

namespace platform {

TriangleTree::TriangleTree(std::span<const Vector3> allPoints, std::span<const int> allTriangles)
    : points(allPoints.begin(), allPoints.end()), triangles(allTriangles.begin(), allTriangles.end()) {
  std::vector<BoxItem> items;
  items.reserve(triangles.size() / 3);
  auto exists = [&](int point) { return point >= 0 && static_cast<std::size_t>(point) < points.size(); };
  for (std::size_t i = 0; i + 2 < triangles.size(); i += 3) {
    if (!exists(triangles[i]) || !exists(triangles[i + 1]) || !exists(triangles[i + 2])) continue;
    // The number counts skipped triangles too, so it still fits the index list that Corners reads.
    int triangle = static_cast<int>(i / 3);
    auto [a, b, c] = Corners(triangle);
    // The squared length of the cross product is four times the squared area. NaN fails the first
    // comparison, infinity the second test.
    float size = Vector3::Cross(b - a, c - a).SqrMagnitude();
    if (size > 0 && std::isfinite(size)) items.emplace_back(BoxAround({a, b, c}), triangle);
  }
  nodes = BuildBoxTree(items, LeafSize, [&](std::span<BoxItem> some) {
    Leaf& leaf = leaves.emplace_back();
    for (std::size_t i = 0; i < some.size(); ++i) {
      leaf.Triangle[i] = some[i].Id;
      auto corners = Corners(some[i].Id);
      for (int corner = 0; corner < 3; ++corner) {
        leaf.Corner[corner][0][i] = corners[corner].X;
        leaf.Corner[corner][1][i] = corners[corner].Y;
        leaf.Corner[corner][2][i] = corners[corner].Z;
      }
    }
    return static_cast<std::uint32_t>(leaves.size() - 1);
  });
  if (!nodes.empty()) box = nodes[0].Union();
}

TriangleTree::Hit TriangleTree::Raycast(const Vector3& origin, const Vector3& direction, float limit) const {
  Hit hit{.Distance = limit};
  if (IsEmpty()) return hit;

  // Projects the triangles along the ray's longest axis, sheared so that the ray is parallel to it. Both triangles at
  // an edge calculate the same numbers for it, so no ray passes between them (Woop, Benthin, Wald 2013).
  const float way[3] = {direction.X, direction.Y, direction.Z};
  int z = std::fabs(way[0]) > std::fabs(way[1]) ? 0 : 1;
  if (!(std::fabs(way[z]) > std::fabs(way[2]))) z = 2;
  int x = (z + 1) % 3, y = (z + 2) % 3;
  if (way[z] < 0) std::swap(x, y);  // preserves the orientation of the triangles
  const Float4 shearX(way[x] / way[z]), shearY(way[y] / way[z]), scale(1 / way[z]), zero(0.0f);

  const RaySlabs ray(origin, direction);
  const Leaf* found = nullptr;
  int place = 0;
  WalkRay(nodes, 0, ray, hit.Distance, [&](std::uint32_t index) {
    const Leaf& leaf = leaves[index];
    const auto& corner = leaf.Corner;
    auto along = [&](int i) { return Float4::Load(corner[i][z]) - ray.Start[z]; };
    auto sheared = [&](int i, int axis, Float4 shear, Float4 depth) {
      return Float4::Load(corner[i][axis]) - ray.Start[axis] - shear * depth;
    };
    Float4 az = along(0), bz = along(1), cz = along(2);
    Float4 ax = sheared(0, x, shearX, az), bx = sheared(1, x, shearX, bz), cx = sheared(2, x, shearX, cz);
    Float4 ay = sheared(0, y, shearY, az), by = sheared(1, y, shearY, bz), cy = sheared(2, y, shearY, cz);
    Float4 a = cx * by - cy * bx, b = ax * cy - ay * cx, c = bx * ay - by * ax, sum = a + b + c;
    // The three products are the corners' weights before division. A triangle seen from its inner
    // side has negative ones, and one seen edge-on has the sum 0; both are masked out, so their
    // quotients below do not count.
    Float4 inside = (zero <= Float4::Min(a, Float4::Min(b, c))) & (zero < sum);
    if (!inside.Mask()) return;
    Float4 ways = (a * az + b * bz + c * cz) * scale / sum;
    int met = (inside & (zero <= ways) & (ways <= Float4(hit.Distance))).Mask();
    if (!met) return;
    alignas(16) float way4[4], b4[4], c4[4];
    _mm_store_ps(way4, ways.V);
    _mm_store_ps(b4, (b / sum).V);
    _mm_store_ps(c4, (c / sum).V);
    for (; met; met &= met - 1) {
      int i = __builtin_ctz(met);
      // The first hit may lie exactly at the limit. Later ones must be nearer, so of two at the
      // same distance the first stays. Empty places hold -1.
      if (leaf.Triangle[i] >= 0 && (hit.Triangle < 0 || way4[i] < hit.Distance)) {
        hit = {leaf.Triangle[i], way4[i], b4[i], c4[i]};
        found = &leaf;
        place = i;
      }
    }
  });
  if (found) hit.Corners = found->Corners(place);
  return hit;
}

}  // namespace platform
