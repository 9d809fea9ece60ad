#include "extras/menus/navigation/panel_focus.h"

#include "extras/ui/popups/open_dialog_query.h"
#include "menus/navigation/navigation_world.h"
#include "ui/animation/animator_switches.h"

namespace game {
namespace {

class PanelFocus : public testing::Test, protected NavigationWorld {
 protected:
  PanelFocus() : NavigationWorld({"PanelFocusSystem", "OpenDialogQuerySystem"}) {}
};

TEST_F(PanelFocus, InputIsUnblockedOnlyByLastFocusedPanel) {
  auto group = Make<CanvasGroup>();
  auto animation = Make<TriggeredAnimationView>(
      [](auto& view, GameObject& object) { view.Animator = object.AddComponent<Animator>(); });
  auto focused = [&] {
    return View<FocusPanel>("Panel", [&](auto& panel, auto&) { panel.Group = group, panel.View = animation; });
  };
  auto first = focused(), second = focused();
  first->GetGameObject()->SetActive(false);
  EXPECT_FALSE(group->BlocksRaycasts);
  second->GetGameObject()->SetActive(false);
  EXPECT_TRUE(group->BlocksRaycasts);
  EXPECT_TRUE(EngineQuery::Ask());
}

}  // namespace
}  // namespace game
