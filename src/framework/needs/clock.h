#pragma once

#include "framework/framework.h"

namespace game {

/// Where in the frame the game is, and the time since the scene was loaded.
class FrameClock {
 public:
  static int Mode();  // 0 frame, 1 fixed step, 2 events after a fixed step
  static void SetMode(int mode);
  static float TimeSinceLevelLoad();  // seconds
};

/// What the frame tickers tell the clock.
class FramePhase {
 public:
  static void EnterUpdate() { FrameClock::SetMode(0); }
  static void EnterFixedUpdate() { FrameClock::SetMode(1); }
  static void EnterAfterFixedStep() { FrameClock::SetMode(2); }
};

}  // namespace game
