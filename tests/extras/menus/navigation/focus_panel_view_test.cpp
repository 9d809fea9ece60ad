#include "extras/menus/navigation/focus_panel_view.h"

#include "menus/navigation/navigation_world.h"

namespace game {
namespace {

class FocusPanels : public testing::Test, protected NavigationWorld {};

TEST_F(FocusPanels, TheFirstFieldIsSelectedInALaterFrame) {
  auto panel =
      Make<FocusPanelView>([](auto& view, GameObject& object) { view.FirstField = Ui::AddButton(object, "Field"); });
  panel->FocusFirstField();
  EXPECT_FALSE(EventSystem::Current()->CurrentSelectedGameObject());
  Frames(2);
  EXPECT_EQ(EventSystem::Current()->CurrentSelectedGameObject(), Shown("Field"));
}

}  // namespace
}  // namespace game
