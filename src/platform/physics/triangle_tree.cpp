#include "platform/physics/triangle_tree.h"

#include <algorithm>
#include <cmath>
#include <numeric>

#include "platform/physics/float4.h"

namespace platform {

namespace {

constexpr int LeafSize = 4;
constexpr int MaxDepth = 48;  // below, ranges are halved: hostile meshes give no endless tree

struct Box {
  float Low[3] = {INFINITY, INFINITY, INFINITY}, High[3] = {-INFINITY, -INFINITY, -INFINITY};

  void Add(const Box& other) {
    for (int i = 0; i < 3; ++i) {
      Low[i] = std::min(Low[i], other.Low[i]);
      High[i] = std::max(High[i], other.High[i]);
    }
  }
  double HalfArea() const {
    double x = High[0] - Low[0], y = High[1] - Low[1], z = High[2] - Low[2];
    return x * y + y * z + z * x;
  }
};

struct Item {
  Box Around;
  float Middle[3];  // twice that
  int Triangle;
};

/// Some neighbouring items, to be split or to become a leaf.
struct Range {
  Item *Begin, *End;
  Box Around;
  int Depth;
  std::size_t Size() const { return End - Begin; }
};

Range RangeOf(Item* begin, Item* end, int depth) {
  Range range{begin, end, {}, depth};
  for (Item* item = begin; item != end; ++item) range.Around.Add(item->Around);
  return range;
}

/// Splits where the surfaces of both halves, each weighted with its leaves, are smallest: the places that rays are least
/// likely to enter.
std::pair<Range, Range> Split(const Range& range) {
  constexpr int BinCount = 16;
  float low[3] = {INFINITY, INFINITY, INFINITY}, high[3] = {-INFINITY, -INFINITY, -INFINITY};
  for (Item* item = range.Begin; item != range.End; ++item) {
    for (int axis = 0; axis < 3; ++axis) {
      low[axis] = std::min(low[axis], item->Middle[axis]);
      high[axis] = std::max(high[axis], item->Middle[axis]);
    }
  }
  double bestCost = INFINITY;
  int bestAxis = -1, bestBin = 0;
  auto binOf = [&](const Item& item, int axis) {
    float share = (item.Middle[axis] - low[axis]) / (high[axis] - low[axis]);
    return std::min(static_cast<int>(share * BinCount), BinCount - 1);
  };
  for (int axis = 0; range.Depth < MaxDepth && axis < 3; ++axis) {
    if (!(high[axis] > low[axis]) || !std::isfinite(high[axis] - low[axis])) continue;
    Box boxes[BinCount];
    int counts[BinCount] = {};
    for (Item* item = range.Begin; item != range.End; ++item) {
      int bin = binOf(*item, axis);
      boxes[bin].Add(item->Around);
      ++counts[bin];
    }
    auto cost = [](const Box& box, int count) { return box.HalfArea() * ((count + LeafSize - 1) / LeafSize); };
    double above[BinCount];
    Box box;
    for (int bin = BinCount - 1, count = 0; bin > 0; --bin) {
      box.Add(boxes[bin]);
      above[bin] = (count += counts[bin]) ? cost(box, count) : INFINITY;
    }
    box = {};
    for (int bin = 0, count = 0; bin < BinCount - 1; ++bin) {
      box.Add(boxes[bin]);
      if (!(count += counts[bin])) continue;
      double both = cost(box, count) + above[bin + 1];
      if (both < bestCost) bestCost = both, bestAxis = axis, bestBin = bin;
    }
  }
  Item* middle = range.Begin + range.Size() / 2;
  if (bestAxis >= 0) {
    middle = std::partition(range.Begin, range.End, [&](const Item& item) { return binOf(item, bestAxis) <= bestBin; });
  }
  return {RangeOf(range.Begin, middle, range.Depth + 1), RangeOf(middle, range.End, range.Depth + 1)};
}

bool IsFinite(const Vector3& v) { return std::isfinite(v.X) && std::isfinite(v.Y) && std::isfinite(v.Z); }

}  // namespace

struct TriangleTree::Builder {
  TriangleTree& Tree;

  std::uint32_t Add(const Range& range) { return range.Size() <= LeafSize ? AddLeaf(range) : AddNode(range); }

