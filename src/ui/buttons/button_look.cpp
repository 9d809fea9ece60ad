/*
 * Turns objects into buttons and restyles finished buttons as tabs, buttons with an icon in front
 * or buttons with an icon alone. The functions change the button in place and expect the parts
 * they look up: a ControlLook, a Text among the children and, depending on the function, an Image
 * or a LayoutElement. Tab and WithIcon share LineUp and can be combined in either order.
 */
#include "ui/buttons/button_look.h"

#include "content/pictures/sprite_by_key_image.h"
#include "platform/ui/button.h"
#include "platform/ui/layout_element.h"
#include "platform/ui/linear_layout_group.h"
#include "ui/building/clicked_controls.h"
#include "ui/building/component_util.h"
#include "ui/building/control_look.h"
#include "ui/building/ui_tree.h"
#include "ui/looks/ui_surface.h"
#include "ui/tooltips/tooltip.h"

namespace game {
namespace {

constexpr float IconSize = 24, IconOnlyWidth = 56;

/// Places icon and text of the button next to each other. The button becomes as wide as both.
void LineUp(const Ref<Button>& button, int space) {
  // Reuses a row that is already there, so a later call just replaces its settings.
  const auto row = ComponentUtil::GetOrAddOn<HorizontalLayoutGroup>(button);
  row->SetPadding({space, space, 0, 0});
  row->SetSpacing(Gap::Small);
  row->SetChildForceExpandWidth(false);
  row->SetChildAlignment(TextAnchor::MiddleCenter);
  button->GetComponentInChildren<Text>(true)->SetLineBreaks(false);
}

Ref<GameObject> AddIcon(const Ref<Button>& button, std::string_view key) {
  const Ref<SpriteByKeyImage> icon = Ui::Icon(*button->GetGameObject(), "Icon");
  icon->Key = key;
  const auto picture = icon->GetComponent<Image>();
  picture->SetColor(UiSurface::Text);
  // Puts the picture on the same list as the button's words, so that ControlLook can treat them
  // alike.
  button->GetComponent<ControlLook>()->Words.push_back(picture);
  return icon->GetGameObject();
}

}  // namespace

Ref<Button> ButtonLook::Make(GameObject& object) {
  UiSurface::Control(object);
  ControlLook::AddTo(object);
  return ClickedControls::Add<Button>(object);
}

Ref<GameObject> ButtonLook::AddTabRow(GameObject& parent, std::string_view name) {
  using Edge = RectTransform::Edge;
  return Ui::Row(parent, name, [](GameObject& tabs) {
    tabs.GetComponent<RectTransform>()->SetInsetAndSizeFromParentEdge(Edge::Top, 0, TabHeight);
    const auto row = tabs.GetComponent<HorizontalLayoutGroup>();
    row->SetPadding({static_cast<int>(Gap::Small), 0, 0, 0});
    row->SetChildForceExpandWidth(false);
    const Ref<Image> line = Ui::Picture(tabs, "Line");
    line->SetColor(UiSurface::Line);
    line->GetRectTransform()->SetInsetAndSizeFromParentEdge(Edge::Bottom, 0, 2);
    // Without this the row would place the line beside the tabs, as if it were one of them.
    line->GetGameObject()->AddComponent<LayoutElement>()->SetIgnoreLayout(true);
  });
}

Ref<Button> ButtonLook::Tab(const Ref<Button>& button, std::vector<Ref<GameObject>> pages) {
  LineUp(button, static_cast<int>(Gap::Groups));
  // Hides the button's own background but keeps the Image.
  button->GetComponent<Image>()->SetColor(Color::Clear);
  const auto look = button->GetComponent<ControlLook>();
  look->IsTab = true;
  look->Pages = std::move(pages);
  return button;
}

Ref<Button> ButtonLook::WithIcon(const Ref<Button>& button, std::string_view icon) {
  const Ref<GameObject> picture = AddIcon(button, icon);
  // The row places children in sibling order, so the icon has to come first to stand before the
  // text.
  picture->GetTransform()->SetAsFirstSibling();
  picture->AddComponent<LayoutElement>()->SetPreferredWidth(IconSize);
  // A button that already has a row, such as a tab, keeps its wider or narrower padding.
  if (!button->GetComponent<HorizontalLayoutGroup>()) LineUp(button, static_cast<int>(Gap::Inside));
  return button;
}

Ref<Button> ButtonLook::IconOnly(const Ref<Button>& button, std::string_view icon) {
  const Ref<GameObject> picture = AddIcon(button, icon);
  // Keeps a layout group on the button from moving the icon out of the centre. The width of 56
  // leaves (56 - 24) / 2 = 16 on each side.
  picture->AddComponent<LayoutElement>()->SetIgnoreLayout(true);
  Ui::Place(*picture, {0.5f, 0.5f}, {}, {IconSize, IconSize});
  button->GetComponent<LayoutElement>()->SetPreferredWidth(IconOnlyWidth);
  const Ref<Text> words = button->GetComponentInChildren<Text>(true);
  if (const auto caption = words->GetComponent<Caption>())
    button->GetGameObject()->AddComponent<TooltipSource>()->Key = caption->Key;
  // The text is hidden, not destroyed, so searches that include inactive children still find it. A
  // text without a Caption gives no tooltip.
  words->GetGameObject()->SetActive(false);
  return button;
}

}  // namespace game
