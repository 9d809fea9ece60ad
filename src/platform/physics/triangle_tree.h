#pragma once

#include <array>
#include <span>
#include <vector>

#include "platform/core/geometry.h"
#include "platform/physics/box_node.h"

namespace platform {

/// The triangles of a mesh in a tree of boxes, with four triangles in a leaf.
///
/// Invalid triangles are skipped: without area, with infinite numbers or with missing points.
class TriangleTree {
 public:
  TriangleTree(std::span<const Vector3> points, std::span<const int> triangles);

  bool IsEmpty() const { return nodes.empty(); }
  const AxisBox& Box() const { return box; }
  const std::vector<Vector3>& Points() const { return points; }
  const std::vector<int>& Triangles() const { return triangles; }
  std::array<Vector3, 3> Corners(int triangle) const {
    const int* t = &triangles[3 * static_cast<std::size_t>(triangle)];
    return {points[t[0]], points[t[1]], points[t[2]]};
  }

  struct Hit {
    int Triangle = -1;   // -1 without a hit
    float Distance = 0;  // in lengths of the ray's direction
    float B = 0, C = 0;  // weight of the second and third corner
    std::array<Vector3, 3> Corners = {};
  };
  /// Returns the nearest triangle that the ray meets from its outer side within the limit. No ray passes between two
  /// triangles that share an edge.
  Hit Raycast(const Vector3& origin, const Vector3& direction, float limit) const;

  /// Calls `visit(triangle, corners)` for each triangle whose own box touches `box`, in the order of the tree.
  template <class Visit>
  void VisitBox(const AxisBox& box, const Visit& visit) const {
    if (IsEmpty()) return;
    WalkBox(nodes, 0, box, [&](std::uint32_t index) {
      const Leaf& leaf = leaves[index];
      for (int i = 0; i < LeafSize && leaf.Triangle[i] >= 0; ++i) {
        auto corners = leaf.Corners(i);
        if (BoxAround(corners).Touches(box)) visit(leaf.Triangle[i], corners);
      }
    });
  }

 private:
  static constexpr int LeafSize = 4;
  struct alignas(16) Leaf {
    float Corner[3][3][LeafSize] = {};          // for each corner and axis, the values of all triangles
    int Triangle[LeafSize] = {-1, -1, -1, -1};  // -1 in an empty place

    std::array<Vector3, 3> Corners(int i) const {  // copied here, because reading the mesh's own points is slower
      auto corner = [&](int which) { return Vector3(Corner[which][0][i], Corner[which][1][i], Corner[which][2][i]); };
      return {corner(0), corner(1), corner(2)};
    }
  };
  static AxisBox BoxAround(const std::array<Vector3, 3>& corners) {
    const auto& [a, b, c] = corners;
    return {Vector3::Min(a, Vector3::Min(b, c)), Vector3::Max(a, Vector3::Max(b, c))};
  }

  std::vector<Vector3> points;
  std::vector<int> triangles;
  AxisBox box;
  std::vector<BoxNode> nodes;
  std::vector<Leaf> leaves;
};

}  // namespace platform
