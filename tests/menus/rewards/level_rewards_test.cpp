/*
 * Drives the level rewards popup through entity components and checks when it opens and what its
 * rows say. The tests put LevelRewardsComponent on the user, and the popup fills its list from it
 * and shows itself, unless the account marker is absent, the lobby has no menu or a battle result
 * is still in view. Closing the popup takes the component off the user, which makes room for the
 * next level.
 */
#include "menus/rewards/level_rewards.h"

#include "menus/results/result_pages.h"
#include "menus/results/result_tables.h"
#include "menus/rewards/level_reward_list.h"
#include "menus/rewards/level_rewards_popup.h"
#include "menus/rewards/reward_popups.h"
#include "model/items/item_components.h"
#include "ui/building/ui_tree.h"
#include "ui/looks/ui_surface.h"
#include "ui/menu_views.h"
#include "ui/numbers/animated_counter_text.h"

namespace game {
namespace {

struct RewardsOfLevels : MenuViews {
  // The popup stays closed for a user without this marker, so the fixture adds it up front; the
  // sign-in test takes it away again.
  RewardsOfLevels() { user.AddComponentOf<AccountReadyMarker>(); }
  IEntity& user = world.Entity("User");
};

TEST_F(RewardsOfLevels, ListScrollsToNewLevel) {
  auto popup = LevelRewardsPopup::Build(*world.Add("Popups"));
  user.AddComponentOf<LevelRewardsComponent>([](auto& rewards) {
    rewards.Level = 20;
    for (int level = 1; level <= 30; ++level) rewards.All.push_back({.Level = level});
  });
  world.Run(0.5f);
  EXPECT_FLOAT_EQ(popup->LevelList->GetComponent<ScrollRect>()->HorizontalNormalizedPosition(), 0.6f);
}

TEST_F(RewardsOfLevels, PopupShowsOnlyRewardsOfNewLevel) {
  auto popup = LevelRewardsPopup::Build(*world.Add("Popups"));
  world.SetText("levelContainer", "New");
  world.SetText("levelWord", " Level");
  auto item = [&](const char* name) -> IEntity& {
    IEntity& made = world.Entity(name);
    made.AddComponentOf<ItemTextComponent>([&](auto& text) { text.Name = name; });
    made.AddComponentOf<ItemIconComponent>();
    return made;
  };
  IEntity& crate = item("Crate");
  crate.AddComponentOf<CategoryMarker5>();
  IEntity &coins = item("Coins"), &owned = world.Entity("owned");  // the owned item has neither name nor icon
  // Each call stands for one level gain. Gained lists the owned item beside the real reward, so
  // the popup has something to leave out. All holds four rewards on the three levels 4, 5 and 6,
  // hence the three rows counted below.
  auto rise = [&](int level, IEntity& reward, int count) {
    user.AddComponentOf<LevelRewardsComponent>([&](auto& rewards) {
      rewards.Level = level;
      rewards.Gained = {{level, owned.Id(), 1}, {level, reward.Id(), count}};
      rewards.All = {{4, coins.Id(), 10}, {5, crate.Id(), 1}, {5, owned.Id(), 1}, {6, coins.Id(), 20}};
    });
  };
  // FinishHide is called by hand after a short run, so the popup is fully hidden before the next
  // rise.
  auto close = [&] {
    popup->CloseAndNotify();
    world.Run(0.1f);
    popup->FinishHide();
  };

  rise(5, crate, 1);
  EXPECT_TRUE(popup->GetGameObject()->ActiveSelf());
  auto rows = popup->GetComponentsInChildren<LevelRewardRow>(true);
  ASSERT_EQ(rows.size(), 3u);
  // The word is set with a leading space and in mixed case; the title puts the number in front and
  // shows the word in capitals.
  EXPECT_EQ(rows[1]->Title->Content(), "5 LEVEL");
  // Level 5 also has the owned item, but without a name and an icon it gets no place in the text.
  EXPECT_EQ(rows[1]->Description->Content(), "New: Crate x 1");
  EXPECT_EQ(rows[0]->Decor->Third->Color(), UiSurface::Main) << "the player has reached this level";
  EXPECT_EQ(rows[1]->Decor->Third->Color(), UiSurface::Line);
  EXPECT_EQ(rows[2]->Decor->First->Color(), UiSurface::Line);
  EXPECT_FALSE(rows[0]->Decor->Second->GetGameObject()->ActiveSelf());
  IEntity &paint = item("Sand"), &room = item("Room");
  paint.AddComponentOf<CategoryMarker3>();
  room.AddComponentOf<BoostRewardMarker>();
  for (const auto& [key, text] :
       {std::pair("levelWeaponPaint", "Paint"), {"levelBoost", "For"}, {"levelBoostEnd", "more"}})
    world.SetText(key, text);
  // A paint gets its kind in front of its name, while a boost shows only its count between two
  // texts: the name Room does not appear.
  EXPECT_EQ(popup->RewardText(paint, 1) + ", " + popup->RewardText(room, 2), "Paint Sand, For 2 more");
  close();
  EXPECT_THAT(NoteSystem::Notes, ElementsAre("container"));
  EXPECT_FALSE(user.HasComponentOf<LevelRewardsComponent>());

  rise(6, coins, 20);
  // Gives the counter time to arrive at 20.
  world.Run(0.5f);
  auto views = popup->GetComponentsInChildren<LevelRewardView>(true);
  ASSERT_EQ(views.size(), 1u) << "the rewards of the previous level are removed";
  EXPECT_EQ(views[0]->Counter->Text->Content(), "20");
  close();
  EXPECT_THAT(NoteSystem::Notes, ElementsAre("container")) << "no screen shows coins, so none opens";
  rise(4, coins, 10);
  EXPECT_FALSE(popup->GetGameObject()->ActiveSelf()) << "the player has already seen a higher level";
}

TEST_F(RewardsOfLevels, PopupOpensWhenBattleResultCloses) {
  world.Lobby->RemoveComponentOf<ScreenStateManager>();
  user.AddComponentOf<LevelRewardsComponent>([](auto& rewards) { rewards.Level = 3; });
  auto popup = LevelRewardsPopup::Build(*world.Add("Popups"));
  EXPECT_FALSE(popup->IsOpen);
  user.AddComponentOf<ResultComponent>();
  // The menu is back, but ResultComponent is still on the user and holds the popup until it is
  // removed.
  world.Lobby->AddComponent(world.Menu);
  EXPECT_FALSE(popup->IsOpen);
  user.RemoveComponentOf<ResultComponent>();
  EXPECT_TRUE(popup->IsOpen);
}

TEST_F(RewardsOfLevels, PopupOpensWhenPlayerLeavesResultForAnotherScreen) {
  auto popup = LevelRewardsPopup::Build(*world.Add("Popups"));
  const auto result = world.Add("Result", [](GameObject& object) {
    Ui::OwnEntity(object);
    object.AddComponent<Animator>();
    object.AddComponent<StateCardWidget>();
  });
  user.AddComponentOf<ResultComponent>();
  user.AddComponentOf<LevelRewardsComponent>([](auto& rewards) { rewards.Level = 3; });
  world.Run(0.1f);
  EXPECT_FALSE(popup->IsOpen);
  // ResultComponent stays on the user here; hiding the result's object is enough to let the popup
  // open.
  result->SetActive(false);
  world.Run(0.1f);
  EXPECT_TRUE(popup->IsOpen);
}

TEST_F(RewardsOfLevels, PopupOpensAfterSignInWhenAccountIsReady) {
  user.RemoveComponentOf<AccountReadyMarker>();
  auto popup = LevelRewardsPopup::Build(*world.Add("Popups"));
  user.AddComponentOf<LevelRewardsComponent>([](auto& rewards) { rewards.Level = 3; });
  EXPECT_FALSE(popup->IsOpen);
  // The rewards came before the marker, so the popup must react to either one arriving last.
  user.AddComponentOf<AccountReadyMarker>();
  EXPECT_TRUE(popup->IsOpen);
}

}  // namespace
}  // namespace game
