#pragma once

#include "framework/node.h"

namespace game {

/// Returns the latest node except `leaving`, or null.
template <class N>
N* LatestOf(const NodeList<N>& nodes, const Node* leaving = nullptr) {
  N* latest = nullptr;
  for (N& node : nodes) {
    if (!leaving || node.Entity != leaving->Entity) latest = &node;
  }
  return latest;
}

}  // namespace game
