#pragma once

namespace game {

/// Leaves a crash report when the process dies of a signal or of an error that nobody caught.
struct CrashWriter {
  static void Install();  // once the folders of the application are known
};

}  // namespace game
