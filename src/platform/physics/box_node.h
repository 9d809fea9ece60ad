#pragma once

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <functional>
#include <span>
#include <utility>
#include <vector>

#include "platform/core/float4.h"

namespace platform {

/// An axis-aligned box. The default is empty.
struct AxisBox {
  float Low[3] = {INFINITY, INFINITY, INFINITY}, High[3] = {-INFINITY, -INFINITY, -INFINITY};

  AxisBox() = default;
  AxisBox(const Vector3& low, const Vector3& high) : Low{low.X, low.Y, low.Z}, High{high.X, high.Y, high.Z} {}
  Vector3 Min() const { return {Low[0], Low[1], Low[2]}; }
  Vector3 Max() const { return {High[0], High[1], High[2]}; }
  void Add(const AxisBox& other) {
    for (int i = 0; i < 3; ++i) {
      Low[i] = std::min(Low[i], other.Low[i]);
      High[i] = std::max(High[i], other.High[i]);
    }
  }
  bool Touches(const AxisBox& other) const {
    for (int i = 0; i < 3; ++i) {
      if (!(Low[i] <= other.High[i] && High[i] >= other.Low[i])) return false;
    }
    return true;
  }
  AxisBox Widened(float by) const {  // moves each side out
    const Vector3 reach{by, by, by};
    return {Min() - reach, Max() + reach};
  }
  bool operator==(const AxisBox&) const = default;
};

/// A node of a tree of boxes. SIMD operations test four children at once.
struct alignas(64) BoxNode {
  static constexpr int Width = 8;
  static constexpr std::uint32_t LeafBit = 0x80000000u, NoChild = 0xffffffffu;

  float Low[3][Width], High[3][Width];  // for each axis, the limits of the children
  std::uint32_t Child[Width];           // index of a node, or the number of a leaf with LeafBit

  BoxNode();  // without children
  void Set(int place, const AxisBox& box, std::uint32_t child);
  AxisBox Box(int place) const;
  AxisBox Union() const;
};

/// An item to be added to a tree.
struct BoxItem {
  AxisBox Box;
  float TwiceMiddle[3];
  int Id;

  BoxItem(const AxisBox& box, int id);
};

// Below this depth, ranges are halved, so that hostile boxes cannot make the tree endless.
constexpr int MaxTreeDepth = 48;

/// Builds a tree over the items, with node 0 at the top. The same items in the same order always give the same tree.
/// `addLeaf` stores up to `leafSize` items as a leaf, and returns the number that identifies this leaf.
std::vector<BoxNode> BuildBoxTree(std::span<BoxItem> items, int leafSize,
                                  const std::function<std::uint32_t(std::span<BoxItem>)>& addLeaf);

/// Finds the boxes that a ray enters.
class RaySlabs {
 public:
  RaySlabs(const Vector3& origin, const Vector3& direction);

  Float4 Start[3];

  /// Returns a bit for each child whose box the ray enters within the limit, and writes the distances to `ways`.
  unsigned Meet(const BoxNode& node, float limit, float* ways) const {
    const float* planes = node.Low[0];
    unsigned met = 0;
    for (int half = 0; half < BoxNode::Width; half += 4, planes += 4) {
      Float4 enter = Float4::Max(Float4::Max((Float4::Load(planes + near[0]) - Start[0]) * inverse[0],
                                             (Float4::Load(planes + near[1]) - Start[1]) * inverse[1]),
                                 Float4::Max((Float4::Load(planes + near[2]) - Start[2]) * inverse[2], Float4(0.0f)));
      Float4 leave =
          Float4::Min(Float4::Min((Float4::Load(planes + far[0]) - Start[0]) * inverseFar[0],
                                  (Float4::Load(planes + far[1]) - Start[1]) * inverseFar[1]),
                      Float4::Min((Float4::Load(planes + far[2]) - Start[2]) * inverseFar[2], Float4(limit)));
      met |= static_cast<unsigned>((enter <= leave).Mask()) << half;
      _mm_store_ps(ways + half, enter.V);
    }
    return met;
  }

 private:
  Float4 inverse[3], inverseFar[3];
  int near[3], far[3];  // offsets, in floats, from a node's start to the planes that the ray meets first and last
};

/// Calls `visit(child)` for each leaf whose box the ray enters within the limit, roughly from near to far. The visitor
/// may lower the limit.
template <class Visit>
void WalkRay(std::span<const BoxNode> nodes, std::uint32_t start, const RaySlabs& ray, const float& limit,
             const Visit& visit) {
  struct Waiting {
    std::uint32_t Child;
    float Distance;
  } stack[(BoxNode::Width - 1) * (MaxTreeDepth + 32)];
  int waiting = 0;
  std::uint32_t current = start;
  while (true) {
    if (current & BoxNode::LeafBit) {
      visit(current & ~BoxNode::LeafBit);
    } else {
      const BoxNode& node = nodes[current];
      alignas(16) float ways[BoxNode::Width];
      if (unsigned met = ray.Meet(node, limit, ways)) {
        int first = __builtin_ctz(met);
        Waiting nearest{node.Child[first], ways[first]};
        while (met &= met - 1) {
          int next = __builtin_ctz(met);
          Waiting other{node.Child[next], ways[next]};
          if (other.Distance < nearest.Distance) std::swap(other, nearest);
          stack[waiting++] = other;
        }
        current = nearest.Child;
        continue;
      }
    }
    do {
      if (waiting == 0) return;
      --waiting;
    } while (stack[waiting].Distance > limit);
    current = stack[waiting].Child;
  }
}

/// Calls `visit(child)` for each leaf whose box touches `box`.
template <class Visit>
void WalkBox(std::span<const BoxNode> nodes, std::uint32_t start, const AxisBox& box, const Visit& visit) {
  std::uint32_t stack[(BoxNode::Width - 1) * (MaxTreeDepth + 32)] = {start};
  for (int waiting = 1; waiting > 0;) {
    std::uint32_t current = stack[--waiting];
    if (current & BoxNode::LeafBit) {
      visit(current & ~BoxNode::LeafBit);
      continue;
    }
    const BoxNode& node = nodes[current];
    unsigned touching = 0;
    for (int half = 0; half < BoxNode::Width; half += 4) {
      Float4 inside = Float4::Load(&node.Low[0][half]) <= Float4(box.High[0]);
      for (int axis = 0; axis < 3; ++axis) {
        if (axis > 0) inside = inside & (Float4::Load(&node.Low[axis][half]) <= Float4(box.High[axis]));
        inside = inside & (Float4(box.Low[axis]) <= Float4::Load(&node.High[axis][half]));
      }
      touching |= static_cast<unsigned>(inside.Mask()) << half;
    }
    while (touching) {  // pushes the last child first, so that they are popped in order
      int last = 31 - __builtin_clz(touching);
      touching &= ~(1u << last);
      // An infinite box also touches empty places.
      if (node.Child[last] != BoxNode::NoChild) stack[waiting++] = node.Child[last];
    }
  }
}

}  // namespace platform
