#pragma once

#include "framework/framework.h"

namespace game {

/// An object has no parent although it needs one.
struct FormattedException : Error {
  template <class T>
  explicit FormattedException(const T& object) : Error(FormatText("{0} has no parent", object)) {}
};

}  // namespace game
