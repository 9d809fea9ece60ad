/*
 * Shows one linked item as a list row with its picture, name, price or count, and whether it is
 * mounted. Data arrives through `SetData`, which passes it to `Show`; that stores the item in
 * `Current` first, because the helper methods read it from there. The same item can be shown again
 * to refresh it, and then only the parts that may have changed are updated. The prefab builds the
 * row and its animation, whose states follow the two flags set in `SetActiveState`.
 * `ItemListHeader` is the dropdown side: it fills a list of items and keeps the chosen name in its
 * label.
 */
#include "menus/garage/item_details_panel.h"

#include "content/pictures/sprite_by_key_image.h"
#include "framework/nodes/part_of.h"
#include "menus/items/item_price_view.h"
#include "menus/items/item_ui.h"
#include "model/items/item_components.h"
#include "platform/animation/animator.h"
#include "platform/ui/image.h"
#include "platform/ui/linear_layout_group.h"
#include "ui/building/box_layout.h"
#include "ui/building/ui_ext.h"
#include "ui/looks/ui_surface.h"
#include "ui/tooltips/tooltip.h"

namespace game {

// The cast gives null for an item that isn't a linked one, and `Show` then throws.
void ItemDetailsPanel::SetData(const Boxed& data) {
  Show(std::dynamic_pointer_cast<LinkedItemViewModel>(data.As<std::shared_ptr<ItemViewModel>>()));
}

void ItemDetailsPanel::Show(const std::shared_ptr<LinkedItemViewModel>& item) {
  if (!item) ThrowNullReference("item");
  // Stores the new item and compares it with the previous one in one step. Showing A after A gives
  // false, so the picture is left alone and only the counts and the mounted state are brought up
  // to date.
  const bool isAnother = std::exchange(Current, item) != item;
  // True once a pending purchase has turned into an owned item. Clearing the flag makes the name
  // refresh for the purchase happen once, not on every later call.
  const bool wasBought = item->PurchasePending && item->OwnedItem;
  if (wasBought) item->PurchasePending = false;
  if (isAnother || wasBought) RefreshName();
  UpdateCounts(ParentLevel(*item));
  SetActiveState(isAnother);
  if (!isAnother) return;
  Picture->SetKey(item->IconKey);
  ItemUi::SizePicture(Picture, item->CategoryIndex);
}

void ItemDetailsPanel::RefreshName() {
  NameText->SetContent(Current->Name());
  NameText->SetColor(GradeColors::ForGrade(Current->TierValue()));
  // The tooltip is optional: without a `TooltipSource` only the label is updated.
  if (auto tooltip = GetComponentInParent<TooltipSource>())
    tooltip->Text = ItemTextFormat::NameWithGrade(*Current, false, Grades.Texts());
}

// Gives 0 if the item has no parent or the player doesn't own the parent, so a `LevelComponent` is
// only read from an owned entity.
int ItemDetailsPanel::ParentLevel(const LinkedItemViewModel& item) {
  auto parent = item.Parent();
  return parent && parent->OwnedItem ? PartOf<LevelComponent>(*parent->OwnedItem).Level : 0;
}

void ItemDetailsPanel::UpdateCounts(int parentLevel) {
  // Has to come first, because the next line tells from the active state of the price object
  // whether the item is for sale.
  PriceView->Show(*Current);
  const bool isForSale = PriceView->GetGameObject()->ActiveSelf();
  // At most one of price, container marker and count is visible. A price rules out the other two,
  // and the marker rules out the count: an unowned, always listed item without a price shows only
  // the marker.
  const bool isInContainers = !isForSale && !Current->OwnedItem && Current->IsAlwaysListed();
  const bool isCounted = !isForSale && Current->IsCountable();
  UiExt::SetActive(MarkerObject, isInContainers);
  // The count is also hidden once the parent's level has reached it: with a count of 5 it shows at
  // parent level 4, but not at level 5.
  UiExt::SetActive(CountText, isCounted && !isInContainers && parentLevel < Current->StackCount());
  std::string text = isCounted ? FormatText(CountTemplate.Text(), Current->StackCount()) : "";
  if (isCounted && Current->CategoryIndex == LinkedItemViewModel::Paint && Current->Parent())
    text += FormatText("\n({0})", Current->Parent()->Name());
  // Set even when the text is empty, so that a row reused for another item doesn't keep the
  // earlier count.
  CountText->SetContent(text);
}

void ItemDetailsPanel::SetActiveState(bool isAnotherItem) {
  Ref<Animator> animator = GetComponent<Animator>();
  const bool isMounted = Current->IsFlaggedOwned();
  // Leaves both flags alone if the mounted state is the same as before, so nothing replays and no
  // event is sent on a plain refresh.
  if (animator->GetBool(ActiveFlag) == isMounted) return;
  // Tells the clips why the state flipped: true selects "Another", which shows the word at once,
  // and false selects "Mounted", which fades its colour.
  animator->SetBool(ChangedFlag, isAnotherItem);
  animator->SetBool(ActiveFlag, isMounted);
  if (Current->OwnedItem && Current->HasMarkerEither()) SendUpwards(MarkedItemChanged{Current});
}

void ItemDetailsPanel::RequestDetails() {
  if (!Current->HasMarkerEither()) Current->QueryServiceForItem();
}

/// Animates the word "Mounted" when the player mounts the shown item. When the row shows another item, the word appears
/// without an animation.
static Controller MountedClips() {
  constexpr std::string_view word = "Line/Mounted";
  // Captures by value, because the returned function is called after `MountedClips` has ended and
  // a reference to `from` would dangle. When `from` is already `UiSurface::Own`, the blend gives
  // that same colour at every `t`, so no fade is seen.
  const auto paint = [=](const Color& from) {
    return [=](GameObject& row, float t) {
      row.GetTransform()->Find(word)->GetComponent<Text>()->SetColor(Color::Lerp(from, UiSurface::Own, t));
    };
  };
  Controller clips = ItemUi::SwitchClips(ItemDetailsPanel::ActiveFlag, word);
  clips.Layer("Change");
  clips.State("Passive").Unless(ItemDetailsPanel::ActiveFlag);
  clips.State("Another").When(ItemDetailsPanel::ChangedFlag).Write(paint(UiSurface::Own));
  clips.State("Mounted", 0.5f).Unless(ItemDetailsPanel::ChangedFlag).Write(paint(UiSurface::Text));
  return clips;
}

Ref<GameObject> ItemDetailsPanelPrefab() {
  return GameObject::Prefab("ItemRow", [](GameObject& object) {
    Ui::Fill(object);
    object.AddComponent<Image>()->SetColor(Color::Clear);  // invisible; receives the pointer for the tooltip
    object.AddComponent<TooltipSource>();
    auto panel = object.AddComponent<ItemDetailsPanel>();
    object.AddComponent<Animator>()->Controller = MountedClips();
    Ui::Child(object, "Frame", [&](GameObject& frame) {  // scaled down, because `SizePicture` sets large sizes
      constexpr float scale = 0.2f;
      Ui::Place(frame, {0, 0.5f}, {48, 0}, {});
      frame.GetTransform()->SetLocalScale({scale, scale, 1});
      panel->Picture = Ui::Icon(frame, "Picture");
      Ui::Place(*panel->Picture->GetGameObject(), {0.5f, 0.5f}, {}, {});
    });
    Ui::Row(object, "Line", [&](GameObject& line) {
      Ui::Inset(line, 96, Gap::Inside);
      line.GetComponent<HorizontalLayoutGroup>()->SetChildForceExpandWidth(false);
      panel->NameText = Ui::Label(line, "Name");
      BoxLayout::TakeRest(*panel->NameText->GetGameObject());
      // This name and that of the row, "Line", form the path "Line/Mounted" that `MountedClips`
      // looks up; renaming either one breaks the animation.
      Ui::Label(line, "Mounted", "items.mounted")->SetColor(UiSurface::Own);
      panel->MarkerObject = Ui::Label(line, "InContainers", "items.in_containers");
      panel->CountText = Ui::Label(line, "Count");
      // Both prices sit under the object that holds the `ItemPriceView`, whose active state
      // `UpdateCounts` reads.
      GameObject& prices = *Ui::Row(line, "Prices");
      panel->PriceView = prices.AddComponent<ItemPriceView>();
      panel->PriceView->PrimaryLabel = ItemUi::Price(*Ui::Row(prices, "Primary"), "Price", false);
      panel->PriceView->SecondaryLabel = ItemUi::Price(*Ui::Row(prices, "Secondary"), "Price", true);
    });
  });
}

// An empty list changes nothing, so the earlier rows and label stay. If several items are marked
// the last one wins; if none is, the default label is shown and nothing is selected.
void ItemListHeader::ShowMarked(const ItemList& items) {
  if (items.empty()) return;
  Model->Clear();
  std::shared_ptr<ItemViewModel> marked;
  for (auto& item : items) {
    if (item->HasMarkerEither()) marked = item;
  }
  Label->SetContent(marked ? marked->Name() : std::string(DefaultLabel));
  Model->AddRangeAndSelect(items, marked ? Boxed(marked) : Boxed());
}

void ItemListHeader::OnRowSelected(const Ref<VirtualListRow>& row) {
  // A copy, because the callback may refill the list.
  const auto chosen = row->Data.As<std::shared_ptr<ItemViewModel>>();
  DropdownPopup::OnRowSelected(row);
  // Written after the base call, so the chosen name stands even if the callback has set the label
  // through `ShowMarked`.
  Label->SetContent(chosen->Name());
}

}  // namespace game
