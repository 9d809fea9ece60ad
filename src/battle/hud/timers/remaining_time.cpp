/*
 * Derives a battle clock's time left from time stamps; before the start, that is the whole limit.
 */
#include "battle/hud/timers/remaining_time.h"

namespace game {

float RemainingTime::Elapsed(const TimerRecord& timer, const std::optional<GameTime>& start) {
  if (!start) return 0;
  const GameTime end = timer.StoppedAt ? *timer.StoppedAt : GameTime::Now();
  // A start 100 seconds ago with 20000 ms of pauses gives 80.
  return GameTime::Difference(end, *start) - static_cast<float>(timer.PausedMs) / 1000;
}

float RemainingTime::Compute(const TimerRecord& timer, const TimerStartRecord& start, const TimerLimitRecord& limit) {
  const float left = static_cast<float>(limit.LimitSeconds) - Elapsed(timer, start.StartedAt);
  return left < 0 ? 0 : left;
}

}  // namespace game
