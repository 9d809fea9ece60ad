/*
 * Sends text links as events to the entity of the current user and checks which screen, tab and
 * item they lead to, or which reason is reported for a refusal. Following a link starts from the
 * home screen, so one link does not depend on where the last one ended. A separate test compares
 * menu tables with the configuration they are read from.
 */
#include "app/game_run.h"
#include "menus/account/user_level_view.h"
#include "menus/garage/item_screen_navigator.h"
#include "menus/garage/item_tab_screen.h"
#include "menus/navigation/store_tabs.h"
#include "menus/upgrades/upgrade_levels.h"
#include "model/items/menu_tables.h"
#include "practice/practice_stock.h"
#include "services/boot/engine_access.h"
#include "ui/menu/back_override.h"
#include "ui/menu/screen_requests.h"
#include "ui/menu/screen_state.h"
#include "ui/menu/screen_state_manager.h"

namespace game {
namespace {

using test::GameRun;

class LinkRoad : public testing::Test {
 protected:
  LinkRoad() {
    // The user's entity must exist before a test starts, because Follow dereferences it.
    EXPECT_TRUE(
        game.Until([] { return GameRun::IsConnected() && CurrentUser::Entity() && GameRun::Shown("Home/Play"); }));
  }

  /// Follows a link. Returns the reason if the link was refused.
  std::string Follow(const std::string& text) {
    ScreenStateManager::Instance()->ClearHistoryAndGoHome();
    game.Run(0.5f);
    TextLinkEvent link;
    link.Text = text;
    EngineAccess::SendEvent(link, *CurrentUser::Entity());
    // Result and Error are read from the link after it was sent. Result may be empty, and then
    // there is nothing to schedule.
    if (link.Result) link.Result->Schedule();
    game.Run(1);
    return link.Error;
  }
  static ScreenState State() { return ScreenStateManager::Instance()->State(); }

  test::PracticeMachine machine;
  GameRun game{machine};
};

TEST_F(LinkRoad, LinkOpensTheScreenOfItsItem) {
  for (auto [link, name] :
       {std::pair{"item:102", "HEAVY HULL"}, {"item:104", "HEAVY GUN"}, {"kind:hull", "LIGHT HULL"}}) {
    Follow(link);
    EXPECT_EQ(GameRun::TextOf("Details/Name"), name);
  }
  // The first two rows share tab 1 but differ in the selected item, so reaching the right tab is
  // not enough.
  const struct {
    const char* Link;
    int Tab;
    const char* Selected;
  } tabs[] = {{"item:106", 1, "Forest"},
              {"item:105", 1, "Sand"},
              {"item:107", 2, "Like the hull"},
              {"item:108", 4, "Tracers"},
              {"kind:spray", 3, "Flag"}};
  for (auto [link, tab, name] : tabs) {
    Follow(link);
    EXPECT_EQ(State(), ScreenState::ItemTabs) << link;
    EXPECT_EQ(ItemScreenNavigator::Find()->SelectedIndex, tab) << link;
    const auto selected = Object::FindObjectOfType<ItemTabScreen>()->Selected;
    EXPECT_EQ(selected ? selected->Name() : "nothing", name) << link;
  }
  Follow(FormatText("item:{0}", PracticeStock::Crate));
  EXPECT_EQ(State(), ScreenState::Store);
  EXPECT_EQ(MenuTabsPanel::PendingTab(), 2);
  for (const char* link : {"item:110", "kind:module"}) {
    EXPECT_EQ(Follow(link), "");
    EXPECT_TRUE(GameRun::Shown("Upgrades/Window")) << link;
    EXPECT_TRUE(BackOverride::Run());
  }
}

TEST_F(LinkRoad, InvalidLinkReportsTheReason) {
  EXPECT_EQ(Follow("kind:boat"), "no such kind: boat");
  EXPECT_EQ(Follow("item:999"), "no such item: 999");
  for (const char* item : {"item:10", "item:119"}) EXPECT_TRUE(Follow(item).starts_with("no link leads to")) << item;
  // Text that is not a number gives no reason at all, and the menu stays at home, where Follow
  // began.
  EXPECT_EQ(Follow("item:ten"), "");
  EXPECT_EQ(State(), ScreenState::Home);
}

TEST_F(LinkRoad, MenuTablesAreReadFromTheConfiguration) {
  const auto levels = IEngine::NodesOfType<NodeWith<UpgradePointsComponent>>();
  ASSERT_EQ(levels.size(), 1u);
  // The points are the steps between levels, so four entries would mean a highest level of five.
  EXPECT_EQ(*UpgradeLevels::Max, std::ssize(levels[0].Its->Points) + 1);
  EXPECT_EQ(IEngine::NodesOfType<NodeWith<RankNamesComponent>>()[0].Its->Names.at(1), "Private");
}

}  // namespace
}  // namespace game
