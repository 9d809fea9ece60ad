/*
 * Tests for elements through std::size, so built-in arrays work too.
 */
#pragma once

#include "framework/framework.h"

namespace game {

struct ArrayExt {
  static bool IsNotEmpty(const auto& array) { return std::size(array) > 0; }
};

}  // namespace game
