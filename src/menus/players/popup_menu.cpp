/*
 * Lays out popup menus as a framed column of rows with one fixed height. Make prepares the panel,
 * AddEntry and AddNote add rows, and Fit sets the parent's height from the rows that are active,
 * so it has to run again after rows are added, shown or hidden.
 */
#include "menus/players/popup_menu.h"

#include "platform/ui/button.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/layout_element.h"
#include "platform/ui/linear_layout_group.h"
#include "ui/building/ui_tree.h"
#include "ui/buttons/button_look.h"
#include "ui/looks/ui_surface.h"

namespace game {

static constexpr int FrameWidth = 2;

void PopupMenu::Make(GameObject& object) {
  const Ref<RectTransform> area = Ui::Fill(object);  // as high as the parent object
  area->SetAnchorMax({0, 1});
  area->SetPivot({0, 0.5f});
  // Both anchors lie on the parent's left edge, from bottom to top, so the panel is Width wide and
  // the 0 adds nothing to the parent's height.
  area->SetSizeDelta({Width, 0});
  object.AddComponent<CanvasGroup>();
  UiSurface::Control(object);
  object.AddComponent<VerticalLayoutGroup>()->SetPadding({FrameWidth, FrameWidth, FrameWidth, FrameWidth});
  UiSurface::Frame(object, UiSurface::QuietText, FrameWidth);
}

void PopupMenu::Fit(const Component& menu) {
  float height = 2 * FrameWidth;
  for (int i = 0; i < menu.GetTransform()->ChildCount(); ++i) {
    const Ref<GameObject> part = menu.GetTransform()->GetChild(i)->GetGameObject();
    // Three active rows give 2 * 2 + 3 * EntryHeight. Each active child needs a LayoutElement; a
    // part that ignores the layout takes up no row.
    if (part->ActiveSelf() && !part->GetComponent<LayoutElement>()->IgnoreLayout()) height += EntryHeight;
  }
  const auto panel = menu.GetTransform()->Parent()->GetComponent<RectTransform>();
  panel->SetSizeDelta({panel->SizeDelta().X, height});
}

Ref<Button> PopupMenu::AddEntry(GameObject& menu, std::string_view name, std::string_view key, std::string_view icon) {
  const Ref<Button> entry = ButtonLook::WithIcon(Ui::AddButton(menu, name, key), icon);
  entry->GetComponent<HorizontalLayoutGroup>()->SetChildAlignment(TextAnchor::MiddleLeft);
  entry->GetComponent<LayoutElement>()->SetPreferredHeight(EntryHeight);
  return entry;
}

Ref<GameObject> PopupMenu::AddNote(GameObject& menu, std::string_view name, std::string_view key) {
  return Ui::Row(menu, name, [&](GameObject& row) {
    constexpr int inside = static_cast<int>(Gap::Inside);
    row.GetComponent<HorizontalLayoutGroup>()->SetPadding({inside, inside, 0, 0});
    row.AddComponent<LayoutElement>()->SetPreferredHeight(EntryHeight);
    Ui::Label(row, "Text", key)->SetColor(UiSurface::QuietText);
  });
}

}  // namespace game
