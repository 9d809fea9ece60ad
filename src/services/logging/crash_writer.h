#pragma once

namespace game {

/// Writes a crash report when a signal or an uncaught exception ends the process.
struct CrashWriter {
  static void Install();  // after the folders of the application are set
};

}  // namespace game
