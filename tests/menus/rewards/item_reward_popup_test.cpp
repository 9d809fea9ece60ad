/*
 * Checks when a pending reward is requested from the server: at once if it has nothing to display,
 * otherwise when the player closes the popup by button or back action.
 */
#include "menus/rewards/item_reward_popup.h"

#include "menus/items/item_world.h"
#include "ui/menu/back_override.h"

using namespace game;

namespace {

using namespace test;

class ItemRewards : public ItemTest {
 protected:
  ItemRewards() : ItemTest({"RewardPopupSystem"}) {}
};

TEST_F(ItemRewards, RewardIsRequestedWhenPlayerClosesPopup) {
  auto popup = Make(&RewardPopup::Build);
  // This reward has no data component, so its request is sent without a popup.
  IEntity& silent = Entity("Silent");
  silent.AddComponentOf<PendingRewardMarker>();
  Run(0.1f);
  EXPECT_THAT(Requests(), ElementsAre("RewardRequestEvent, Silent"));
  Engine().DeleteEntity(silent);

  const EntityId hull = Id(SellHull("Hull"));
  for (bool isBackAction : {false, true}) {
    IEntity& reward = Entity("Reward");
    reward.AddComponentOf<RewardDataComponent>().ItemId = hull;
    reward.AddComponentOf<PendingRewardMarker>();
    Run(0.5f);
    EXPECT_THAT(ShownTexts(popup), ElementsAre("You have received", "Hull", "Take"));
    // Requests returns what was sent since its last call, so the request from the previous pass
    // does not appear here.
    EXPECT_THAT(Requests(), IsEmpty());
    isBackAction ? void(BackOverride::Run()) : ClickOn("Body/Take");
    EXPECT_THAT(Requests(), ElementsAre("RewardRequestEvent, Reward"));
    EXPECT_FALSE(popup->IsOpen);
    Engine().DeleteEntity(reward);
  }
}

}  // namespace
