/*
 * Checks that a shown notice reacts to the menu's back action and that closing it gives up this
 * action only while the notice itself holds it.
 */
#include "ui/popups/notice_popup.h"

#include "ui/menu/back_override.h"
#include "ui/widget_world.h"

namespace game {
namespace {

TEST(NoticePopup, ClosingReleasesOnlyItsOwnBackAction) {
  WidgetWorld world;
  auto notice = world.Make<NoticePopup>([](auto& made, GameObject& object) {
    object.AddComponent<Animator>();
    made.Detail = Ui::Label(object, "Detail");
  });
  notice->Show(false);
  EXPECT_FALSE(IsShown(notice->Detail));
  world.Menu->Back();
  EXPECT_FALSE(IsShown(notice));
  EXPECT_FALSE(BackOverride::IsTaken());

  notice->Show(true);
  // The empty action takes over the hold, so the Hide below must leave it alone.
  BackOverride::Take(world.Menu, [] {});
  notice->Hide();
  EXPECT_TRUE(BackOverride::IsTaken());
}

}  // namespace
}  // namespace game
