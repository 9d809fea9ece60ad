/*
 * Plays through the screens for modules with a practice server in the same test, clicking views by
 * their paths and reading the texts they show. The fixture waits for the menu and then gives
 * points on the server, so that modules can be unlocked. Several tests start from the shared
 * helper that unlocks and mounts the loader. Others change components on the server, or in the
 * game itself, to reach states that clicks alone would not give. Clicks and changes are mostly
 * followed by a short run, which lets the screens catch up before they are checked.
 */
#include <gmock/gmock.h>

#include "account/login/sign_in.h"
#include "app/game_run.h"
#include "extras/menus/upgrades/entity_spawning.h"
#include "extras/menus/upgrades/stats/stats_panel_entries.h"
#include "framework/entities/entity_pool.h"
#include "menus/account/user_level_view.h"
#include "menus/upgrades/screen/upgrade_progress_view.h"
#include "model/items/item_components.h"
#include "model/items/item_events.h"
#include "model/items/module_components.h"
#include "model/user/current_user.h"
#include "model/user/user_components.h"
#include "platform/machine/testing.h"
#include "practice/practice_items.h"
#include "practice/practice_player.h"
#include "ui/lists/selection_events.h"

using namespace game;
using namespace test;

namespace {

class UpgradesRoad : public testing::Test {
 protected:
  UpgradesRoad() {
    EXPECT_TRUE(game.Until([] { return GameRun::Shown("Home/Play") != nullptr; }));
    game.Run(1);
    ServerClient& server = machine.Server.Player().Client;
    for (const PracticeItem& item : PracticeItem::All()) {  // gives the player points for all modules
      if (item.Kind != PracticeItem::Module) continue;
      // The points belong to the data entity of a module, which DataOf finds, and not to the
      // module's own entity.
      server.Change<ProgressPointsComponent>(server.Get(PracticeStock::DataOf(item.Id)),
                                             [](auto& points) { points.Points = 170; });
    }
  }
  /// Returns the damage that the light gun gains when its modules count as `levels` of 30.
  static std::string GainOf(int levels) {
    // The expected text is computed from the same range that the practice items hold, so it
    // follows when their numbers change. The cast matters: 3 levels must give the fraction 0.1,
    // where whole numbers would give 0. Only the part above the minimum counts as gain, cut to a
    // whole number.
    const StatRange damage = PracticeItem::Get(PracticeStock::Weapon).Range();
    return FormatText("+{0}", std::trunc(damage.ValueAt(static_cast<float>(levels) / 30) - damage.Minimum));
  }
  // Starts in the menu and ends with the modules window still open. The unlock has to come before
  // the click that mounts.
  void UnlockAndMountTheLoader() {
    game.Click("Bar/Modules");
    game.Run(0.5f);
    EXPECT_EQ(GameRun::TextOf("Weapon/Top/Header/Name"), "Light gun");
    game.Click("UpgradableItemRow (copy)");
    game.Click("Steps/Unlock");
    game.Click("ItemSlotView (copy)");
    game.Run(0.2f);
    EXPECT_TRUE(GameRun::Shown("Weapon/Middle/Slots/First/ItemSlotView (copy)"));
    // A module fresh from its unlock, at level 1, already counts as 3 levels of 30.
    EXPECT_EQ(GameRun::TextOf("Weapon/Bottom/Total/Gain"), GainOf(3));
  }

