#pragma once

#include "services/loop/game_time.h"

namespace game {

/// When a timer stopped, and how long it had been paused before.
struct TimerRecord {
  std::optional<GameTime> StoppedAt;  // empty while the timer runs
  std::int64_t PausedMs = 0;
  RECORD(StoppedAt, PausedMs)
};
struct TimerStartRecord {
  std::optional<GameTime> StartedAt;
  RECORD(StartedAt)
};
struct TimerLimitRecord {
  int LimitSeconds = 0;
  RECORD(LimitSeconds)
};

/// Calculates the seconds on the clock of a battle.
struct RemainingTime {
  static float Elapsed(const TimerRecord& timer, const std::optional<GameTime>& start);
  static float Compute(const TimerRecord& timer, const TimerStartRecord& start, const TimerLimitRecord& limit);
};

}  // namespace game
