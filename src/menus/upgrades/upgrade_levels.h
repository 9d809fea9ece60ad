#pragma once

#include "framework/framework.h"

namespace game {

struct UpgradeLevels {
  /// The highest level of an item. The start-up sets it from the configuration: read it at each use.
  static inline PerRun<std::int32_t> Max = 10;
};

}  // namespace game
