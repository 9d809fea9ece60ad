/*
 * Keeps the user's run of wins in a saved component, which is added when the account is shared and
 * updated after each battle.
 */
#include "menus/results/result_tables.h"
#include "menus/rewards/progress_badge.h"
#include "platform/ui/text.h"
#include "practice/practice_desk.h"

namespace game {
namespace {

/// Counts the battles that the player has won in a row.
class SeriesDesk : public PracticeDesk {
 public:
  using PracticeDesk::PracticeDesk;

  void ShareAccount() override {
    Client.Add(Player.User(), Player.Kept<SeriesComponent>([](auto& series) { series.Needed = 5; }));
  }
  void OnBattleFought(const IdLookupTables& fought) override {
    const bool hasWon = fought.Personal.Outcome == 0;
    Client.Change<SeriesComponent>(Player.User(), [=](auto& series) {
      // A sixth win leaves the count at 5, and an outcome other than 0 sets it back to 0.
      series.Reached = hasWon ? std::min(series.Reached + 1, series.Needed) : 0;
    });
  }
};
PRACTICE_DESK(13, SeriesDesk);

}  // namespace
}  // namespace game
