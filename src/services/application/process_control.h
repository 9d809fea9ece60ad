#pragma once

#include <filesystem>

#include "framework/framework.h"

namespace game {

struct FileMissingError : IoError {
  using IoError::IoError;
};

/// Starts, ends and waits for processes.
struct ProcessControl {
  using Path = std::filesystem::path;

  static constexpr bool CanForceExit = true;
  [[noreturn]] static void ForceExit();  // immediately, without calling destructors
  static int CurrentProcessId();
  static bool WaitForExit(int processId, int timeoutMs);  // false on timeout

  /// Starts a program without a shell, so arguments need no quotes. The program keeps running when this process ends.
  /// Returns its process id.
  static int StartProcess(const Path& executable, const std::vector<std::string>& arguments);

  /// Returns true if a program that this process started has ended with an error.
  static bool HasFailed(int processId);

  static bool IsWindows();
  static std::string ExecutableFileName();  // of this game
  static constexpr std::string_view WindowsSuffix = ".exe";
  static constexpr std::string_view MacFolder = "Contents/MacOS/";

  static void SleepFor(int milliseconds);
  static inline std::function<void(int milliseconds)> Sleep = SleepFor;  // tests replace this function to avoid waiting
};

}  // namespace game
