#pragma once

#include "platform/core/engine_event.h"

namespace platform {

/// The steps of the frame that this folder implements. `Runtime` calls them in order.
struct Frame {
  // Sent at the very end, after destruction: objects that died in the frame can be freed.
  static EngineEvent<>& Ended();

  static void CallFocus(bool hasFocus);
  static void FinishLoads();  // completes loading of assets and bundles
  static void CallStarts();
  static void CallFixedUpdates();
  static void CallUpdates();
  static void CallLateUpdates();
  static void RunDelayedCalls();
  static void RunRoutines();
  static void RunEndOfFrameRoutines();
  static void DestroyDoomed();
  static void ChangeScenes();
  static void CleanUp();  // destroys what a new scene has doomed, sends `Ended`, and frees dead objects
  static void FreeDead();

  static bool IsRunActive();  // false in static initialisers and between two runs

  static void RequestQuit(int exitCode);  // after the current frame
  static bool IsQuitRequested();
  static int ExitCode();
};

}  // namespace platform
