#pragma once

#include <span>

#include "menus/results/result_tables.h"
#include "practice/practice_items.h"
#include "practice/practice_stock.h"

namespace game {

/// The player's season: a league that depends on the points, and prizes that wait until the player takes them.
class PracticeSeason : public PracticeDesk {
 public:
  struct Prize {
    EntityId Item;  // a module stands for points towards its next level
    int Count;
  };
  /// The prizes of the leagues, then those of the milestones. Other code refers to a prize by its number.
  static constexpr Prize Prizes[] = {{PracticeStock::Crate, 1},        {PracticeStock::Forest, 1},
                                     {PracticeStock::DoublePoints, 3}, {PracticeStock::Crate, 2},
                                     {PracticeItem::Plate, 100},       {PracticeStock::Crate, 10}};
  static constexpr int FirstMilestone = 3;
  static constexpr const char* Leagues[] = {"Bronze", "Silver", "Gold"};

  static PracticeSeason& Of(const PracticePlayer& player) { return player.Desk<PracticeSeason>(); }

  /// Returns the league after the last battle. Empty after the battle with which the player's first season began.
  virtual LeagueResult Standing() const = 0;
  virtual bool HasBegun() const = 0;
  virtual int Number() const = 0;                     // of the current season; the first is 1
  virtual std::span<const int> Finished() const = 0;  // leagues at the ends of the last seasons
  virtual void Offer(int prize) = 0;
  virtual void OnCratesOpened(int count) = 0;

 protected:
  using PracticeDesk::PracticeDesk;
};

}  // namespace game
