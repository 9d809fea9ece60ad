#pragma once

#include "platform/physics/box_node.h"

namespace platform {

/// A tree of boxes whose items can be added, moved and removed. An item is any small number.
class BoxTree {
 public:
  void Put(int item, const AxisBox& box);  // adds or moves an item
  void Remove(int item);
  void Tidy();  // rebuilds the tree if many items were added or moved

  template <class Visit>
  void VisitRay(const RaySlabs& ray, const float& limit, const Visit& visit) const {
    for (std::uint32_t top : tops) WalkRay(nodes, top, ray, limit, visit);
  }
  template <class Visit>
  void VisitBox(const AxisBox& box, const Visit& visit) const {
    for (std::uint32_t top : tops) WalkBox(nodes, top, box, visit);
  }

 private:
  struct Place {
    int Node = -1, Slot = 0;  // -1 if there is no node
  };
  void Rebuild();

  std::vector<BoxNode> nodes;
  std::vector<Place> parents;       // where each node is in its parent; unset for top nodes
  std::vector<std::uint32_t> tops;  // the root of the tree, then nodes for items that were added after it was built
  std::vector<Place> places;        // where each item is
  int lateItems = 0, moves = 0;     // since the tree was built
};

}  // namespace platform
