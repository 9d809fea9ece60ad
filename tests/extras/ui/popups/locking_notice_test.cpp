/*
 * Shows a notice over a menu screen and tries to go back before and after closing it.
 */
#include "extras/ui/popups/locking_notice.h"

#include "ui/menu/screen_state.h"
#include "ui/widget_world.h"

namespace game {
namespace {

TEST(LockingNotice, HoldsTheBackActionUntilItsButtonIsClicked) {
  WidgetWorld world;
  auto notice = world.Make<LockingNotice>([](auto& made, GameObject& object) {
    object.AddComponent<Animator>();
    made.Text = Ui::Label(object, "Text");
    made.CloseButton = Ui::AddButton(object, "Close");
  });
  world.Menu->GoHome();
  // Back needs an earlier screen to return to, or the blocked attempt would look the same as an
  // allowed one.
  world.Menu->GoToState(ScreenState::RoomList, true);
  notice->Show();
  world.Menu->Back();
  EXPECT_EQ(world.Menu->State(), ScreenState::RoomList);
  world.ClickOn(notice->CloseButton);
  world.Menu->Back();
  EXPECT_EQ(world.Menu->State(), ScreenState::Home);
}

}  // namespace
}  // namespace game
