#include <gmock/gmock.h>

#include "app/game_run.h"
#include "menus/settings/game_settings.h"
#include "menus/upgrades/upgrade_window.h"
#include "platform/machine/quality.h"
#include "ui/core/screen_state_manager.h"
#include "ui/widgets/dropdown.h"

using namespace game;
using namespace test;

namespace {

class MenuRoad : public testing::Test {
 protected:
  MenuRoad() {
    EXPECT_TRUE(game.Until([] { return GameRun::Shown("Home/Play") != nullptr; }));
    game.Run(1);
  }
  void Pick(const std::string& row, int option) {
    game.Click(row + "/Value");
    Click(GameRun::Shown(row + "/Value")->GetComponentInChildren<OptionListView>()->Rows()[option]);
    game.Run(0.1f);
  }

  PracticeMachine machine;
  GameRun game{machine};
};

TEST_F(MenuRoad, AModuleIsUnlockedMountedAndUpgradedInTheWindow) {
  game.Click("Bar/Modules");
  game.Run(0.5f);
  EXPECT_EQ(GameRun::TextOf("Weapon/Top/Header/Name"), "Light gun");
  game.Click("UpgradableItemRow (copy)");
  game.Click("Steps/Unlock");
  game.Click("ItemSlotView (copy)");
  game.Run(0.2f);
  EXPECT_TRUE(GameRun::Shown("Weapon/Middle/Slots/First/ItemSlotView (copy)"));
  EXPECT_EQ(GameRun::TextOf("Weapon/Bottom/Total/Gain"), "+5");

  game.Click("Steps/Primary");
  game.Click("Steps/Secondary");
  game.Click("Confirm");
  game.Run(0.5f);
  EXPECT_EQ(GameRun::TextOf("Costs/Title"), "Loader (Level 3)");
  EXPECT_EQ(GameRun::TextOf("Weapon/Bottom/Total/Gain"), "+8");
  EXPECT_EQ(GameRun::TextOf("Top/Buttons/Primary"), "4900 <sprite=primary>");
  EXPECT_EQ(GameRun::TextOf("Top/Buttons/Secondary"), "280 <sprite=secondary>");
  game.Click("Top/Buttons/Close");
  game.Run(0.5f);
  EXPECT_FALSE(GameRun::Shown("Upgrades/Window"));
}

TEST_F(MenuRoad, TheGarageMountsAndUpgradesAModuleOfTheHull) {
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
  game.Click("Bar/Home");
}

TEST_F(MenuRoad, ALowerQualityIsChosenAndApplied) {
  EXPECT_EQ(GameSettings::Existing().DetailDistance, 100) << "the level counts from the start";
  game.Click("Bar/Settings");
  Pick("Quality", 2);
  game.Click("Footer/Apply");
  EXPECT_EQ(*QualitySettings::ShadowDistance, 70);
  EXPECT_EQ(GameRun::TextOf("ShadowQuality/Value"), "Low");
  game.Click("Tabs/Language");
  EXPECT_TRUE(GameRun::Shown("LanguageCard (copy)"));
  game.Click("Tabs/Game");
  EXPECT_TRUE(GameRun::Shown("InvertMouse"));
}

TEST_F(MenuRoad, TheRoomFormOffersTheServersMap) {
  ScreenStateManager::Instance()->GoToStateMinus21();
  Pick("Mode", 1);
  EXPECT_EQ(GameRun::TextOf("Map/Value"), "Practice ground");
  game.Click("Preview/Cancel");
  EXPECT_EQ(ScreenStateManager::Instance()->State(), ScreenState::RoomList);
}

}  // namespace
