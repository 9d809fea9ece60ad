#pragma once

#include <cstdint>

namespace platform {

/// Clocks are constant within a frame, and within each fixed step, except `RealtimeSinceStartup`.
struct Time {
  static float Now();
  static float DeltaTime();
  static float FixedTime();
  static float FixedDeltaTime();
  static void SetFixedDeltaTime(float seconds);
  static float MaximumDeltaTime();
  static void SetMaximumDeltaTime(float seconds);
  static float TimeScale();
  static void SetTimeScale(float value);
  static float TimeSinceLevelLoad();
  static float UnscaledTime();
  static float UnscaledDeltaTime();
  static float SmoothDeltaTime();
  static int FrameCount();
  static int RenderedFrameCount();
  static float RealtimeSinceStartup();
  static float CaptureDeltaTime();
  static void SetCaptureDeltaTime(float seconds);
};

/// The calendar, in ticks of 100 ns since the year 1.
struct WallClock {
  static std::int64_t Now();  // UTC
  static std::int64_t Local();
  static std::int64_t UnixMilliseconds();
};

/// The numbers behind `Time`: written by the frame, and by tests that set one clock alone.
struct ClockTable {
  double Now = 0, Unscaled = 0, Fixed = 0, Level = 0, Real = 0, Audio = 0;
  std::int64_t Wall = 0;  // 0 means the time of the machine
  double Delta = 0, UnscaledDelta = 0, SmoothDelta = 0, FixedDelta = 0.02, MaximumDelta = 0.3333, CaptureDelta = 0;
  double TimeScale = 1;
  double Behind = 0;  // game time that no fixed step has covered yet
  int FrameCount = 0;
  bool IsInFixedStep = false;
  bool RunsByItself = false;  // Real follows the machine's clock
};
ClockTable& Clocks();

}  // namespace platform
