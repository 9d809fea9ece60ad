#pragma once

#include "framework/framework.h"

namespace game {

/// The element with the least distance, the first of equals. InvalidOperationError when there is none.
template <class List, class Distance>
auto& Nearest(const List& list, Distance distance) {
  auto nearest = list.begin();
  if (nearest == list.end()) throw InvalidOperationError("there is nothing to choose from");
  for (auto element = nearest; ++element != list.end();) {
    if (distance(*element) < distance(*nearest)) nearest = element;
  }
  return *nearest;
}

}  // namespace game
