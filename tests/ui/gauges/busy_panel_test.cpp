/*
 * Switches a panel to busy and back, and checks its alpha, its button and its spinner each time.
 */
#include "ui/gauges/busy_panel.h"

#include "menus/navigation/navigation_world.h"

namespace game {
namespace {

struct BusyPanels : testing::Test, NavigationWorld {};

TEST_F(BusyPanels, ABusyPanelIsGreyAndDisabled) {
  SetText("step", "Step");
  auto panel = Make<BusyPanel>([](auto& view, GameObject& object) {
    object.AddComponent<CanvasGroup>();
    object.AddComponent<Button>();
    view.Spinner = Ui::Add<Image>(object, "Spinner");
    view.Caption = Ui::Label(object, "Caption");
    view.CaptionKey = {"step"};
  });
  for (bool busy : {true, false}) {
    panel->SetBusy(busy);
    EXPECT_EQ(panel->GetComponent<CanvasGroup>()->Alpha, busy ? 0.6f : 1);
    EXPECT_EQ(panel->GetComponent<Button>()->Interactable(), !busy);
    EXPECT_EQ(IsShown(panel->Spinner), busy);
  }
  // The caption fits a step counted from 1 in a single byte: 255 + 1 wraps round to 0.
  panel->SetStep(255);
  EXPECT_EQ(TextOf("Caption"), "Step 0");
}

}  // namespace
}  // namespace game
