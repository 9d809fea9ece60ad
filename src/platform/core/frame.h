#pragma once

#include "platform/core/engine_event.h"

namespace platform {

/// The steps of the frame that this folder owns, called by `Runtime` in their order.
struct Frame {
  static EngineEvent<>& Ended();  // the very end, after destruction: what died in the frame can be freed

  static void CallFocus(bool hasFocus);
  static void FinishLoads();  // of assets and bundles
  static void CallStarts();
  static void CallFixedUpdates();
  static void CallUpdates();
  static void CallLateUpdates();
  static void RunDelayedCalls();
  static void RunRoutines();
  static void RunEndOfFrameRoutines();
  static void DestroyDoomed();
  static void ChangeScenes();
  static void CleanUp();  // destruction again, `Ended`, and the memory of the dead
  static void FreeDead();

  static bool IsRunActive();  // false in static initialisers, and between two runs

  static void RequestQuit(int exitCode);  // the frame is completed first
  static bool IsQuitRequested();
  static int ExitCode();
};

}  // namespace platform
