/*
 * Works out where the weapon's gauge stands from the time since its countdown began.
 */
#include "battle/hud/panel_state.h"

namespace game {

REGISTER(VehicleIconsComponent);
REGISTER(GaugeCountdownComponent);

// With level 2, a duration of 4 and 1 second passed, 3 seconds remain and the result is 3 - 0.75 =
// 2.25. A duration of 0 counts as finished and avoids the division.
float GaugeCountdownComponent::GaugeValue() const {
  float remaining = std::max(Duration - (GameTime::Now() - Start), 0.0f);
  return Level + 1 - (Duration > 0 ? remaining / Duration : 0);
}

}  // namespace game
