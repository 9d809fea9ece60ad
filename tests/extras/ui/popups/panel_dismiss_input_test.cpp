/*
 * Clicks with a panel that first forbids and then allows dismissal.
 */
#include "extras/ui/popups/panel_dismiss_input.h"

#include "extras/ui/animation/animated_focus_panel.h"
#include "platform/animation/animator.h"
#include "platform/machine/testing.h"
#include "ui/small_views.h"

namespace game {
namespace {

struct DismissedPanels : SmallViews {};

TEST_F(DismissedPanels, AnyClickClosesAPanelThatAllowsIt) {
  auto panel = Make<AnimatedFocusPanel>([](auto&, GameObject& object) { object.AddComponent<Animator>(); });
  auto input = Make<PanelDismissInput>([&](auto& made, auto&) { made.Panel = panel; });
  input->Payload = world.Entity("Payload").Share();
  for (bool isAllowed : {false, true}) {
    panel->Dismissable = isAllowed;
    // The button is released in a frame of its own, so that the next round starts with a new
    // press.
    PressMouse(0);
    world.Frame();
    ReleaseMouse(0);
    world.Frame();
    // The count runs over both rounds: 0 after the forbidden click, 1 after the allowed one.
    EXPECT_EQ(world.Count("PanelDismissedEvent"), isAllowed);
  }
}

}  // namespace
}  // namespace game
