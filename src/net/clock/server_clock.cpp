/*
 * Keeps the offset that turns local time into the server's time: server ms = local ms + offset.
 * `Start` must come first; after it, `SetOffset` jumps to a new value, while `Correct` approaches
 * one gradually. No timer drives this: `Update` works out the current offset when `OffsetMs` or
 * `Correct` needs it.
 */
#include "net/clock/server_clock.h"

#include "framework/needs/log.h"
#include "services/loop/game_time.h"

namespace game {
namespace {

ILog& Logger() { return Log::LoggerOf<ServerClock>(); }

}  // namespace

std::int64_t ServerClock::Difference(std::int64_t a, std::int64_t b) {
  std::int64_t difference;
  // The builtin stores the wrapped result even on overflow, where a plain signed subtraction would
  // be undefined.
  __builtin_sub_overflow(a, b, &difference);
  return difference;
}

void ServerClock::Start(std::int64_t serverTimeMs) {
  const float now = clock->RealtimeSinceStartup();
  started = true;
  correcting = false;
  // Server time 100000 ms at local time 5 s gives the offset 95000. `currentOffsetMs` follows at
  // the next `Update`.
  targetOffsetMs = Difference(serverTimeMs, TruncToInt64(now * 1000));
  Logger().Info(
      FormatText("The server's time is {0} ms at local time {1} s: offset {2} ms", serverTimeMs, now, targetOffsetMs));
}

void ServerClock::RequireStart() const {
  if (!started) throw InvalidOperationError("the server's time is not known yet");
}

std::int64_t ServerClock::OffsetMs() {
  RequireStart();
  Update();
  return currentOffsetMs;
}

void ServerClock::SetOffset(std::int64_t value) {
  RequireStart();
  Logger().Info(FormatText("The offset of the server's time is set to {0} ms", value));
  correcting = false;
  targetOffsetMs = value;
}

void ServerClock::Update() {
  if (correcting) {
    const float elapsed = clock->RealtimeSinceStartup() - correctionStart;
    // A correction from 1000 to 1500 lasts 0.5 / 0.1 = 5 s. After 2 s, `done` is 200 and the
    // offset is 1500 - (500 - 200) = 1200.
    const float duration = static_cast<float>(std::abs(correctionDeltaMs)) / 1000 / SlewRate;
    if (elapsed < duration) {
      const std::int64_t done = TruncToInt64(elapsed / duration * static_cast<float>(correctionDeltaMs));
      currentOffsetMs = Difference(targetOffsetMs, correctionDeltaMs - done);
      return;
    }
    Logger().Info(FormatText("The offset of the server's time has reached {0} ms", targetOffsetMs));
    correcting = false;
  }
  currentOffsetMs = targetOffsetMs;
}

void ServerClock::Correct(std::int64_t target) {
  // A correction may still be running, so the new one has to start from the offset reached by now.
  Update();
  const std::int64_t delta = Difference(target, currentOffsetMs);
  correctionDeltaMs = std::clamp(delta, -MaxCorrectionMs, MaxCorrectionMs);
  if (correctionDeltaMs != delta)
    Logger().Error(FormatText("The server's time differs by {0} ms, which is too much for one correction", delta));
  targetOffsetMs = Difference(currentOffsetMs, -correctionDeltaMs);
  Logger().Info(FormatText("Correcting the server's time by {0} ms; earlier correction still running: {1}",
                           correctionDeltaMs, correcting));
  // If an earlier correction is still marked as running, its delta is now 0, so the next `Update`
  // ends it at once.
  if (correctionDeltaMs == 0) return;
  correcting = true;
  correctionStart = clock->RealtimeSinceStartup();
}

}  // namespace game
