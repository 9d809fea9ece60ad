#pragma once

#include <chrono>

#include "framework/framework.h"

namespace game {

struct ILoadStep;

/// Tells a person at a terminal how the game starts and runs: steps with their times, errors, and a last line that
/// always shows the present. Make it after the Runtime.
class TerminalView {
 public:
  TerminalView();
  ~TerminalView();
  TerminalView(const TerminalView&) = delete;

  bool IsGameReached() const { return isReached; }  // its scene runs, and the server has let it in
  int ErrorCount() const { return errors; }
  void Print(const std::string& line);  // above the last line

  /// Replaces control characters: a server's text must not move the cursor or give the terminal orders.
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
