/*
 * Builds a tree of boxes with up to eight children per node, and prepares rays for the tests
 * against such nodes. `BuildBoxTree` wraps the items in a `Range`; `Builder::Add` turns a range
 * into a leaf or splits it into parts, and `AddNode` stores the parts and calls `Add` for each of
 * them. A node is thus appended before its children, which puts the root at index 0. Ranges are
 * pointers into the caller's items, which are reordered in place while the tree grows.
 */
#include "platform/physics/box_node.h"

#include <tuple>

namespace platform {

BoxNode::BoxNode() {
  // The default box reaches from infinity to minus infinity, so an unused place fails the
  // comparisons with finite boxes.
  for (int i = 0; i < Width; ++i) Set(i, {}, NoChild);
}

void BoxNode::Set(int place, const AxisBox& box, std::uint32_t child) {
  for (int axis = 0; axis < 3; ++axis) {
    Low[axis][place] = box.Low[axis];
    High[axis][place] = box.High[axis];
  }
  Child[place] = child;
}

AxisBox BoxNode::Box(int place) const {
  return {{Low[0][place], Low[1][place], Low[2][place]}, {High[0][place], High[1][place], High[2][place]}};
}

AxisBox BoxNode::Union() const {
  AxisBox all;
  // Unused places need no check, because their inverted limits change neither minimum nor maximum.
  for (int i = 0; i < Width; ++i) all.Add(Box(i));
  return all;
}

// The sum of both limits is not halved, since only relative positions matter for the bins: a box
// from 2 to 4 gets 6.
BoxItem::BoxItem(const AxisBox& box, int id)
    : Box(box), TwiceMiddle{box.Low[0] + box.High[0], box.Low[1] + box.High[1], box.Low[2] + box.High[2]}, Id(id) {}

namespace {

/// A range of items, to be split or to become a leaf.
struct Range {
  BoxItem *Begin, *End;
  AxisBox Around;
  int Depth;

  Range(BoxItem* begin, BoxItem* end, int depth) : Begin(begin), End(end), Depth(depth) {
    for (BoxItem* item = begin; item != end; ++item) Around.Add(item->Box);
  }
  int Size() const { return static_cast<int>(End - Begin); }
};

double HalfArea(const AxisBox& box) {
  double x = box.High[0] - box.Low[0], y = box.High[1] - box.Low[1], z = box.High[2] - box.Low[2];
  return x * y + y * z + z * x;
}

struct Builder {
  int LeafSize;
  const std::function<std::uint32_t(std::span<BoxItem>)>& AddLeaf;
  std::vector<BoxNode> Nodes;

  // Returns what the parent stores in `Child`: a node index, or the leaf's number with `LeafBit`
  // set. That bit must therefore be free in the numbers from `AddLeaf`.
  std::uint32_t Add(const Range& range) {
    if (range.Size() <= LeafSize) return AddLeaf({range.Begin, range.End}) | BoxNode::LeafBit;
    std::vector<Range> parts = {range};
    while (parts.size() < BoxNode::Width) {  // always splits the largest part that can be split
      int largest = -1;
      for (int i = 0; i < static_cast<int>(parts.size()); ++i) {
        if (parts[i].Size() > LeafSize &&
            (largest < 0 || HalfArea(parts[i].Around) > HalfArea(parts[largest].Around))) {
          largest = i;
        }
      }
      if (largest < 0) break;
      auto [below, above] = Split(parts[largest]);
      parts[largest] = below;
      parts.push_back(above);
    }
    return AddNode(parts);
  }

  std::uint32_t AddNode(std::span<const Range> parts) {
    // Keeps an index and not a reference, because the recursive `Add` can grow `Nodes` and move
    // its elements.
    auto index = static_cast<std::uint32_t>(Nodes.size());
    Nodes.emplace_back();
    for (int i = 0; i < static_cast<int>(parts.size()); ++i) {
      std::uint32_t child = Add(parts[i]);
      Nodes[index].Set(i, parts[i].Around, child);
    }
    return index;
  }

