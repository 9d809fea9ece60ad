#pragma once

#include "framework/component.h"

namespace game {

struct RelationMarkerComponent : PlainComponent {
  std::uint8_t Kind = 0;  // 1 other side, 2 own side
  FIELDS(PlainComponent, Kind)
};

}  // namespace game
