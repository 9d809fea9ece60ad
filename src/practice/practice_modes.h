#pragma once

#include "practice/practice_desk.h"

namespace game {

/// Searches for a battle.
class PracticeSearch : public PracticeDesk {
 public:
  static PracticeSearch& Of(const PracticePlayer& player) { return player.Desk<PracticeSearch>(); }

  virtual void End() = 0;  // does nothing without a search

 protected:
  using PracticeDesk::PracticeDesk;
};

}  // namespace game
