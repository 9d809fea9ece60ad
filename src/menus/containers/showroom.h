#pragma once

#include "platform/core/per_run.h"

namespace game {

/// The room behind the menu, with the player's vehicle.
struct Showroom {
  static inline platform::PerRun<bool> IsBesideContents;  // true while the store lists the contents of a container
};

}  // namespace game
