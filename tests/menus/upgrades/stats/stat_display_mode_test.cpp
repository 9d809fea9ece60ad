/*
 * Switches a stat label between the detailed and the simple mode by clicking the two buttons, and
 * checks the label's text, the stored setting and the button's colour.
 */
#include "menus/upgrades/stats/stat_display_mode.h"

#include "menus/upgrades/module_world.h"
#include "menus/upgrades/stats/stat_display_mode_system.h"
#include "ui/looks/ui_surface.h"

using namespace game;
using namespace test;
namespace {

class StatDetails : public ModuleTest {
 protected:
  StatDetails() : ModuleTest({"StatDisplayModeSystem"}) {}
};

TEST_F(StatDetails, StatsLoseTheirDetailsInTheSimpleMode) {
  const auto label = Make(
      [](GameObject& object) { return StatDisplayMode::BuildSwitch(object), object.GetComponent<StatValueLabel>(); });
  label->SetText("120 (100 + 20) hp");
  EXPECT_EQ(TextOf("Stat"), "120 (100 + 20) hp");
  ClickOn("Details");
  EXPECT_EQ(TextOf("Stat"), "120 hp");
  // A stored number such as 7 does not upset the switch: the next click still ends in the detailed
  // mode.
  PlayerPrefs::SetInt(StatDisplayMode::Key, 7);
  ClickOn("Details");
  EXPECT_TRUE(label->Detailed);
  ClickOn("Simple");
  EXPECT_FALSE(StatDisplayMode::IsDetailed());
  EXPECT_EQ(Find("Details")->GetComponent<Image>()->Color(), UiSurface::Raised);
}

}  // namespace
