/*
 * Creates shield entities with a start time and a duration and reads the text and bar of the HUD
 * element made for them. The element is there as soon as the last component is added, and is gone
 * a frame after the entity is deleted.
 */
#include "battle/hud/timers/element_countdown.h"

#include <gtest/gtest.h>

#include "battle/hud/hud_test.h"
#include "ui/looks/ui_surface.h"

namespace game {
namespace {

using ElementCountdownTest = HudTest;

TEST_F(ElementCountdownTest, ElementsShowTheRemainingTimeOfEntities) {
  auto& display = Widget<HudElementSpawner>();
  // passed is in seconds, Duration in milliseconds: 10000 with 4 passed leaves 6.
  auto make = [&](float passed, std::uint8_t held) -> IEntity& {
    IEntity& shield = Entity<>();
    shield.AddComponentOf<ElementIconComponent>([](auto& icon) { icon.Key = "shield"; });
    shield.AddComponentOf<ElementDurationComponent>([](auto& duration) { duration.Duration = 10000; });
    shield.AddComponentOf<ElementStartComponent>([&](auto& start) {
      start.Start = GameTime::Now() - passed;
      start.Held = held;
    });
    shield.AddComponentOf<HudElementComponent>([](auto& element) { element.Kind = HudElementKind::Shield; });
    return shield;
  };
  IEntity& shield = make(4, 0);
  auto& countdown = shield.GetComponentOf<ElementCountdownBar>();
  EXPECT_EQ(countdown.Text->Content(), "6");
  EXPECT_EQ(shield.GetComponentOf<TeamColouredIcon>().Icon->Key, "shield");
  EXPECT_EQ(countdown.Bar->Color(), UiSurface::Own);
  Run(3);
  // The bar is measured against the 6 seconds left when the element appeared, so with 3 left it
  // stands at 0.5 and not at 0.3.
  EXPECT_NEAR(countdown.Bar->GetRectTransform()->AnchorMax().Y, 0.5f, 0.01f);
  EXPECT_EQ(make(20, 0).GetComponentOf<ElementCountdownBar>().Text->Content(), "0");
  // A held element does not count down: its bar is still full after a second has run.
  auto& held = make(4, 1).GetComponentOf<ElementCountdownBar>();
  Run(1);
  EXPECT_EQ(held.Text->Content(), ElementCountdownBar::HeldText);
  EXPECT_EQ(held.Bar->GetRectTransform()->AnchorMax().Y, 1);
  int elements = display.GetTransform()->ChildCount();
  World().DeleteEntity(shield);
  Frame();
  EXPECT_EQ(display.GetTransform()->ChildCount(), elements - 1);
}

}  // namespace
}  // namespace game
