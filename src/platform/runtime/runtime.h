#pragma once

#include <cstdint>
#include <filesystem>
#include <memory>
#include <string>
#include <vector>

namespace platform {

struct RuntimeOptions {
  std::vector<std::string> Arguments;
  std::string FirstScene;  // empty: starts with an empty scene
  std::filesystem::path DataFolder;
  std::filesystem::path PreferencesFile;
  std::uint32_t Seed = 1;
  bool OpensWindow = false;  // where there is a desktop
};

class SpeakerView;
class WindowView;

/// The engine, one at a time: the order of the frame, start and quit. It holds no state of the folders: it starts them
/// all fresh and calls their steps.
class Runtime {
 public:
  explicit Runtime(RuntimeOptions options = {});
  ~Runtime();  // tears everything down, without OnApplicationQuit
  Runtime(const Runtime&) = delete;
  Runtime& operator=(const Runtime&) = delete;

  int Run();  // real clocks, until somebody quits; the exit code
  bool HasWindow() const { return view != nullptr; }

  // A test moves the clocks itself.
  bool Frame(float seconds);                // false once the game has quit
  bool Advance(float seconds, float step);  // as many frames as needed
  void FixedStep();                         // one, with physics and contacts, outside of a frame

 private:
  void AdvanceClocks(double seconds);
  void RunFixedSteps();
  void Quit();

  std::unique_ptr<WindowView> view;
  std::unique_ptr<SpeakerView> speaker;  // ends before the window, which ends what both stand on
  bool hasQuit = false;
};

}  // namespace platform
