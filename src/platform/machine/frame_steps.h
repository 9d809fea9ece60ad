#pragma once

#include <filesystem>
#include <string>
#include <vector>

namespace platform {

/// Steps of this folder that `Runtime` calls in each run and in each frame.
struct MachineSteps {
  static void BeginRun(std::vector<std::string> arguments, const std::filesystem::path& dataFolder,
                       const std::filesystem::path& preferencesFile);
  static void EndRun();

  static void TakeInput();         // makes the queued input the input of this frame
  static void PublishTransfers();  // state and data of web requests only change here
  static void SavePreferences();   // only writes changed preferences
};

/// Parts of the steps above. Each part is defined in the file of its topic.
struct MachineParts {
  static void LoadPreferences(const std::filesystem::path& file);
  static void MoveWindow();       // completes moves to another display
  static void DescribeMachine();  // fills SystemInfo with the data of this machine
};

/// Whether this is a test. Then each run has its own folders, and calls to the machine are recorded.
bool IsScratchRun();

}  // namespace platform
