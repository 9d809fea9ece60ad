/*
 * Gives the user item rewards and participant rewards at once and checks that the same window
 * shows them one after the other. Nothing opens before LobbyReadyEvent. Closing the window removes
 * the component it was showing, which lets the next one in.
 */
#include "menus/rewards/reward_window.h"

#include <gtest/gtest.h>

#include "framework/entity.h"
#include "framework/node.h"
#include "menus/competitions/score_rows.h"
#include "menus/navigation/navigation_world.h"
#include "model/items/item_components.h"
#include "model/user/user_components.h"

namespace game {
namespace {

struct RewardWindow : testing::Test, NavigationWorld {
  RewardWindow() : NavigationWorld({"RewardWindowSystem", "PopupSequenceSystem"}) {}
};

TEST_F(RewardWindow, WindowShowsBothKindsOfRewardsInTurn) {
  BuildRewardWindows(*Menu->GetGameObject());
  const EntityId crate = With(Of<ItemTextComponent>("Crate")).Id();
  User.AddComponentOf<RewardListComponent>([&](auto& rewards) {
    rewards.Texts.Title = "A new level";
    rewards.Items.Add(crate, 2);
  });
  const EntityId side = With(Of<ParticipantInfoComponent>("", "", "Red")).Id();
  User.AddComponentOf<ParticipantRewardsComponent>([&](auto& rewards) {
    rewards.Texts.Title = "You have won";
    rewards.Participants = {side};
  });
  EXPECT_FALSE(Shown("RewardWindow")) << "the rewarded items may still be missing";
  Send(LobbyReadyEvent(), User);
  Pass(1);
  // The window holds further texts, so only the expected ones are looked for.
  EXPECT_THAT(TextsIn(Shown("RewardWindow")), testing::IsSupersetOf({"A new level", "Crate x"}));
  Push("RewardWindow/Close");
  Pass(1);
  EXPECT_FALSE(User.HasComponentOf<RewardListComponent>());
  EXPECT_THAT(TextsIn(Shown("RewardWindow")), testing::IsSupersetOf({"You have won", "Red"}));
  // The first window was closed by its button, this one by going back; both ways must send
  // RewardsSeenEvent, which makes two.
  Menu->Back();
  Pass(1);
  EXPECT_FALSE(Shown("RewardWindow") || User.HasComponentOf<ParticipantRewardsComponent>());
  EXPECT_EQ(Count("RewardsSeenEvent"), 2);
}

}  // namespace
}  // namespace game
