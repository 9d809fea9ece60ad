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
      if (reward == Reward) Give();
    });
  }

  void ShareAccount() override {
    const auto series = Player.Kept<SeriesComponent>([](auto& series) { series.Needed = 5; });
    Client.Add(Player.User(), series);
    if (series->Reached == series->Needed) ShareReward();
  }
  void OnBattleFought(const IdLookupTables& fought) override {
    const auto& series = Player.User().GetComponentOf<SeriesComponent>();
    if (series.Reached == series.Needed) return;  // the player has not taken the reward yet
    const bool hasWon = fought.Personal.Outcome == 0;
    Client.Change<SeriesComponent>(Player.User(),
                                   [=](auto& series) { series.Reached = hasWon ? series.Reached + 1 : 0; });
    if (series.Reached == series.Needed) PracticeWindows::Of(Player).Await([this] { ShareReward(); });
  }

 private:
  static constexpr EntityId Reward = 947;

  void ShareReward() {
    Player.Share(Reward, "reward for a series",
                 {Make<RewardDataComponent>([](auto& reward) { reward.ItemId = PracticeStock::Crate; }),
                  Make<PendingRewardMarker>()});
  }
  void Give() {
    Client.Unshare(Reward);
    PracticeStock::Of(Player).Give(PracticeStock::Crate, 1);
    Client.Change<SeriesComponent>(Player.User(), [](auto& series) { series.Reached = 0; });
  }
};
PRACTICE_DESK(13, SeriesDesk);

}  // namespace
}  // namespace game
