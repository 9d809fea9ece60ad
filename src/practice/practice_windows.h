#pragma once

#include <deque>

#include "practice/practice_desk.h"

namespace game {

/// Opens windows that the player did not ask for. At most one of them opens when the player closes the result of a
/// battle. None opens after a new level, because the rewards of the level have a window of their own.
class PracticeWindows : public PracticeDesk {
 public:
  explicit PracticeWindows(PracticePlayer& player);
  static PracticeWindows& Of(const PracticePlayer& player) { return player.Desk<PracticeWindows>(); }

  void ShareAccount() override { waiting.clear(); }
  /// Calls `open` when the window may open. That can be several battles later, and never if the player signs out:
  /// `open` must only show what has already happened.
  void Await(std::function<void()> open) { waiting.push_back(std::move(open)); }

 private:
  void OpenNext();

  std::deque<std::function<void()>> waiting;
};

}  // namespace game
