#pragma once

#include "framework/component.h"

namespace game {

/// On every visible vehicle: whether it is a friend or an enemy of the player.
struct RelationMarkerComponent : PlainComponent {
  std::uint8_t Kind = 0;  // 1 enemy, 2 friend; 0 if neither the player nor the vehicle has a side
  FIELDS(PlainComponent, Kind)
};

}  // namespace game
