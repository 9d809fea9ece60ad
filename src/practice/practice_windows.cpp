/*
 * Holds back functions that open windows until a battle result is closed, then runs at most one of
 * them. It also removes a reward popup's components once the popup closes.
 */
#include "practice/practice_windows.h"

#include "menus/navigation/popup_queue.h"
#include "menus/results/best_player_card.h"
#include "menus/rewards/level_rewards.h"
#include "model/items/reward_components.h"

namespace game {

PracticeWindows::PracticeWindows(PracticePlayer& player) : PracticeDesk(player) {
  Answer<ResultClosedEvent>([this](auto&, auto&) { OpenNext(); });
  Answer<ItemPopupClosedEvent>([this](auto&, auto&) {
    if (ServerEntity* user = Client.Find(PracticePlayer::UserId))
      Client.Remove<RewardPopupHeader, RewardPopupData, TextPopupData>(*user);
  });
}

// The function leaves the queue before it runs, so it may itself call `Await`.
void PracticeWindows::OpenNext() {
  if (waiting.empty() || !Player.IsSignedIn() || Player.User().HasComponentOf<LevelRewardsComponent>()) return;
  const auto open = std::move(waiting.front());
  waiting.pop_front();
  open();
}

PRACTICE_DESK(18, PracticeWindows);

}  // namespace game
