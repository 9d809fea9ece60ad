
/*
 * Checks two kinds of notices: one that fills its template from a component on an entity, and a
 * text popup that can be closed in two ways.
 */
#include "menus/navigation/navigation_world.h"
#include "ui/building/ui_tree.h"
#include "ui/popups/text_popup.h"
#include "ui/popups/value_notices.h"

namespace game {
namespace {

class MenuNotices : public testing::Test, protected NavigationWorld {
 protected:
  MenuNotices() : NavigationWorld({"ColouredValueNoticeSystem"}) {}
};

TEST_F(MenuNotices, NoticesShowTheirValueInGreen) {
  Make<ColouredValueNotice>([](auto& notice, GameObject& object) {
    Ui::OwnEntity(object);
    notice.Label = Ui::Label(object, "Notice");
    notice.Template = "{value}, {value}";
  });
  // The value reaches the label through an entity that carries it, and both places in the template
  // are filled.
  With(Of<NoticeValueComponent>("a@b"));
  EXPECT_EQ(TextOf("Notice"), "<color=#00FF00>a@b</color>, <color=#00FF00>a@b</color>");
}

TEST_F(MenuNotices, TheButtonAndTheEscapeKeyCloseATextPopup) {
  auto popup = Spawn(TextPopupPrefab())->GetComponent<TextPopupView>();
  Ui::OwnEntity(*popup->GetGameObject());
  // The same popup is used in both rounds, first closed by the button and then by Escape, so it
  // must also open again after a close.
  for (bool byKey : {false, true}) {
    popup->ShowText("Sold out");
    // Half a second gives the popup time to appear, and later to disappear, before it is checked.
    Pass(0.5f);
    EXPECT_EQ(TextOf("TextPopup/Text"), "Sold out");
    byKey ? TapKey(KeyCode::Escape) : Push("Close");
    Pass(0.5f);
    EXPECT_FALSE(IsShown(popup));
  }
  EXPECT_EQ(Count("TextPopupClosedEvent"), 2);
}

}  // namespace
}  // namespace game
