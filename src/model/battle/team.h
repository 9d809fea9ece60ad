#pragma once

#include "framework/component.h"
#include "net/protocol/shared_marker.h"

namespace game {

struct TeamComponent : PlainComponent, SharedMarker {
  std::uint8_t Team = 0;  // 1 and 2 are the sides, other values are neutral
  FIELDS(PlainComponent, Team)
};

}  // namespace game
