#pragma once

#include "platform/physics/box_node.h"

namespace platform {

/// A tree of boxes whose items come, move and go. An item is any small number.
class BoxTree {
 public:
  void Put(int item, const AxisBox& box);  // a new one, or one that moved
  void Remove(int item);
  void Tidy();  // builds the tree anew when many items came or moved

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
    int Node = -1, Slot = 0;  // −1: none
  };
  void Rebuild();

  std::vector<BoxNode> nodes;
  std::vector<Place> parents;       // of each node; none for those on top
  std::vector<std::uint32_t> tops;  // the tree, then nodes for items that came after it was built
  std::vector<Place> places;        // of each item
  int lateItems = 0, moves = 0;     // since the tree was built
};

}  // namespace platform
