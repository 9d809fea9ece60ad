/*
 * Builds the common frame of popups and windows out of components. MakeWindow lays the parts out
 * in a column, and FitHeight and ShareHeight then adjust that column, so both need the layout
 * group that MakeWindow adds.
 */
#include "ui/popups/popup_window.h"

#include "platform/ui/layout_element.h"
#include "platform/ui/layout_fitters.h"
#include "ui/text_input/form_keys.h"

namespace game {

Ref<Animator> MakePopup(GameObject& object) {
  Ui::Fill(object);
  // Deactivated before the animator is added, so the popup starts out closed.
  object.SetActive(false);
  object.AddComponent<Image>()->SetColor(UiSurface::Shade);
  object.AddComponent<CanvasGroup>();
  return object.AddComponent<Animator>();
}

static Ref<Image> AddBackground(GameObject& window, std::string_view name, const Color& color) {
  const auto picture = Ui::Add<Image>(window, name);
  picture->SetColor(color);
  // Without this the column would treat the background as one of its rows.
  picture->GetGameObject()->AddComponent<LayoutElement>()->SetIgnoreLayout(true);
  return picture;
}

void MakeWindow(GameObject& object) {
  constexpr float beyondEveryScreen = 8000;
  // The shade is far larger than the window so that it also covers what lies around it. It is
  // added before the surface, and later siblings are drawn on top, so the window itself isn't
  // dimmed.
  AddBackground(object, "Shade", UiSurface::Shade)->GetRectTransform()->SetSizeDelta(Vector2::One * beyondEveryScreen);
  AddBackground(object, "Surface", UiSurface::Surface);
  constexpr int inside = static_cast<int>(Gap::Groups);
  const auto column = object.AddComponent<VerticalLayoutGroup>();
  column->SetPadding({inside, inside, inside, inside});
  column->SetSpacing(Gap::Small);
  object.AddComponent<TabNavigation>();
}

void FitHeight(GameObject& window) {
  window.GetComponent<VerticalLayoutGroup>()->SetChildForceExpandHeight(false);
  window.AddComponent<ContentSizeFitter>()->SetVerticalFit(FitMode::PreferredSize);
}

constexpr float ButtonHeight = 44;

// Call this after the parts have been added, since it only visits existing children. In a column
// with two buttons and two other parts, the buttons prefer 44 each and the others split the
// remaining height with equal weight.
void ShareHeight(GameObject& column) {
  column.GetComponent<VerticalLayoutGroup>()->SetChildForceExpandHeight(false);
  for (int i = 0; i < column.GetTransform()->ChildCount(); ++i) {
    GameObject& part = *column.GetTransform()->GetChild(i)->GetGameObject();
    // A part with its own layout element keeps its settings. This also leaves out the two
    // backgrounds.
    if (part.GetComponent<LayoutElement>()) continue;
    const auto size = part.AddComponent<LayoutElement>();
    part.GetComponent<Button>() ? size->SetPreferredHeight(ButtonHeight) : size->SetFlexibleHeight(1);
  }
}

}  // namespace game
