#include "extras/ui/animation/animated_focus_panel.h"

#include "ui/animation/clips.h"
#include "ui/building/ui_ext.h"
#include "ui/widget_world.h"

namespace game {
namespace {

TEST(AnimatedFocusPanel, SelectsItsControlAsSoonAsTheControlIsActive) {
  WidgetWorld world;
  auto panel = world.Make<AnimatedFocusPanel>([](auto& made, GameObject& object) {
    object.AddComponent<Animator>();
    made.OpenFocus = Ui::Hidden(object, "Open")->AddComponent<Button>();
  });
  for (bool hidesAgain : {true, false}) {
    UiExt::SetActive(panel->OpenFocus, false);
    panel->Show();
    world.Frames(3);
    if (hidesAgain) panel->Hide();
    UiExt::SetActive(panel->OpenFocus, true);
    world.Frame();
    EXPECT_EQ(panel->GetComponent<Animator>()->GetBool(ShownFlag), !hidesAgain);
    EXPECT_EQ(static_cast<bool>(EventSystem::Current()->CurrentSelectedGameObject()), !hidesAgain);
  }
}

}  // namespace
}  // namespace game
