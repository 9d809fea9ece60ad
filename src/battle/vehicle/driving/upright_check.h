#pragma once

#include "framework/component.h"
#include "services/loop/game_time.h"

namespace game {

/// On the player's own vehicle: whether it stands on its tracks.
struct UprightState : PlainComponent {
  bool Upright = true;
  FIELDS(PlainComponent, Upright)
};
/// On the player's own vehicle while it does not stand on its tracks.
struct TiltedSince : PlainComponent {
  GameTime Time;
  FIELDS(PlainComponent, Time)
};

}  // namespace game
