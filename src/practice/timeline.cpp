#include "practice/timeline.h"

#include "net/clock/server_clock.h"

namespace game {

GameTime Timeline::In(double seconds) const {
  const auto moment = static_cast<std::int64_t>((Now + seconds) * 1000);
  return {GameTime::SecondsBetween(Injected<IServerClock>()->OffsetMs(), moment)};
}

}  // namespace game
