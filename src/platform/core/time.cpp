/*
 * Reads and writes the table behind Clocks(), which keeps the game clocks as doubles that are
 * handed out as floats. Within a fixed step, Now and DeltaTime switch to the fixed clock. Calendar
 * time comes from the system unless the table holds a wall time, and Local and UnixMilliseconds
 * are both derived from it.
 */
#include "platform/core/time.h"

#include <chrono>
#include <ctime>

#include "platform/core/machine_clock.h"
#include "platform/core/per_run.h"

namespace platform {
namespace {

constexpr std::int64_t TicksPerSecond = 10'000'000;
constexpr std::int64_t UnixEpoch = 621'355'968'000'000'000;  // 1970 in ticks since the year 1

}  // namespace

double MachineClock::Seconds() {
  // CLOCK_BOOTTIME goes on while the machine sleeps and does not jump when the calendar is set.
  timespec time{};
  clock_gettime(CLOCK_BOOTTIME, &time);
  return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) * 1e-9;
}

ClockTable& Clocks() {
  static PerRunState<ClockTable> clocks;
  return *clocks;
}

float Time::Now() { return static_cast<float>(Clocks().IsInFixedStep ? Clocks().Fixed : Clocks().Now); }
float Time::DeltaTime() { return static_cast<float>(Clocks().IsInFixedStep ? Clocks().FixedDelta : Clocks().Delta); }
float Time::FixedTime() { return static_cast<float>(Clocks().Fixed); }
float Time::FixedDeltaTime() { return static_cast<float>(Clocks().FixedDelta); }
void Time::SetFixedDeltaTime(float seconds) {
  // A step of zero or less, or NaN, is dropped and the old one stays.
  if (seconds > 0) Clocks().FixedDelta = seconds;
}
float Time::MaximumDeltaTime() { return static_cast<float>(Clocks().MaximumDelta); }
void Time::SetMaximumDeltaTime(float seconds) { Clocks().MaximumDelta = seconds; }
float Time::TimeScale() { return static_cast<float>(Clocks().TimeScale); }
void Time::SetTimeScale(float value) { Clocks().TimeScale = value; }
float Time::TimeSinceLevelLoad() {
  const ClockTable& clocks = Clocks();
  // Level belongs to the frame, so the lead of Now over Fixed is taken off: Level 5, Now 10 and
  // Fixed 9.5 give 4.5.
  return static_cast<float>(clocks.IsInFixedStep ? clocks.Level - (clocks.Now - clocks.Fixed) : clocks.Level);
}
float Time::UnscaledTime() { return static_cast<float>(Clocks().Unscaled); }
float Time::UnscaledDeltaTime() { return static_cast<float>(Clocks().UnscaledDelta); }
float Time::SmoothDeltaTime() { return static_cast<float>(Clocks().SmoothDelta); }
int Time::FrameCount() { return Clocks().FrameCount; }
int Time::RenderedFrameCount() { return Clocks().FrameCount; }
float Time::RealtimeSinceStartup() {
  static const double start = MachineClock::Seconds();
  return static_cast<float>(Clocks().RunsByItself ? MachineClock::Seconds() - start : Clocks().Real);
}
float Time::CaptureDeltaTime() { return static_cast<float>(Clocks().CaptureDelta); }
void Time::SetCaptureDeltaTime(float seconds) { Clocks().CaptureDelta = seconds; }

std::int64_t WallClock::Now() {
  if (Clocks().Wall != 0) return Clocks().Wall;
  auto now = std::chrono::system_clock::now().time_since_epoch();
  return UnixEpoch +
         std::chrono::duration_cast<std::chrono::duration<std::int64_t, std::ratio<1, TicksPerSecond>>>(now).count();
}

std::int64_t WallClock::Local() {
  std::int64_t utc = Now();
  std::time_t seconds = (utc - UnixEpoch) / TicksPerSecond;
  std::tm local{};
  tzset();  // the time zone can change during a run
  localtime_r(&seconds, &local);
  // tm_gmtoff is in seconds east of UTC with summer time included, so one hour adds 36,000,000,000
  // ticks. The fraction dropped from `seconds` is still in `utc`.
  return utc + local.tm_gmtoff * TicksPerSecond;
}

std::int64_t WallClock::UnixMilliseconds() { return (Now() - UnixEpoch) / (TicksPerSecond / 1000); }

}  // namespace platform
