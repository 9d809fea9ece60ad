#pragma once

#include "framework/component.h"
#include "services/loop/game_time.h"

namespace game {

/// On the own vehicle: whether it stands on its tracks.
struct UprightState : PlainComponent {
  bool Upright = true;
  FIELDS(PlainComponent, Upright)
};
/// While it does not.
struct TiltedSince : PlainComponent {
  GameTime Time;
  FIELDS(PlainComponent, Time)
};

}  // namespace game
