#pragma once

#include <cstdint>
#include <filesystem>
#include <memory>
#include <string>
#include <vector>

namespace platform {

struct RuntimeOptions {
  std::vector<std::string> Arguments;
  std::string FirstScene;  // if empty, starts with an empty scene
  std::filesystem::path DataFolder;
  std::filesystem::path PreferencesFile;
  std::uint32_t Seed = 1;
  bool OpensWindow = false;  // only if there is a desktop
};

class RunState;
class SpeakerView;
class WindowView;

/// The engine: the order of the frame, start and quit. It resets the state of all platform folders and calls their
/// steps. A test can create several, one for each game. Static functions mean the game whose frame has run last, or
/// which the test has entered.
class Runtime {
 public:
  explicit Runtime(RuntimeOptions options = {});
  ~Runtime();  // destroys everything without sending OnApplicationQuit
  Runtime(const Runtime&) = delete;
  Runtime& operator=(const Runtime&) = delete;

  int Run();  // runs in real time until the game quits; returns the exit code
  bool HasWindow() const { return view != nullptr; }

  void Enter();  // makes this game the current one

  // For tests, which advance the clocks themselves.
  bool Frame(float seconds);                // false once the game has quit
  bool Advance(float seconds, float step);  // runs as many frames as needed
  void FixedStep();                         // one step with physics and contacts, outside of a frame

 private:
  void AdvanceClocks(double seconds);
  void RunFixedSteps();
  void Quit();

  std::unique_ptr<RunState> ownState;  // null for the first game, which uses the program's state
  RunState& state;
  std::unique_ptr<WindowView> view;
  std::unique_ptr<SpeakerView> speaker;  // destroyed before the window, which ends SDL for both
  bool hasQuit = false;
};

}  // namespace platform
