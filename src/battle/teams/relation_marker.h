#pragma once

#include "framework/component.h"

namespace game {

/// On every vehicle that is there: friend or foe, as the person at this machine sees it.
struct RelationMarkerComponent : PlainComponent {
  std::uint8_t Kind = 0;  // 1 other side, 2 own side; for spectators the side's number, 0 without sides
  FIELDS(PlainComponent, Kind)
};

}  // namespace game
