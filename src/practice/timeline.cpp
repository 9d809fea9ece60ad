/*
 * Turns a delay from `Now` into a GameTime, by way of whole milliseconds and the clock's offset.
 */
#include "practice/timeline.h"

#include <cmath>

#include "net/clock/server_clock.h"

namespace game {

GameTime Timeline::In(double seconds) const {
  return {GameTime::SecondsBetween(Injected<IServerClock>()->OffsetMs(), std::llround((Now + seconds) * 1000))};
}

}  // namespace game
