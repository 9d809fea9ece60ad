#include "menus/players/popup_menu.h"

#include "platform/ui/button.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/layout_element.h"
#include "platform/ui/linear_layout_group.h"
#include "ui/building/ui_tree.h"
#include "ui/buttons/button_look.h"
#include "ui/looks/ui_surface.h"

namespace game {

void PopupMenu::Make(GameObject& object) {
  object.AddComponent<CanvasGroup>();
  UiSurface::Control(object);
  object.AddComponent<VerticalLayoutGroup>()->SetPadding({2, 2, 2, 2});  // inside of its frame
  UiSurface::Frame(object, UiSurface::QuietText);
}

Ref<Button> PopupMenu::AddEntry(GameObject& menu, std::string_view name, std::string_view key, std::string_view icon) {
  const Ref<Button> entry = ButtonLook::WithIcon(Ui::AddButton(menu, name, key), icon);
  entry->GetComponent<HorizontalLayoutGroup>()->SetChildAlignment(TextAnchor::MiddleLeft);
  const auto size = entry->GetComponent<LayoutElement>();
  size->SetPreferredHeight(56);
  size->SetMinWidth(308);
  return entry;
}

Ref<GameObject> PopupMenu::AddNote(GameObject& menu, std::string_view name, std::string_view key) {
  return Ui::Row(menu, name, [&](GameObject& row) {
    constexpr int inside = static_cast<int>(Gap::Inside);
    row.GetComponent<HorizontalLayoutGroup>()->SetPadding({inside, inside, 0, 0});
    row.AddComponent<LayoutElement>()->SetPreferredHeight(56);
    Ui::Label(row, "Text", key)->SetColor(UiSurface::QuietText);
  });
}

}  // namespace game
