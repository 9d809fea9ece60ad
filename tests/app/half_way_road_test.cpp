#include <gmock/gmock.h>

#include "app/game_run.h"
#include "app/practice/practice_player.h"
#include "menus/upgrades/module_components.h"
#include "model/items/item_components.h"
#include "platform/machine/testing.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/toggle.h"
#include "ui/tooltips/tooltip.h"

using namespace game;
using namespace test;

namespace {

/// What a screen was in the middle of when it went has ended when it comes again.
class HalfWayRoad : public testing::Test {
 protected:
  HalfWayRoad() {
    EXPECT_TRUE(game.Until([] { return GameRun::Shown("Home/Play") != nullptr; }));
    game.Run(1);
  }
  void Go(std::initializer_list<const char*> buttons) {
    for (const char* button : buttons) game.Click(button);
    game.Run(0.5f);
  }
  static bool HasTooltip() { return TooltipPresenter::Instance()->Visible; }

  PracticeMachine machine;
  GameRun game{machine};
};

TEST_F(HalfWayRoad, AVehicleIsBeingRenamed) {
  Go({"Bar/Garage", "Name/Edit"});
  EXPECT_TRUE(GameRun::Shown("Window/Input"));
  Go({"Bar/Home", "Bar/Garage"});
  EXPECT_FALSE(GameRun::Shown("Window/Input"));
  EXPECT_FALSE(GameRun::Shown("Vehicles/Hint"));
  EXPECT_TRUE(GameRun::Shown("Window/Entries")->GetComponent<platform::CanvasGroup>()->BlocksRaycasts);
}

TEST_F(HalfWayRoad, AModuleIsPointedAt) {
  Go({"Bar/Garage", "Sections/Looks", "Views/Upgrades"});
  MoveTo(GameRun::Shown("Column/Plate"));
  game.Run(0.5f);
  EXPECT_TRUE(HasTooltip());
  Tap(KeyCode::Escape);
  game.Run(0.5f);
  EXPECT_FALSE(HasTooltip());
}

TEST_F(HalfWayRoad, TheStatsOfAnItemAreOpen) {
  Go({"Bar/Garage", "Sections/Looks", "Views/Upgrades", "Hull/Total"});
  EXPECT_TRUE(GameRun::Shown("Stats/Content"));
  Tap(KeyCode::Escape);
  Go({"Sections/Looks", "Views/Upgrades"});
  EXPECT_FALSE(GameRun::Shown("Stats/Content"));
  Go({"Hull/Total"});
  Click(GameRun::Shown("Slot4"));
  game.Run(0.1f);
  EXPECT_FALSE(GameRun::Shown("Stats/Content")) << "a click elsewhere closes them";
}

/// The first slot of the side that shows is chosen then, whichever was before.
TEST_F(HalfWayRoad, AnotherSlotForModulesWasChosen) {
  const auto isOn = [](const char* slot) { return GameRun::Shown(slot)->GetComponent<platform::Toggle>()->IsOn(); };
  Go({"Bar/Garage", "Sections/Looks", "Views/Upgrades", "Slot4", "Views/Looks", "Views/Upgrades"});
  EXPECT_TRUE(isOn("Slot3"));
  Go({"Parts/Weapon", "Views/Upgrades"});
  EXPECT_TRUE(isOn("Slot0"));
  Go({"Parts/Hull", "Views/Upgrades"});
  EXPECT_TRUE(isOn("Slot3"));
}

}  // namespace