  /// Splits where the sum of the surfaces of both halves, each weighted by its number of leaves, is smallest. Rays are
  /// then least likely to enter both.
  std::pair<Range, Range> Split(const Range& range) const {
    constexpr int binCount = 16;
    float low[3] = {INFINITY, INFINITY, INFINITY}, high[3] = {-INFINITY, -INFINITY, -INFINITY};
    for (BoxItem* item = range.Begin; item != range.End; ++item) {
      for (int axis = 0; axis < 3; ++axis) {
        low[axis] = std::min(low[axis], item->TwiceMiddle[axis]);
        high[axis] = std::max(high[axis], item->TwiceMiddle[axis]);
      }
    }
    auto binOf = [&](const BoxItem& item, int axis) {
      float share = (item.TwiceMiddle[axis] - low[axis]) / (high[axis] - low[axis]);
      // The item with the highest middle has share 1 and would land in bin 16, so it is put into
      // bin 15. With middles from 0 to 8, a middle of 3 gives bin 6.
      return std::min(static_cast<int>(share * binCount), binCount - 1);
    };
    // Rounds the number of leaves up: 5 items with a leaf size of 4 count as 2 leaves.
    auto cost = [&](const AxisBox& box, int count) { return HalfArea(box) * ((count + LeafSize - 1) / LeafSize); };
    double bestCost = INFINITY;
    int bestAxis = -1, bestBin = 0;
    for (int axis = 0; range.Depth < MaxTreeDepth && axis < 3; ++axis) {
      // An axis on which all middles coincide cannot separate the items, and `binOf` would divide
      // by zero.
      if (!(high[axis] > low[axis]) || !std::isfinite(high[axis] - low[axis])) continue;
      AxisBox boxes[binCount];
      int counts[binCount] = {};
      for (BoxItem* item = range.Begin; item != range.End; ++item) {
        int bin = binOf(*item, axis);
        boxes[bin].Add(item->Box);
        ++counts[bin];
      }
      // `above[bin]` is the cost of all bins from `bin` upwards. The second loop adds the cost of
      // the bins below, so each axis needs only two passes over the bins.
      double above[binCount];
      AxisBox box;
      for (int bin = binCount - 1, count = 0; bin > 0; --bin) {
        box.Add(boxes[bin]);
        count += counts[bin];
        // An empty box has an infinite area and zero leaves, whose product would be NaN. Infinity
        // instead keeps a split with an empty side from being chosen.
        above[bin] = count > 0 ? cost(box, count) : INFINITY;
      }
      box = {};
      for (int bin = 0, count = 0; bin < binCount - 1; ++bin) {
        box.Add(boxes[bin]);
        count += counts[bin];
        double both = count > 0 ? cost(box, count) + above[bin + 1] : INFINITY;
        if (both < bestCost) std::tie(bestCost, bestAxis, bestBin) = std::tuple(both, axis, bin);
      }
    }
    // Without a usable axis, or from `MaxTreeDepth` on, the range is halved by number, so it still
    // shrinks with each split.
    BoxItem* middle = range.Begin + range.Size() / 2;
    if (bestAxis >= 0) {
      middle =
          std::partition(range.Begin, range.End, [&](const BoxItem& item) { return binOf(item, bestAxis) <= bestBin; });
    }
    // Depth counts splits, not levels of nodes: one node can contain the results of up to seven
    // splits.
    return {{range.Begin, middle, range.Depth + 1}, {middle, range.End, range.Depth + 1}};
  }
};

}  // namespace

std::vector<BoxNode> BuildBoxTree(std::span<BoxItem> items, int leafSize,
                                  const std::function<std::uint32_t(std::span<BoxItem>)>& addLeaf) {
  Builder builder{leafSize, addLeaf, {}};
  Range all(items.data(), items.data() + items.size(), 0);
  if (all.Size() > leafSize) {
    builder.Add(all);
  } else if (all.Size() > 0) {
    // `Add` would return a bare leaf here and leave `Nodes` empty. Without items, the result is an
    // empty vector.
    builder.AddNode({&all, 1});  // even a single leaf gets a node above it
  }
  return std::move(builder.Nodes);
}

RaySlabs::RaySlabs(const Vector3& origin, const Vector3& direction) {
  const float from[3] = {origin.X, origin.Y, origin.Z}, way[3] = {direction.X, direction.Y, direction.Z};
  for (int axis = 0; axis < 3; ++axis) {
    // If the ray hardly moves along an axis, the factor is huge instead of infinite, so that no NaN can result. The far
    // side is moved out by a few units in the last place, to compensate for rounding.
    constexpr float least = 1e-18f;
    float factor = 1 / (std::fabs(way[axis]) < least ? std::copysign(least, way[axis]) : way[axis]);
    Start[axis] = Float4(from[axis]);
    inverse[axis] = Float4(factor);
    inverseFar[axis] = Float4(factor * 1.0000005f);
    constexpr int highs = 3 * BoxNode::Width;
    // `Low` fills the first 24 floats of a node and `High` the next 24. For axis 1, a rising ray
    // meets the planes at 8 first and those at 32 last; a falling ray has them swapped.
    near[axis] = (factor < 0 ? highs : 0) + BoxNode::Width * axis;
    far[axis] = (factor < 0 ? 0 : highs) + BoxNode::Width * axis;
  }
}

}  // namespace platform
