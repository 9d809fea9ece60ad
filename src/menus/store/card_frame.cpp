/*
 * Supplies the building blocks of a card, which callers combine. Add turns an object into a
 * clickable vertical stack; the field and the words go below it as children, with the picture
 * inside the field and the tag with its price inside the words. The methods return the part they
 * create, so that the caller can fill it.
 */
#include "menus/store/card_frame.h"

#include "menus/items/item_ui.h"
#include "ui/building/box_layout.h"
#include "ui/building/clicked_controls.h"
#include "ui/building/control_look.h"
#include "ui/building/widget_tree.h"

namespace game {

void CardFrame::Add(GameObject& card) {
  BoxLayout::Stack(card, 0)->SetSpacing(0);
  UiSurface::Window(card);
  ClickedControls::Add<Button>(card);
  ControlLook::AddTo(card);
}

GameObject& CardFrame::AddField(GameObject& card) {
  return *Ui::Child(card, "Field", [](GameObject& field) {
    UiSurface::Control(field)->RaycastTarget = false;
    BoxLayout::KeepHeight(field, PictureSize);
    // Lets the field take up spare height in the card. KeepHeight comes first because this line
    // changes the LayoutElement that holds the height.
    field.GetComponent<LayoutElement>()->SetFlexibleHeight(1);
  });
}

Ref<SpriteByKeyImage> CardFrame::AddPicture(GameObject& field) {
  const Ref<SpriteByKeyImage> icon = Ui::Icon(field, "Icon");
  // The picture shrinks with the height of the field.
  const Ref<RectTransform> place = icon->GetComponent<RectTransform>();
  place->SetAnchorMin({0.5f, 0});
  place->SetAnchorMax({0.5f, 1});
  // The width is fixed, but the anchors span the field vertically, so the second number is
  // relative: the height is that of the field minus Gap::Inside.
  place->SetSizeDelta({PictureSize, -Gap::Inside});
  return icon;
}

void CardFrame::ShowPicture(SpriteByKeyImage& picture, std::string_view key) {
  picture.SetKey(key);
  // A key other than these two gets the text colour.
  picture.GetComponent<Image>()->SetColor(key == "gem"    ? UiSurface::Gems
                                          : key == "coin" ? UiSurface::Coins
                                                          : UiSurface::Text);
}

void CardFrame::PlaceAlong(RectTransform::Edge edge, GameObject& line) {
  Ui::Inset(line, Gap::Inside, Gap::Inside);
  // For the top or bottom edge this changes just the vertical placement, so the side insets from
  // the line above remain. The line is 24 high.
  line.GetComponent<RectTransform>()->SetInsetAndSizeFromParentEdge(edge, Gap::Small, 24);
}

GameObject& CardFrame::AddWords(GameObject& card) {
  return *Ui::Column(card, "Words", [](GameObject& words) { BoxLayout::Stack(words); });
}

GameObject& CardFrame::AddTag(GameObject& words) {
  return *Ui::Row(words, "Tag", [](GameObject& tag) {
    UiSurface::Control(tag)->RaycastTarget = false;
    BoxLayout::KeepHeight(tag, 48);
  });
}

Ref<Text> CardFrame::AddPrice(GameObject& tag, std::string_view name) {
  const Ref<Text> price = Ui::Heading(tag, name);
  price->SetAlignment(TextAnchor::MiddleCenter);
  price->SetLineBreaks(false);
  return price;
}

void CardFrame::AddSign(GameObject& line, std::string_view icon, const Color& color) {
  constexpr float size = 20;
  const Ref<SpriteByKeyImage> sign = WidgetTree::Sign(line, icon, icon, color);
  BoxLayout::KeepSize(*sign->GetGameObject(), {size, size});
}

Ref<Text> CardFrame::AddFact(GameObject& panel, std::string_view name, std::string_view caption) {
  // Filled inside the nested builder, which runs before Line returns, so the label can be handed
  // out below.
  Ref<Text> fact;
  ItemUi::Line(panel, name, [&](GameObject& line) {
    ItemUi::Caption(line, "Caption", caption)->SetColor(UiSurface::QuietText);
    fact = Ui::Label(line, "Text");
  });
  return fact;
}

Ref<Text> CardFrame::AddTime(GameObject& parent) {
  Ref<Text> time;
  Ui::Row(parent, "Clock", [&](GameObject& line) {
    BoxLayout::Line(line);
    AddSign(line, "clock", UiSurface::QuietText);
    time = Ui::Label(line, "Time");
    time->SetColor(UiSurface::QuietText);
    // Keeps a changing time on one line, so that the row does not grow in height.
    time->SetLineBreaks(false);
  });
  return time;
}

}  // namespace game
