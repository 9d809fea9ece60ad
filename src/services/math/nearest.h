#pragma once

#include "framework/framework.h"

namespace game {

/// Returns the element with the least distance, or the first of equals. Throws InvalidOperationError for an empty list.
template <class List, class Distance>
auto& Nearest(const List& list, Distance distance) {
  auto nearest = list.begin();
  if (nearest == list.end()) throw InvalidOperationError("an empty list has no nearest element");
  for (auto element = nearest; ++element != list.end();) {
    if (distance(*element) < distance(*nearest)) nearest = element;
  }
  return *nearest;
}

}  // namespace game
