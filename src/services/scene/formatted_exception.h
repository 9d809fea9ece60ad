#pragma once

#include "framework/framework.h"

namespace game {

/// Thrown if an object needs a parent but has none.
struct FormattedException : Error {
  template <class T>
  explicit FormattedException(const T& object) : Error(FormatText("{0} has no parent", object)) {}
};

}  // namespace game
