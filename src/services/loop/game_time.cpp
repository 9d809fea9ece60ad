/*
 * Forwards clock readings and settings to platform::Time and implements the arithmetic of
 * GameTime. The time source converts only the capture rate, which the platform stores as a step in
 * seconds. GameTime reads the clock through the injected ClockSource, and its conversions to and
 * from server milliseconds wrap on overflow.
 */
#include "services/loop/game_time.h"

namespace game {

float EngineTimeSource::Time() const { return platform::Time::Now(); }
float EngineTimeSource::TimeSinceLevelLoad() const { return platform::Time::TimeSinceLevelLoad(); }
float EngineTimeSource::DeltaTime() const { return platform::Time::DeltaTime(); }
float EngineTimeSource::FixedTime() const { return platform::Time::FixedTime(); }
float EngineTimeSource::UnscaledTime() const { return platform::Time::UnscaledTime(); }
float EngineTimeSource::UnscaledDeltaTime() const { return platform::Time::UnscaledDeltaTime(); }
float EngineTimeSource::FixedDeltaTime() const { return platform::Time::FixedDeltaTime(); }
void EngineTimeSource::SetFixedDeltaTime(float seconds) { platform::Time::SetFixedDeltaTime(seconds); }
float EngineTimeSource::MaximumDeltaTime() const { return platform::Time::MaximumDeltaTime(); }
void EngineTimeSource::SetMaximumDeltaTime(float seconds) { platform::Time::SetMaximumDeltaTime(seconds); }
float EngineTimeSource::SmoothDeltaTime() const { return platform::Time::SmoothDeltaTime(); }
float EngineTimeSource::TimeScale() const { return platform::Time::TimeScale(); }
void EngineTimeSource::SetTimeScale(float value) { platform::Time::SetTimeScale(value); }
int EngineTimeSource::FrameCount() const { return platform::Time::FrameCount(); }
int EngineTimeSource::RenderedFrameCount() const { return platform::Time::RenderedFrameCount(); }
float EngineTimeSource::RealtimeSinceStartup() const { return platform::Time::RealtimeSinceStartup(); }

int EngineTimeSource::CaptureFramerate() const {
  float step = platform::Time::CaptureDeltaTime();
  // Zero means no fixed step and must not be divided by. Rounding removes the float error of the
  // reciprocal: 0.04 s gives 25 frames per second.
  return step == 0 ? 0 : Mathf::RoundToInt(1 / step);
}
void EngineTimeSource::SetCaptureFramerate(int value) {
  platform::Time::SetCaptureDeltaTime(value == 0 ? 0 : 1 / static_cast<float>(value));
}

GameTime GameTime::Now() { return {ClockSource->RealtimeSinceStartup()}; }

// The clamp holds the result at the ends: from 10 to 14, time 11 gives 0.25 and time 20 gives 1.
float GameTime::Progress(GameTime from, GameTime to) const {
  return Mathf::Clamp01((Seconds - from.Seconds) / (to.Seconds - from.Seconds));
}
float GameTime::ProgressOver(GameTime start, float duration) const {
  return Mathf::Clamp01((Seconds - start.Seconds) / duration);
}

std::int64_t GameTime::ToMilliseconds(std::int64_t baseMs) const {
  std::int64_t sum;  // may overflow, because `baseMs` comes from the server
  // The builtin stores the wrapped sum, whereas overflow with a plain signed + would be undefined
  // behaviour. Fractions of a millisecond are cut off: base 1000 and 1.5 s give 2500.
  __builtin_add_overflow(baseMs, TruncToInt64(Seconds * 1000), &sum);
  return sum;
}
// Positive when `b` is the later reading: 1000 and 2500 give 1.5. Beyond 2^24 ms, about 4.7 hours,
// the conversion to float can round the difference.
float GameTime::SecondsBetween(std::int64_t a, std::int64_t b) {
  std::int64_t difference;  // may overflow, because the server sends the readings
  __builtin_sub_overflow(b, a, &difference);
  return static_cast<float>(difference) / 1000;
}

int GameTime::CompareTo(GameTime other) const {
  if (Seconds < other.Seconds) return -1;
  if (Seconds > other.Seconds) return 1;
  // Reached when the times are equal or NaN is involved, since both comparisons above are then
  // false. NaN against 5 gives 0 - 1 = -1, 5 against NaN gives 1, and two NaNs give 0, so sorting
  // gets a consistent order.
  return static_cast<int>(std::isnan(other.Seconds)) - static_cast<int>(std::isnan(Seconds));
}

std::string GameTime::ToText() const { return FormatNumber(Seconds, {}, Culture::Current()); }

}  // namespace game