  // Declared before the game, which is built from it and is destroyed first.
  PracticeMachine machine;
  GameRun game{machine};
};

TEST_F(UpgradesRoad, PlayerUnlocksMountsAndUpgradesAModule) {
  UnlockAndMountTheLoader();
  // Two upgrades, one for each currency, lift the loader from level 1 to 3, so its share grows
  // from 3 to 5.
  game.Click("Steps/Primary");
  game.Click("Steps/Secondary");
  game.Click("Confirm");
  game.Run(0.5f);
  EXPECT_EQ(GameRun::TextOf("Costs/Title"), "Loader (Level 3)");
  EXPECT_EQ(GameRun::TextOf("Weapon/Bottom/Total/Gain"), GainOf(5));
  EXPECT_EQ(GameRun::TextOf("Top/Buttons/Primary"), "4,900");
  EXPECT_EQ(GameRun::TextOf("Top/Buttons/Secondary"), "280");
  // This upgrade does not go through; the window offers a way to find points instead.
  game.Click("Steps/Primary");
  game.Run(0.5f);
  EXPECT_TRUE(GameRun::Shown("Message/FindPoints"));
  MoveTo(GameRun::Shown("Slots/First/ItemSlotView (copy)"));
  PressMouse(0);
  // The frame lets the game see the press over the first slot before the pointer moves on; without
  // it, there would be no drag to begin.
  game.Frame();
  MoveTo(GameRun::Shown("Weapon/Middle/Slots/Second"));
  game.Look("dragging");
  ReleaseMouse(0);
  game.Run(0.2f);
  EXPECT_TRUE(GameRun::Shown("Weapon/Middle/Slots/Second/ItemSlotView (copy)"));
  game.Click("Tabs/Hull");
  game.Click("Top/Buttons/Close");
  game.Run(0.5f);
  EXPECT_FALSE(GameRun::Shown("Upgrades/Window"));
}

TEST_F(UpgradesRoad, ModulesScreenIsCompleteInItsFirstFrame) {
  game.Click("Bar/Garage");
  game.Click("Sections/Looks");
  game.Run(0.5f);
  platform::Click(GameRun::Shown("Views/Upgrades"));
  // The slot has to be within the height of the screen, not just exist. No frame runs between this
  // wait and the check of the bar, so the bar must be there as soon as the slot is.
  const auto isSeen = [] {
    const auto slot = GameRun::Shown("Hull/Slot3");
    return slot && ScreenPointOf(slot).Y < static_cast<float>(Screen::Height());
  };
  ASSERT_TRUE(game.Until(isSeen, 60));
  EXPECT_TRUE(GameRun::Shown("Slot3/ChosenBar"));
}

TEST_F(UpgradesRoad, UpgradeShowsTheMissingMoney) {
  UnlockAndMountTheLoader();
  IEntity& user = CurrentUser::Required();
  // Changes the balances in the game only, not on the server. Writing to the components tells
  // nobody, so the event below is what makes the views follow.
  user.GetComponentOf<PrimaryBalanceComponent>().Amount = 5;
  user.GetComponentOf<SecondaryBalanceComponent>().Amount = 5;
  BalanceChangedEvent spent;
  user.ScheduleEvent(spent);
  game.Run(0.3f);
  // The upgrade costs 100 and the balance is 5, which leaves 95.
  EXPECT_EQ(GameRun::TextOf("Steps/Primary/Missing/Amount"), "95 missing");
  for (const char* button : {"Top/Buttons/Close", "Bar/Garage", "Sections/Looks", "Views/Upgrades"}) game.Click(button);
  EXPECT_TRUE(GameRun::Shown("Details/Buttons/Primary/Marks/Left"));
  game.Click("Bar/Home");
}

// The module itself can be unlocked, but the only slot that takes it is still locked. The click
// must leave the slot empty and state the reason.
TEST_F(UpgradesRoad, ActiveModuleNeedsItsUnlockedSlot) {
  game.Click("Bar/Modules");
  Resize(1920, 1080);  // in a small window, the card would need scrolling
  game.Run(0.5f);
  Click(GameRun::Shown("Active/Cards/UpgradableItemPlace (copy)/UpgradableItemRow (copy)"));
  game.Run(0.1f);
  Click(GameRun::Shown("Steps/Unlock"));
  game.Run(0.2f);
  Click(GameRun::Shown("ItemSlotView (copy)"));
  game.Run(0.2f);
  EXPECT_FALSE(GameRun::Shown("Weapon/Middle/Slots/Third/ItemSlotView (copy)"));
  EXPECT_EQ(GameRun::TextOf("Stats/Place"), "Active modules go into the last slot. Locked. Opens at weapon level 2");
  game.Look("active-module");
}

TEST_F(UpgradesRoad, CrateGivesTheMissingPointsOfAModule) {
  constexpr EntityId LoadersData = 121;
  ServerClient& server = machine.Server.Player().Client;
  // Replaces the 170 points of the fixture with 2, too few for the unlock, so that the button for
  // finding points appears. After the crate is opened, the unlock must be offered.
  server.Change<ProgressPointsComponent>(server.Get(LoadersData), [](auto& points) { points.Points = 2; });
  for (const char* button : {"Bar/Modules", "UpgradableItemRow (copy)", "FindPoints"}) game.Click(button);
  game.Run(0.5f);
  game.Click("Owned/Open");
  game.Run(2);
  game.Look("received");
  game.Click("Batch/Close");
  game.Run(0.5f);
  game.Click("Bar/Modules");
  game.Run(0.5f);
  game.Click("UpgradableItemRow (copy)");
  EXPECT_TRUE(GameRun::Shown("Steps/Unlock"));
}

TEST_F(UpgradesRoad, GarageMountsAndUpgradesAModuleOfTheHull) {
  game.Click("Bar/Garage");
  game.Click("Sections/Looks");
  game.Click("Views/Upgrades");
  game.Click("Buttons/Mount");
  game.Click("Details/Buttons/Primary");
  game.Click("Confirm");
  game.Run(0.5f);
  EXPECT_EQ(GameRun::TextOf("Details/Name"), "Plate");
  EXPECT_EQ(GameRun::TextOf("Details/Levels/Current"), "Level 2");
  EXPECT_EQ(GameRun::TextOf("Buttons/Mount"), "Take out of slot 4");
  // The rows share one path, so the wanted one is found by the name it shows.
  for (const auto& view : Object::FindObjectsOfType<UpgradeProgressView>()) {
    if (view->NameText->Content() == "Field repair") Click(view->GetGameObject());
  }
  game.Click("Buttons/Unlock");
  game.Click("Confirm");
  game.Run(0.5f);
  EXPECT_EQ(GameRun::TextOf("Details/Name"), "Field repair");
  EXPECT_EQ(GameRun::TextOf("Details/Levels/Next"), "Level 2");
  EXPECT_EQ(GameRun::TextOf("Details/Buttons/Primary"), "Upgrade for 100 coins");
  game.Click("Bar/Home");
}

TEST_F(UpgradesRoad, AdditionalOffersOfTheServerCanBeBought) {
  ServerClient& server = machine.Server.Player().Client;
  // Wraps a component in a shared pointer of its own type, as the lists for Share take it.
  auto made = [](auto component) { return std::make_shared<decltype(component)>(std::move(component)); };
  constexpr EntityId Hull = 101, Bundle = 7001, ForSale = 7002, Link = 7003;
  RewardBundleComponent rewards;
  rewards.Items = {{Hull, 2}};
  PurchasableEntryComponent sold;
  sold.ItemId = Hull;
  server.Share(Bundle, {made(rewards)});
  server.Share(ForSale, {made(sold)});
  StackComponent stack;
  stack.Count = 3;
  ComponentLinkComponent link;
  // The link carries a stack for another entity. Bundle was shared with its rewards only, so the
  // count of 3 found on it below can come only from this link.
  link.Linked = made(stack);
  link.Target = std::make_shared<ServerEntity>(Bundle);
  server.Share(Link, {made(link)});
  game.Click("Bar/Garage");
  game.Click("Sections/Hulls");
  game.Run(0.5f);
  // Follows the pointer unchecked, so the entity must have reached the game; that is why the game
  // runs for half a second first.
  auto entity = [](EntityId id) -> IEntity& { return *Injected<EntityPool>()->TryGetEntity(id); };
  auto select = [&]<class E>(EntityId id, E event) { entity(id).ScheduleEvent(event); };
  EXPECT_EQ(entity(Bundle).GetComponentOf<StackComponent>().Count, 3);

  // The details are checked right after the event, with no frame between. A bundle of rewards has
  // no button to buy it, while the entry for sale leads to the purchase.
  select(Bundle, RowSelectedEvent());
  EXPECT_EQ(GameRun::TextOf("ItemOffer/Details/Stats/Title"), "Your rewards");
  EXPECT_FALSE(GameRun::Shown("ItemOffer/Details/Buy"));
  select(ForSale, RowSelectedEvent());
  game.Click("Stats/Count");
  EXPECT_TRUE(GameRun::Shown("ItemPurchase"));
  game.Run(0.5f);
  select(Hull, ItemSelectedEvent());
  EXPECT_FALSE(GameRun::Shown("ItemOffer/Details"));
}

TEST_F(UpgradesRoad, ModuleStaysMountedAfterASignOut) {
  UnlockAndMountTheLoader();
  game.Click("Top/Buttons/Close");
  game.Run(0.5f);
  SignedOutSignal signOut;
  IEngine::NodesOfType<NodeWith<SessionComponent>>().First()->Entity->ScheduleEvent(signOut);
  game.Click("SignIn/Password");
  Type("practice\r");
  // Waits for both signs, as the new user and the end of the login screen need not come in the
  // same frame.
  ASSERT_TRUE(game.Until([] { return CurrentUser::Entity() && !GameRun::Shown("Login"); }));
  game.Run(1);
  game.Click("Bar/Modules");
  game.Run(0.5f);
  EXPECT_TRUE(GameRun::Shown("Weapon/Middle/Slots/First/ItemSlotView (copy)"));
  EXPECT_EQ(GameRun::TextOf("Weapon/Bottom/Total/Gain"), GainOf(3));
}

TEST_F(UpgradesRoad, ModulesWindowWorksAfterABattle) {
  UnlockAndMountTheLoader();
  game.Click("Top/Buttons/Close");
  game.Click("Home/Play");
  ASSERT_TRUE(game.Until([] { return !GameRun::Shown("Bar/Home"); }));
  // The comma runs a frame of half a second, drops its result and then looks for the button, so
  // the battle passes in long steps.
  ASSERT_TRUE(game.Until([&] { return game.Frame(0.5f), GameRun::Shown("Buttons/Leave") != nullptr; }, 1000));
  game.Click("Buttons/Leave");
  game.Click("Content/Close");  // closes the daily tasks
  game.Click("Bar/Modules");
  game.Click("Weapon/Middle/Slots/First/ItemSlotView (copy)");
  game.Run(0.2f);
  // With the mounted module selected, its costs are shown and the total gain of the weapon is not.
  EXPECT_FALSE(GameRun::Shown("Weapon/Bottom/Total/Gain"));
  EXPECT_EQ(GameRun::TextOf("Costs/Title"), "Loader (Level 1)");
}

}  // namespace
