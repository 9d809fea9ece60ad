/*
 * Checks a hint that swaps its objects and its text when a mode is turned on or off. The first
 * test builds a toggle by hand and calls it directly. The second uses the one of the display,
 * which follows the battle and the camera through the components of their entities.
 */
#include "battle/hud/mode_toggle.h"

#include <gtest/gtest.h>

#include "battle/camera/modes/camera_modes.h"
#include "battle/hud/hud_test.h"
#include "battle/world/battle_progress.h"
#include "model/battle/battle.h"
#include "platform/ui/mesh_text.h"

namespace game {
namespace {

using ModeToggleTest = HudTest;

TEST_F(ModeToggleTest, FirstObjectHasAnotherTextWhileTheModeIsOn) {
  auto& toggle = Add<HudModeToggle>([](GameObject& object, HudModeToggle& widget) {
    widget.OffObject = object.Child("Off");
    widget.Second = object.Child("2");
    widget.First = object.Child("1", [](GameObject& first) {
      first.AddComponent<MeshText>();
      first.AddComponent<LinkText>()->Key = "plain";
    });
  });
  auto text = toggle.First->GetComponent<MeshText>();
  SetText(std::string(HudModeToggle::OverrideKey), "");
  toggle.SetMode(true);
  EXPECT_FALSE(toggle.Mode);
  SetText(std::string(HudModeToggle::OverrideKey), "other");
  toggle.SetMode(true);
  // Turning the mode on twice must not store the override text as the original one, or turning it
  // off would bring back "other" instead of "plain".
  toggle.SetMode(true);
  EXPECT_EQ(text->Content(), "other");
  EXPECT_FALSE(toggle.OffObject->ActiveSelf());
  toggle.SetMode(false);
  EXPECT_EQ(text->Content(), "plain");
}

TEST_F(ModeToggleTest, HintFitsTheCameraAndTheStateOfTheBattle) {
  SetText(std::string(HudModeToggle::OverrideKey), "in battle");
  const auto& toggle = Widget<HudModeToggle>();
  // Gives an empty text while the first object is hidden, so one comparison covers both visibility
  // and content.
  const auto hint = [&] {
    return toggle.First->ActiveSelf() ? toggle.First->GetComponentInChildren<MeshText>()->Content() : "";
  };
  IEntity& battle = Entity<BattleComponent, BattleWaitingComponent>();
  Frame();
  EXPECT_EQ(hint(), "hudHint");
  EXPECT_TRUE(toggle.OffObject->ActiveSelf());
  battle.RemoveComponentOf<BattleWaitingComponent>();
  EXPECT_EQ(hint(), "in battle");
  EXPECT_FALSE(toggle.OffObject->ActiveSelf());
  // The battle is still running, so the camera's mode takes precedence: the second object replaces
  // the first until the camera is deleted. No frame is run between these steps, as the toggle has
  // to react at once.
  IEntity& camera = Entity<FreeModeMarker>();
  EXPECT_TRUE(toggle.Second->ActiveSelf());
  EXPECT_EQ(hint(), "");
  World().DeleteEntity(camera);
  EXPECT_EQ(hint(), "in battle");
}

}  // namespace
}  // namespace game
