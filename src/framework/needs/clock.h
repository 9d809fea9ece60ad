#pragma once

#include "framework/framework.h"

namespace game {

/// Tells the current phase of the frame, and the time since the scene was loaded.
class FrameClock {
 public:
  static int Mode();  // 0 in the frame, 1 in a fixed step, 2 in events after a fixed step
  static void SetMode(int mode);
  static float TimeSinceLevelLoad();  // seconds
};

/// Changes the phase of the clock. Only the frame tickers call these functions.
class FramePhase {
 public:
  static void EnterUpdate() { FrameClock::SetMode(0); }
  static void EnterFixedUpdate() { FrameClock::SetMode(1); }
  static void EnterAfterFixedStep() { FrameClock::SetMode(2); }
};

}  // namespace game
