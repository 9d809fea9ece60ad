#include "menus/store/card_frame.h"

#include "ui/building/box_layout.h"
#include "ui/looks/control_look.h"

namespace game {

void CardFrame::Add(GameObject& card) {
  BoxLayout::Stack(card);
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
    BoxLayout::KeepHeight(tag, 48);
  });
}

Ref<Text> CardFrame::AddPrice(GameObject& tag, std::string_view name) {
  const Ref<Text> price = Ui::Heading(tag, name);
  price->SetAlignment(TextAnchor::MiddleCenter);
  return price;
}

}  // namespace game