  std::uint32_t AddNode(const Range& range) {
    Range parts[Width] = {range};
    int count = 1;
    while (count < Width) {  // always the largest part that is no leaf yet
      int largest = -1;
      for (int i = 0; i < count; ++i) {
        if (parts[i].Size() > LeafSize &&
            (largest < 0 || parts[i].Around.HalfArea() > parts[largest].Around.HalfArea())) {
          largest = i;
        }
      }
      if (largest < 0) break;
      std::tie(parts[largest], parts[count]) = Split(Range(parts[largest]));
      ++count;
    }
    auto index = static_cast<std::uint32_t>(Tree.nodes.size());
    Tree.nodes.emplace_back();
    for (int i = 0; i < Width; ++i) {
      std::uint32_t child = i < count ? Add(parts[i]) : NoChild;
      Node& node = Tree.nodes[index];
      node.Child[i] = child;
      for (int axis = 0; axis < 3; ++axis) {  // an empty box stays empty
        node.Low[axis][i] = i < count ? parts[i].Around.Low[axis] : INFINITY;
        node.High[axis][i] = i < count ? parts[i].Around.High[axis] : -INFINITY;
      }
    }
    return index;
  }

  std::uint32_t AddLeaf(const Range& range) {
    Leaf leaf{};
    for (std::size_t i = 0; i < LeafSize; ++i) {
      leaf.Triangle[i] = i < range.Size() ? range.Begin[i].Triangle : -1;
      if (leaf.Triangle[i] < 0) continue;
      auto corners = Tree.Corners(leaf.Triangle[i]);
      for (int corner = 0; corner < 3; ++corner) {
        leaf.Corner[corner][0][i] = corners[corner].X;
        leaf.Corner[corner][1][i] = corners[corner].Y;
        leaf.Corner[corner][2][i] = corners[corner].Z;
      }
    }
    Tree.leaves.push_back(leaf);
    return static_cast<std::uint32_t>(Tree.leaves.size() - 1) | LeafBit;
  }
};

TriangleTree::TriangleTree(std::span<const Vector3> points, std::span<const int> triangles)
    : points(points.begin(), points.end()), triangles(triangles.begin(), triangles.end()) {
  std::vector<Item> items;
  items.reserve(triangles.size() / 3);
  auto exists = [&](int point) { return point >= 0 && static_cast<std::size_t>(point) < points.size(); };
  for (std::size_t i = 0; i + 2 < triangles.size(); i += 3) {
    if (!exists(triangles[i]) || !exists(triangles[i + 1]) || !exists(triangles[i + 2])) continue;
    auto [a, b, c] = Corners(static_cast<int>(i / 3));
    float area = Vector3::Cross(b - a, c - a).SqrMagnitude();
    if (!IsFinite(a) || !IsFinite(b) || !IsFinite(c) || !(area > 0) || !std::isfinite(area)) continue;
    Vector3 low = Vector3::Min(a, Vector3::Min(b, c)), high = Vector3::Max(a, Vector3::Max(b, c));
    items.push_back({{{low.X, low.Y, low.Z}, {high.X, high.Y, high.Z}},
                     {low.X + high.X, low.Y + high.Y, low.Z + high.Z},
                     static_cast<int>(i / 3)});
  }
  if (items.empty()) return;
  Range all = RangeOf(items.data(), items.data() + items.size(), 0);
  const Box& box = all.Around;
  bounds.SetMinMax({box.Low[0], box.Low[1], box.Low[2]}, {box.High[0], box.High[1], box.High[2]});
  Builder{*this}.AddNode(all);
}

TriangleTree::Hit TriangleTree::Raycast(const Vector3& origin, const Vector3& direction, float limit) const {
  Hit hit{.Way = limit};
  if (nodes.empty()) return hit;
  const float from[3] = {origin.X, origin.Y, origin.Z}, way[3] = {direction.X, direction.Y, direction.Z};

  // Boxes: where the ray enters and leaves the slab of each axis. An axis along which it hardly moves gets a huge factor
  // instead of an infinite one, so that no NaN arises; the far side gets the few units in the last place that rounding
  // may have taken away.
  Float4 start[3], inverse[3], inverseFar[3];
  int near[3], far[3];  // distance from a node's start to the planes met first and last, in floats
  for (int axis = 0; axis < 3; ++axis) {
    constexpr float least = 1e-18f;
    float factor = 1 / (std::fabs(way[axis]) < least ? std::copysign(least, way[axis]) : way[axis]);
    start[axis] = Float4(from[axis]);
    inverse[axis] = Float4(factor);
    inverseFar[axis] = Float4(factor * 1.0000005f);
    near[axis] = (factor < 0 ? 3 * Width : 0) + Width * axis;
    far[axis] = (factor < 0 ? 0 : 3 * Width) + Width * axis;
  }

  // Triangles: seen along the ray's longest axis, sheared so that the ray runs along it. Both triangles at an edge
  // compute the same numbers for it, so a ray never slips through (Woop, Benthin, Wald 2013).
  int z = std::fabs(way[0]) > std::fabs(way[1]) ? 0 : 1;
  if (!(std::fabs(way[z]) > std::fabs(way[2]))) z = 2;
  int x = (z + 1) % 3, y = (z + 2) % 3;
  if (way[z] < 0) std::swap(x, y);  // keeps the outer side outside
  const Float4 shearX(way[x] / way[z]), shearY(way[y] / way[z]), scale(1 / way[z]);

  const Float4 zero(0.0f);
  struct Waiting {
    std::uint32_t Child;
    float Way;
  } stack[(Width - 1) * MaxDepth + 64];
  int waiting = 0;
  std::uint32_t current = 0;
  while (true) {
    if (!(current & LeafBit)) {
      const float* planes = nodes[current].Low[0];
      const std::uint32_t* children = nodes[current].Child;
      alignas(16) float ways[Width];
      unsigned met = 0;
      for (int half = 0; half < Width; half += 4) {
        const float* p = planes + half;
        Float4 enter = Float4::Max(Float4::Max((Float4::Load(p + near[0]) - start[0]) * inverse[0],
                                               (Float4::Load(p + near[1]) - start[1]) * inverse[1]),
                                   Float4::Max((Float4::Load(p + near[2]) - start[2]) * inverse[2], zero));
        Float4 leave = Float4::Min(Float4::Min((Float4::Load(p + far[0]) - start[0]) * inverseFar[0],
                                               (Float4::Load(p + far[1]) - start[1]) * inverseFar[1]),
                                   Float4::Min((Float4::Load(p + far[2]) - start[2]) * inverseFar[2], Float4(hit.Way)));
        met |= (enter <= leave).Mask() << half;
        _mm_store_ps(ways + half, enter.V);
      }
      if (met) {
        int first = __builtin_ctz(met);
        met &= met - 1;
        Waiting nearest{children[first], ways[first]};
        while (met) {  // the nearest goes on, the others wait in order, the nearer on top
          int next = __builtin_ctz(met);
          met &= met - 1;
          Waiting other{children[next], ways[next]};
          if (other.Way < nearest.Way) std::swap(other, nearest);
          int place = waiting++;
          stack[place] = other;
        }
        current = nearest.Child;
        continue;
      }
    } else {
      const Leaf& leaf = leaves[current & ~LeafBit];
      const auto& corner = leaf.Corner;
      Float4 az = Float4::Load(corner[0][z]) - start[z], bz = Float4::Load(corner[1][z]) - start[z],
             cz = Float4::Load(corner[2][z]) - start[z];
      Float4 ax = Float4::Load(corner[0][x]) - start[x] - shearX * az, ay = Float4::Load(corner[0][y]) - start[y] - shearY * az;
      Float4 bx = Float4::Load(corner[1][x]) - start[x] - shearX * bz, by = Float4::Load(corner[1][y]) - start[y] - shearY * bz;
      Float4 cx = Float4::Load(corner[2][x]) - start[x] - shearX * cz, cy = Float4::Load(corner[2][y]) - start[y] - shearY * cz;
      Float4 a = cx * by - cy * bx, b = ax * cy - ay * cx, c = bx * ay - by * ax;
      Float4 sum = a + b + c;
      Float4 inside = (zero <= Float4::Min(a, Float4::Min(b, c))) & (zero < sum);
      if (unsigned met = inside.Mask()) {
        Float4 ways = (a * az + b * bz + c * cz) * scale / sum;
        met &= ((zero <= ways) & (ways <= Float4(hit.Way))).Mask();
        alignas(16) float way4[4], b4[4], c4[4];
        _mm_store_ps(way4, ways.V);
        _mm_store_ps(b4, (b / sum).V);
        _mm_store_ps(c4, (c / sum).V);
        for (; met; met &= met - 1) {
          int i = __builtin_ctz(met);
          if (leaf.Triangle[i] >= 0 && (hit.Triangle < 0 || way4[i] < hit.Way)) {
            hit = {way4[i], leaf.Triangle[i], b4[i], c4[i]};
          }
        }
      }
    }
    do {
      if (!waiting) return hit;
      --waiting;
    } while (stack[waiting].Way > hit.Way);
    current = stack[waiting].Child;
  }
}

}  // namespace platform
