#pragma once

#include <chrono>

#include "framework/framework.h"

namespace game {

struct ILoadStep;

/// Prints to the terminal how the game starts and runs: steps with their times, errors, and the current status in the
/// last line. Create it after the Runtime.
class TerminalView {
 public:
  TerminalView();
  ~TerminalView();
  TerminalView(const TerminalView&) = delete;

  bool IsGameReached() const { return isReached; }  // whether the server has opened a session
  int ErrorCount() const { return errors; }
  void Print(const std::string& line);  // above the status line

  /// Replaces control characters, because a server's text must not control the terminal.
  static std::string Harmless(std::string_view text);

 private:
  using Clock = std::chrono::steady_clock;

  void OnStep(ILoadStep* next);
  void OnLog(const std::string& text, LogType type);
  void OnFrame();
  void ShowStatus(const std::string& status);
  void DrawStatus() const;
  std::string Describe();

  const Clock::time_point start = Clock::now();
  const bool isTerminal;
  std::string step, status;
  Clock::time_point stepStart, nextStatus;
  bool isReached = false;
  int errors = 0, frames = 0, framesPerSecond = 0;
  int stepListener, logListener, frameListener;
};

}  // namespace game
