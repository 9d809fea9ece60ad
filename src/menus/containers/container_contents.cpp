/*
 * Sorts and shows the items that a container can give, and builds the rows for them. The list
 * takes a container, orders a copy of its contents and hands the items to an option list, whose
 * cards read their captions from the list above them in the object tree. A card therefore needs
 * such a list as a parent, with its container set before the card receives an item. A click on a
 * card can ask for a preview and decides whether the paint hint is visible. A separate small row
 * shows one item by its id.
 */
#include "menus/containers/container_contents.h"

#include "content/pictures/sprite_by_key_image.h"
#include "framework/engine/event_dispatch.h"
#include "menus/containers/container_screen.h"
#include "menus/items/item_highlight.h"
#include "menus/items/item_model_provider.h"
#include "menus/items/item_ui.h"
#include "platform/ui/ui.h"
#include "ui/building/box_layout.h"
#include "ui/building/ui_area.h"
#include "ui/dropdowns/option_list.h"
#include "ui/looks/ui_surface.h"
#include "ui/tooltips/tooltip.h"

namespace game {

namespace {

constexpr Vector2 PlainPictureSize{480, 480};  // for items whose category has no size of its own

// Gives null if the box holds anything else, so callers need just a null check.
std::shared_ptr<ItemViewModel> ItemIn(const Boxed& option) {
  return option.Is<std::shared_ptr<ItemViewModel>>() ? option.As<std::shared_ptr<ItemViewModel>>() : nullptr;
}

// A null item is allowed: the cast then yields null and the answer is false.
bool IsPaint(const ItemViewModel* item) {
  auto* linked = dynamic_cast<const LinkedItemViewModel*>(item);
  return linked && linked->CategoryIndex == LinkedItemViewModel::Paint;
}

Ref<GameObject> CardPrefab() {
  return GameObject::Prefab("ContentItemCard", [](GameObject& object) {
    Ui::Fill(object);
    // An invisible image that receives the pointer for the tooltip.
    object.AddComponent<Image>()->SetColor(Color::Clear);
    object.AddComponent<TooltipSource>();
    auto card = object.AddComponent<ContentItemCard>();
    // The picture is scaled down, because its icon has the size of a large picture.
    const Ref<GameObject> picture = Ui::Child(object, "Picture");
    Ui::Place(*picture, {0, 0.5f}, {48, 0}, {});
    // At a scale of 0.1, a picture of 480 units takes up 48. Centred at 48, it covers 24 to 72,
    // and the text line starts after it at 88.
    picture->GetTransform()->SetLocalScale(Vector3::One * 0.1f);
    card->Icon = Ui::Icon(*picture, "Icon");
    Ui::Place(*card->Icon->GetGameObject(), {0.5f, 0.5f}, {}, PlainPictureSize);
    Ui::Row(object, "Line", [&](GameObject& line) {
      Ui::Inset(line, 88, Gap::Inside);
      BoxLayout::Line(line);
      card->NameText = Ui::Label(line, "Name");
      BoxLayout::TakeRest(*card->NameText->GetGameObject());
      card->OwnedMark = Ui::Label(line, "Owned", "items.owned")->GetGameObject();
    });
  });
}

}  // namespace

int ContentOrder::Compare(const ItemViewModel* a, const ItemViewModel* b) {
  // A missing `a` gives 1 - 0 = 1 and goes after `b`; two missing items give 0 and count as equal.
  if (!a || !b) return !a - !b;
  if (a->TierValue() != b->TierValue()) return a->TierValue() < b->TierValue() ? -1 : 1;
  const int first = ItemViewModel::KindRank(*a), second = ItemViewModel::KindRank(*b);
  if (first != second) return first - second;
  // Two items of the same ranked kind count as equal here; the detailed comparison decides just
  // within the rank for other kinds.
  return first == ItemViewModel::OtherKindRank ? ItemViewModel::CompareDetailed(*a, *b) : 0;
}

void ContainerContentsList::Show(std::shared_ptr<ContainerItemViewModel> container, bool selectFirst) {
  Container = std::move(container);
  Options->Clear();
  for (auto& card : GetComponentsInChildren<ContentItemCard>(true))
    card->Item = nullptr;  // makes the card refresh, because its caption depends on the container
  // The sort works on a copy, so the container keeps its own order.
  ItemList contents = Container->Contents;
  SafeSort(contents, [](auto& a, auto& b) { return ContentOrder::Compare(a.get(), b.get()); });
  if (selectFirst && !contents.empty()) {
    Options->AddRangeAndSelect(contents, contents.front());
    contents.front()->QueryServiceForItem();
  } else {
    Options->AddRange(contents);
  }
  CaptionText->SetContent(Container->Description(Container->Market().Id()));
  // 1 is the top. Without this, a new container would appear at the scroll position of the
  // previous one.
  GetComponentInChildren<ScrollRect>(true)->SetVerticalNormalizedPosition(1);
}

void ContainerContentsList::RefreshHint() { HintObject->SetActive(IsPaint(ItemIn(Options->Selected()).get())); }

Ref<ContainerContentsList> BuildContainerContentsList(GameObject& object) {
  auto list = object.AddComponent<ContainerContentsList>();
  UiArea rest;
  const UiArea head = rest.CutTop(40), foot = rest.CutBottom(32);
  head.Place(*Ui::Heading(object, "Title", "items.containers.inside")->GetGameObject());
  list->CaptionText = Ui::Label(object, "Caption");
  list->CaptionText->SetAlignment(TextAnchor::MiddleRight);
  head.Place(*list->CaptionText->GetGameObject());
  list->HintObject = Ui::Label(object, "Hint", "items.containers.paint_hint")->GetGameObject();
  foot.Place(*list->HintObject);
  list->Options = ItemUi::List(rest.Add(object, "List"), CardPrefab());
  return list;
}

void ContentItemCard::SetItem(const Boxed& item) {
  auto shown = ItemIn(item);
  // The same item again changes nothing, which is why `Show` clears the cards first. A null item
  // leaves the old look on the card.
  if (std::exchange(Item, shown) == shown || !Item) return;
  ShowName();
  RefreshOwned();
  Icon->SetKey(Item->IconKey);
  auto* linked = dynamic_cast<LinkedItemViewModel*>(Item.get());
  if (linked && !dynamic_cast<KindFiveItemViewModel*>(linked)) return ItemUi::SizePicture(Icon, linked->CategoryIndex);
  Icon->GetComponent<RectTransform>()->SetAnchoredPosition({0, 0});  // the row may have shown an item of another size
  Icon->GetComponent<RectTransform>()->SetSizeDelta(PlainPictureSize);
}

void ContentItemCard::ShowName() {
  const auto market = Item->MarketEntity();
  const std::string category = ItemTextFormat::CategoryName(market.get());
  const std::string caption =
      market ? GetComponentInParent<ContainerContentsList>()->Container->ContentCaption(market->Id()) : "";
  // The container's caption is used just for an item without a category. With the caption "Gift"
  // and the category "Paint", the card shows the item's own name within "Paint"; with an empty
  // category it shows "Gift".
  NameText->SetContent(caption.empty() || !category.empty()
                           ? ItemTextFormat::InCategory(category, ItemTextFormat::DisplayName(*Item))
                           : caption);
  NameText->SetColor(GradeColors::ForGrade(Item->TierValue()));
  GetComponentInParent<TooltipSource>()->Text = ItemTextFormat::NameWithGrade(*Item, true, Grades.Texts());
}

void ContentItemCard::RefreshOwned() {
  if (Item) OwnedMark->SetActive(Item->OwnedItem != nullptr);
}

void ContentItemCard::OnClick() {
  if (!Item) return;
  // The hint belongs to the opened contents view; outside it, a click hides the hint even for a
  // paint.
  GetComponentInParent<ContainerContentsList>()->HintObject->SetActive(
      IsPaint(Item.get()) && GetComponentInParent<ItemGridScreen>()->ContentsShown);
  if (dynamic_cast<LinkedItemViewModel*>(Item.get())) {
    PreviewKindEvent preview;
    // Without this component on the market entity, the event goes out with its default kind.
    if (auto* kind = Item->Market().TryGetComponentOf<PreviewKindComponent>()) preview.Kind = kind->Kind;
    EventDispatch::Schedule(preview);
  }
  Item->QueryServiceForItem();
}

Ref<ItemNameRow> ItemNameRow::Build(GameObject& object) {
  auto row = object.AddComponent<ItemNameRow>();
  // Stays hidden until `ShowById` finds an item.
  row->ShownObject = Ui::Hidden(object, "Item", [&](GameObject& item) {
    row->Icon = Ui::Icon(item, "Icon");
    row->NameText = Ui::Label(item, "Name");
    Ui::Span(*row->Icon->GetGameObject(), {0, 0.1f}, {0.25f, 0.9f});
    Ui::Span(*row->NameText->GetGameObject(), {0.3f, 0}, {1, 1});
  });
  return row;
}

void ItemNameRow::ShowById(EntityId marketItem) {
  const auto item = Registry->GetOrCreate(marketItem);
  // An id without an item hides the row; the old picture and name remain in it unseen.
  ShownObject->SetActive(item != nullptr);
  if (!item) return;
  Icon->SetKey(item->IconKey);
  ItemUi::SetCapitals(NameText, item->Name());
}

}  // namespace game
