#pragma once

#include "framework/framework.h"

namespace game {

struct UpgradeLevels {
  /// The highest level of an item. Read it at each use, because it can change when the configuration is loaded.
  static inline PerRun<std::int32_t> Max = 10;
};

}  // namespace game
