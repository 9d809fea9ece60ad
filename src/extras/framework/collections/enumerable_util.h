#pragma once

#include "framework/framework.h"

namespace game {

/// Small operations on anything that a range-for loop can visit.
struct EnumerableUtil {
  template <class List, class Action>
  static void ForEach(List&& list, Action&& action) {
    for (auto&& element : list) action(element);
  }
  template <class List>
  static decltype(auto) Single(List&& list) {  // throws InvalidOperationError unless there is exactly one
    if (std::size(list) != 1)
      throw InvalidOperationError("expected one element, found " + std::to_string(std::size(list)));
    return *std::begin(list);
  }
};

}  // namespace game
