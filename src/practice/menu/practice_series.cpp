#include "menus/results/result_tables.h"
#include "menus/rewards/item_reward_popup.h"
#include "menus/rewards/progress_badge.h"
#include "practice/practice_stock.h"
#include "practice/practice_windows.h"

namespace game {
namespace {

/// Counts the battles that the player has won in a row. A complete series brings a crate.
class SeriesDesk : public PracticeDesk {
 public:
  explicit SeriesDesk(PracticePlayer& player) : PracticeDesk(player) {
    AnswerAbout<RewardRequestEvent>([this](auto&, EntityId reward) {
      if (reward == Reward) Client.Unshare(Reward);
    });
  }

  void ShareAccount() override {
    const auto series = Player.Kept<SeriesComponent>([](auto& series) { series.Needed = 5; });
    if (series->Reached == series->Needed) Complete(*series);  // an older server gave the reward later
    Client.Add(Player.User(), series);
  }
  void OnBattleFought(const IdLookupTables& fought) override {
    const bool hasWon = fought.Personal.Outcome == 0;
    Client.Change<SeriesComponent>(Player.User(),
                                   [=](auto& series) { series.Reached = hasWon ? series.Reached + 1 : 0; });
    auto& series = Player.User().GetComponentOf<SeriesComponent>();
    if (series.Reached != series.Needed) return;
    Complete(series);
    PracticeWindows::Of(Player).Await([this] { ShowReward(); });
  }
  void OnDefeat() override {
    Client.Change<SeriesComponent>(Player.User(), [](auto& series) { series.Reached = 0; });
  }

 private:
  static constexpr EntityId Reward = 947;

  /// Gives the reward, and starts the next series. The game shows the complete series until the next battle.
  void Complete(SeriesComponent& series) {
    PracticeStock::Of(Player).Give(PracticeStock::Crate, 1);
    series.Reached = 0;
  }
  void ShowReward() {
    Player.Share(Reward, "reward for a series",
                 {Make<RewardDataComponent>([](auto& reward) { reward.ItemId = PracticeStock::Crate; }),
                  Make<PendingRewardMarker>()});
  }
};
PRACTICE_DESK(13, SeriesDesk);

}  // namespace
}  // namespace game
