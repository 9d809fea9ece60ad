#include "menus/store/card_frame.h"

#include "platform/ui/linear_layout_group.h"
#include "ui/looks/control_look.h"
#include "ui/looks/ui_surface.h"

namespace game {

void CardFrame::Add(GameObject& card) {
  constexpr int inside = static_cast<int>(Gap::Inside);
  const Ref<VerticalLayoutGroup> column = card.AddComponent<VerticalLayoutGroup>();
  column->SetPadding({inside, inside, inside, inside});
  column->SetSpacing(Gap::Small);
  column->SetChildForceExpandHeight(false);
  UiSurface::Window(card);
  card.AddComponent<Button>();
  ControlLook::AddTo(card);
}

Ref<SpriteByKeyImage> CardFrame::AddPicture(GameObject& card) {
  const Ref<SpriteByKeyImage> icon = Ui::Icon(card, "Icon");
  const Ref<LayoutElement> room = icon->GetGameObject()->AddComponent<LayoutElement>();
  room->SetPreferredHeight(64);
  room->SetFlexibleHeight(1);
  return icon;
}

GameObject& CardFrame::AddTag(GameObject& card) {
  return *Ui::Row(card, "Tag", [](GameObject& tag) {
    UiSurface::Control(tag);
    const Ref<LayoutElement> room = tag.AddComponent<LayoutElement>();
    room->SetMinHeight(48);
    room->SetPreferredHeight(48);
    room->SetFlexibleHeight(0);
  });
}

Ref<Text> CardFrame::AddPrice(GameObject& tag, std::string_view name) {
  const Ref<Text> price = Ui::Heading(tag, name);
  price->SetAlignment(TextAnchor::MiddleCenter);
  return price;
}

}  // namespace game
