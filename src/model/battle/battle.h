#pragma once

#include "framework/component.h"
#include "net/protocol/shared_marker.h"

namespace game {

/// On the player's current battle. The server shares it first and removes it last.
struct BattleComponent : PlainComponent, SharedMarker {};

struct GravityComponent : PlainComponent, SharedMarker {
  float Magnitude = 9.81f;  // m/s² downward
  FIELDS(PlainComponent, Magnitude)
};

}  // namespace game
