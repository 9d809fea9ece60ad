#pragma once

#include <array>
#include <cstdint>
#include <span>
#include <vector>

#include "platform/core/geometry.h"

namespace platform {

/// The triangles of a mesh in a tree of boxes, four boxes to a node and four triangles to a leaf.
///
/// Built from the same mesh it is always the same. Triangles that are no surface (without area, not finite, without
/// their points) are left out.
class TriangleTree {
 public:
  TriangleTree(std::span<const Vector3> points, std::span<const int> triangles);

  bool IsEmpty() const { return nodes.empty(); }
  const platform::Bounds& Bounds() const { return bounds; }
  std::span<const Vector3> Points() const { return points; }
  std::span<const int> Triangles() const { return triangles; }
  std::array<Vector3, 3> Corners(int triangle) const {
    const int* t = &triangles[3 * static_cast<std::size_t>(triangle)];
    return {points[t[0]], points[t[1]], points[t[2]]};
  }

  struct Hit {
    float Way = 0;          // in lengths of the ray's direction
    int Triangle = -1;      // none
    float B = 0, C = 0;     // share of the second and third corner
  };
  /// The nearest triangle that the ray meets from its outer side within `limit`. No ray slips through an edge that two
  /// triangles share.
  Hit Raycast(const Vector3& origin, const Vector3& direction, float limit) const;

  /// Calls `visit(int triangle)` for those whose boxes touch the box, in the order of the tree.
  template <class Visit>
  void VisitBox(const Vector3& low, const Vector3& high, const Visit& visit) const;

 private:
  static constexpr int Width = 8;
  static constexpr std::uint32_t LeafBit = 0x80000000u, NoChild = 0xffffffffu;
  struct alignas(64) Node {
    float Low[3][Width], High[3][Width];  // of each axis, for the children
    std::uint32_t Child[Width];           // a node, or a leaf with LeafBit
  };
  struct alignas(16) Leaf {
    float Corner[3][3][4];  // of each corner, of each axis, for the four triangles
    int Triangle[4];        // −1 for an empty place
  };
  struct Builder;

  std::vector<Vector3> points;
  std::vector<int> triangles;
  platform::Bounds bounds;
  std::vector<Node> nodes;
  std::vector<Leaf> leaves;
};

}  // namespace platform
