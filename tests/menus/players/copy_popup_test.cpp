/*
 * Checks the menu that copies the text of a label, whole or in parts. One test follows the path
 * from the menu event on a label to the text held by the popup; the other fills a popup directly
 * and reads the clipboard.
 */
#include "menus/players/copy_popup.h"

#include <gtest/gtest.h>

#include "menus/navigation/navigation_world.h"
#include "platform/machine/cursor.h"
#include "ui/building/ui_tree.h"
#include "ui/input/right_click.h"
#include "ui/tooltips/tooltip_prefab.h"

namespace game {
namespace {

struct CopyMenu : testing::Test, NavigationWorld {
  CopyMenu() : NavigationWorld({"CopyMenuSystem"}) {}
};

// The event goes to the entity of the label's object, and the popup made from the prefab must then
// hold "host:1".
TEST_F(CopyMenu, MenuOfALabelCopiesTheText) {
  BuildTooltip(*Ui::Child(*Canvas, "Tooltip"));
  auto source = Make<CopyMenuSource>([](CopyMenuSource& made, GameObject& object) {
    Ui::OwnEntity(object);
    made.Label = Ui::Label(object, "Address");
    made.Label->SetContent("host:1");
    made.PopupPrefab = GameObject::Prefab("CopyMenu", [](GameObject& menu) {
      Ui::Fill(menu);
      auto popup = menu.AddComponent<CopyPopup>();
      popup->FloatingTextPrefab = PointerPopup::FadingTextPrefab();
      popup->CopyAllButton = popup->CopyHeadButton = popup->CopyTailButton = Ui::AddButton(menu, "Copy");
    });
  });
  Send(EntryMenuEvent(), EntityOf(source->GetGameObject()));
  Frames(2);
  EXPECT_EQ(Object::FindObjectOfType<CopyPopup>()->Text, "host:1");
}

TEST_F(CopyMenu, ButtonsCopyThePartsBeforeAndAfterTheFirstColon) {
  BuildTooltip(*Ui::Child(*Canvas, "Tooltip"));
  // The popup sits below a hidden parent and is driven by direct calls, without the menu event.
  auto popup = Ui::Add<CopyPopup>(*Ui::Hidden(*Canvas, "Holder"), "Copy");
  popup->FloatingTextPrefab = PointerPopup::FadingTextPrefab();
  // The first colon splits the text, so "a:b:c" gives "a" and "b:c". In ":b" nothing stands before
  // the colon, and the head falls back to the whole text. Without a colon both parts are the whole
  // text.
  for (auto [text, head, tail] : {std::tuple{"a:b:c", "a", "b:c"}, {":b", ":b", "b"}, {"ab", "ab", "ab"}}) {
    popup->SetData(std::string(text));
    popup->CopyHead();
    EXPECT_EQ(*Clipboard::Text, head);
    popup->CopyTail();
    EXPECT_EQ(*Clipboard::Text, tail);
  }
}

}  // namespace
}  // namespace game
