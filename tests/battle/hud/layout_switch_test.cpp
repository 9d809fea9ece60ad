/*
 * Checks how the display picks one of two layouts, saves it in the preferences and switches it
 * with the H key.
 */
#include "battle/hud/layout_switch.h"

#include <gtest/gtest.h>

#include "battle/hud/hud_panel.h"
#include "battle/hud/hud_test.h"
#include "platform/machine/preferences.h"

namespace game {
namespace {

using LayoutSwitchTest = HudTest;

TEST_F(LayoutSwitchTest, LayoutIsChosenOnceAndSaved) {
  auto& layouts = Widget<HudLayoutSwitch>();
  Run(1);
  EXPECT_FALSE(PlayerPrefs::HasKey(layouts.LayoutKey)) << "the layout depends on the vehicle, which is still missing";
  IEntity& vehicle = OwnVehicle();
  Frame();
  // An even id gives layout 1, with the part at (32, 32), and an odd id layout 2.
  EXPECT_EQ(layouts.PartA->AnchoredPosition(), vehicle.Id() % 2 == 0 ? Vector2(32, 32) : Vector2(-248, 104));

  PlayerPrefs::DeleteKey(layouts.LayoutKey);
  // In C++ -43 % 2 is -1, so a comparison with 1 would take this odd number for an even one.
  layouts.ChooseInitialLayout(-43);
  EXPECT_EQ(layouts.SavedLayout(), 2);
  layouts.ChooseInitialLayout(42);  // ignored, because a layout was already chosen
  EXPECT_EQ(layouts.SavedLayout(), 2);
  PlayerPrefs::DeleteKey(layouts.LayoutKey);
  layouts.ChooseInitialLayout(42);
  EXPECT_EQ(layouts.SavedLayout(), 1);

  Tap(KeyCode::H);
  EXPECT_EQ(layouts.SavedLayout(), 2);
  EXPECT_EQ(layouts.PartA->AnchorMin(), Vector2(0.5f, 0));
  EXPECT_FALSE(layouts.CornerObjects[0]->ActiveSelf());

  auto& panel = Widget<BattleHudPanel>();
  // Hidden gauges move the part to its place in layout 1 while 2 stays saved. H then changes
  // nothing, and ShowGauges restores the saved layout.
  panel.HideGauges();
  EXPECT_EQ(layouts.PartA->AnchorMin(), Vector2(0, 0));
  EXPECT_EQ(layouts.PartA->AnchoredPosition(), Vector2(32, 32));
  Tap(KeyCode::H);
  EXPECT_EQ(layouts.SavedLayout(), 2);
  panel.ShowGauges();
  EXPECT_EQ(layouts.PartA->AnchorMin(), Vector2(0.5f, 0));

  layouts.Blocker->SetActive(true);
  Tap(KeyCode::H);
  EXPECT_EQ(layouts.SavedLayout(), 2);
}

}  // namespace
}  // namespace game
