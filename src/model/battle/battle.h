#pragma once

#include "framework/component.h"
#include "net/protocol/shared_marker.h"

namespace game {

/// The battle that the player is in. The server shares it first and takes it away last.
struct BattleComponent : PlainComponent, SharedMarker {};

struct GravityComponent : PlainComponent, SharedMarker {
  float Magnitude = 9.81f;  // m/s² downward
  FIELDS(PlainComponent, Magnitude)
};

}  // namespace game
