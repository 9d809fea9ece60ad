#pragma once

#include <filesystem>

#include "framework/framework.h"

namespace game {

struct FileMissingError : IoError {
  using IoError::IoError;
};

/// This process, and others on this machine.
struct ProcessControl {
  using Path = std::filesystem::path;

  static constexpr bool CanForceExit = true;
  [[noreturn]] static void ForceExit();  // at once: nothing is torn down
  static int CurrentProcessId();
  static bool WaitForExit(int processId, int timeoutMs);  // false when it still runs then

  /// Without a shell: each argument arrives as it is. The program goes on when this one ends.
  static void StartProcess(const Path& executable, const std::vector<std::string>& arguments);

  static bool IsWindows();
  static std::string ExecutableFileName();  // of this game
  static constexpr std::string_view WindowsSuffix = ".exe";
  static constexpr std::string_view MacFolder = "Contents/MacOS/";

  static void SleepFor(int milliseconds);
  static inline std::function<void(int milliseconds)> Sleep = SleepFor;  // a test need not wait
};

}  // namespace game
