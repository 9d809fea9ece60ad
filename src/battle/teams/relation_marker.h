#pragma once

#include "framework/component.h"

namespace game {

/// On every visible vehicle: whether it is a friend or an enemy of the player.
struct RelationMarkerComponent : PlainComponent {
  std::uint8_t Kind = 0;  // 1 enemy, 2 friend; for a spectator: the vehicle's side, or 0 without sides
  FIELDS(PlainComponent, Kind)
};

}  // namespace game
