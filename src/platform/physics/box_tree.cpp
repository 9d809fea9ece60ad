/*
 * Keeps a tree of boxes usable while its items change. `Put` writes a box into its slot and
 * carries the change up through `parents`; items added after the last build go into extra top
 * nodes beside the tree, until `Tidy` finds enough changes for a rebuild. `places` and `parents`
 * mirror the `Child` entries and must change with them.
 */
#include "platform/physics/box_tree.h"

namespace platform {

void BoxTree::Put(int item, const AxisBox& box) {
  if (item >= static_cast<int>(places.size())) places.resize(item + 1);
  Place& place = places[item];
  if (place.Node < 0) {
    // Late items fill the last node in turn. Every eighth one gets slot 0 and opens a new node.
    place = {static_cast<int>(nodes.size()) - 1, lateItems++ % BoxNode::Width};
    if (place.Slot == 0) {
      place.Node = static_cast<int>(nodes.size());
      tops.push_back(static_cast<std::uint32_t>(nodes.size()));
      nodes.emplace_back();
      parents.emplace_back();
    }
  }
  ++moves;
  nodes[place.Node].Set(place.Slot, box, static_cast<std::uint32_t>(item) | BoxNode::LeafBit);
  for (int node = place.Node; parents[node].Node >= 0; node = parents[node].Node) {
    Place above = parents[node];
    AxisBox around = nodes[node].Union();
    // If the parent already holds this box, nothing above it can change either.
    if (nodes[above.Node].Box(above.Slot) == around) break;
    nodes[above.Node].Set(above.Slot, around, static_cast<std::uint32_t>(node));
  }
}

void BoxTree::Remove(int item) {
  Place& place = places[item];
  // The boxes above keep their size, which is still valid but may be larger than needed.
  if (place.Node >= 0) nodes[place.Node].Set(place.Slot, {}, BoxNode::NoChild);
  place = {};
}

void BoxTree::Tidy() {
  constexpr int fewLate = 4 * BoxNode::Width;
  constexpr int movesPerItem = 16;  // after so many moves, a rebuild costs little in comparison
  if (lateItems > fewLate || moves > movesPerItem * static_cast<int>(places.size()) + 1000) Rebuild();
}

void BoxTree::Rebuild() {
  std::vector<BoxItem> items;
  for (int item = 0; item < static_cast<int>(places.size()); ++item) {
    Place place = places[item];
    if (place.Node >= 0) items.emplace_back(nodes[place.Node].Box(place.Slot), item);
  }
  // The old boxes must be collected before this line, since `places` still refers to the old
  // nodes.
  nodes = BuildBoxTree(items, 1, [](std::span<BoxItem> one) { return static_cast<std::uint32_t>(one[0].Id); });
  parents.assign(nodes.size(), {});
  for (int node = 0; node < static_cast<int>(nodes.size()); ++node) {
    for (int slot = 0; slot < BoxNode::Width; ++slot) {
      std::uint32_t child = nodes[node].Child[slot];
      if (child == BoxNode::NoChild) continue;
      bool isItem = child & BoxNode::LeafBit;
      (isItem ? places : parents)[child & ~BoxNode::LeafBit] = {node, slot};
    }
  }
  tops.clear();
  if (!nodes.empty()) tops.push_back(0);
  lateItems = moves = 0;
}

}  // namespace platform
