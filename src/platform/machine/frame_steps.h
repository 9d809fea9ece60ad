#pragma once

#include <filesystem>
#include <string>
#include <vector>

namespace platform {

/// What this folder does in a run and in each of its frames, called by `Runtime`.
struct MachineSteps {
  static void BeginRun(std::vector<std::string> arguments, const std::filesystem::path& dataFolder,
                       const std::filesystem::path& preferencesFile);
  static void EndRun();

  static void TakeInput();         // what was queued becomes this frame's snapshot
  static void PublishTransfers();  // state and data of web requests change here only
  static void SavePreferences();   // if they changed
};

/// The parts of these steps, each in the file of its subject.
struct MachineParts {
  static void LoadPreferences(const std::filesystem::path& file);
  static void MoveWindow();       // ends moves to another display
  static void DescribeMachine();  // this one, instead of the default
};

/// True in tests: folders of its own for each run, and a record of what the machine was told.
bool IsScratchRun();

}  // namespace platform
