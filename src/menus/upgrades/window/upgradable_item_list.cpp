/*
 * Builds the list of modules and draws its rows. `Populate` takes the models from `ItemSource`,
 * drops those that already have a row, sorts the rest and passes them to `AddRow`, which picks a
 * container by kind and grade and a place by slot index. `Rows` records which models have a row,
 * and the visibility of the sections is derived from it. Each row passes its model and colour to
 * an `ItemCellView`, whose click callbacks come back as the row's `Clicked` and `DoubleClicked`
 * events.
 */
#include "menus/upgrades/window/upgradable_item_list.h"

#include <algorithm>

#include "content/pictures/sprite_by_key_image.h"
#include "menus/items/item_model_provider.h"
#include "platform/ui/button.h"
#include "platform/ui/text.h"
#include "platform/ui/toggle.h"
#include "services/scene/scene_object_util.h"
#include "ui/building/ui_ext.h"
#include "ui/tooltips/tooltip.h"
#include "ui/tutorial/tutorial_questions.h"

namespace game {

void UpgradableItemRow::Bind(UpgradableItem model) {
  Model = std::move(model);
  Icon->SetKey(Model->LinkedName());
  NameText->SetContent(Model->Name());
  // Must be set before `Refresh`, because the cell ignores a refresh while it has no item.
  Cell->Item = Model;
  Cell->ClickCallback = [row = Ref<UpgradableItemRow>(this)] { row->RaiseClicked(); };
  Cell->DoubleClickCallback = [row = Ref<UpgradableItemRow>(this)] { row->RaiseDoubleClicked(); };
  Tooltip->SetData(Model);
  Refresh();
}

void UpgradableItemRow::Refresh() {
  const bool isOwned = Model->OwnedItem != nullptr;
  // "Ready" means that an owned module can be upgraded, or that a module not yet owned has reached
  // its threshold. Both cases share the highlight colour, but each has its own marker.
  const bool isReady = isOwned ? Model->CanUpgrade() : ObtainThresholdQuery::Ask(Model->Market().Id());
  UiExt::SetActive(*ProgressText, !isOwned);
  if (!isOwned) ProgressText->SetContent(Model->PointsText());
  MountedNote->SetActive(Model->AttachedObject != nullptr);
  UpgradeReadyMarker->SetActive(isReady && isOwned);
  ObtainReadyMarker->SetActive(isReady && !isOwned);
  const Color colour = isReady ? HighlightColour : Color::White;
  Icon->GetComponent<Graphic>()->SetColor(colour);
  // Also makes the cell recompute `Upgradeable` and its graphics, so a change in the model reaches
  // the cell here.
  Cell->SetColor(colour);
}

void UpgradableItemRow::Select() { Cell->Select(); }
void UpgradableItemRow::Deselect() { Cell->Deselect(); }

std::vector<UpgradableItem> UpgradableItemList::ListedItems() {
  std::vector<UpgradableItem> items;
  for (const auto& model : ItemSource->ItemSetE()) {
    // The cast is unchecked, so the item set must hold nothing but `UpgradableItemViewModel`
    // objects.
    auto item = std::static_pointer_cast<UpgradableItemViewModel>(model);
    if (item->NotFlagged()) items.push_back(std::move(item));
  }
  return items;
}

void UpgradableItemList::Sort(std::vector<UpgradableItem>& items) {
  SafeSort(items, [](const UpgradableItem& a, const UpgradableItem& b) { return a->Compare(b.get()); });
}

int UpgradableItemList::Populate() {
  std::vector<UpgradableItem> items = ListedItems();
  // Makes repeated calls add only what is missing. Existing rows keep their objects and state.
  std::erase_if(items, [this](const UpgradableItem& item) { return Rows.Contains(item); });
  Sort(items);
  for (const UpgradableItem& item : items) AddRow(item);
  return static_cast<int>(Rows.size());
}

void UpgradableItemList::AddRow(const UpgradableItem& model) {
  const Group& group = model->KindCode() == 1 ? KindOne : OtherKinds;
  const bool hasGrade = model->GradeCode() != 0;
  const Ref<Transform>& container = hasGrade ? group.OtherGrades : group.GradeZero;
  const std::int32_t index = std::clamp(model->SlotIndex(), 0, LastPlace);
  // Children are addressed by index, so gaps are filled with further places. With 2 children and
  // index 4, three places are added. An index of 120 is clamped to 99, and -1 becomes 0.
  while (container->ChildCount() <= index) {
    InstantiateUnder(container, hasGrade ? OtherGradeSlotPrefab : GradeZeroSlotPrefab);
  }
  const auto place = container->GetChild(index)->GetComponent<UpgradableItemPlace>();
  place->GetGameObject()->SetActive(true);
  const auto row = InstantiateUnder(place->Anchor, RowPrefab)->GetComponent<UpgradableItemRow>();
  row->Bind(model);
  Rows.Add(model, row);
  ShowSections();
  if (RowAdded) RowAdded(row);
}

void UpgradableItemList::RemoveRow(const UpgradableItem& model) {
  if (auto* row = Rows.Find(model)) SceneObjectUtil::Discard((*row)->GetGameObject());
  Rows.Remove(model);
  // Must follow `Rows.Remove`, because the sections are computed from the rows still in the table.
  ShowSections();
}

void UpgradableItemList::ShowSections() const {
  for (const Group* group : {&KindOne, &OtherKinds}) {
    bool isEmpty = true;
    for (const Ref<Transform>& cards : {group->GradeZero, group->OtherGrades}) {
      // A row counts for a section if it lies anywhere below that section's container. If a group
      // has rows only in `GradeZero`, the other section is hidden and so is the note, which needs
      // both to be empty.
      const bool isFilled = std::ranges::any_of(
          Rows.Values(), [&](const Ref<UpgradableItemRow>& row) { return row->GetTransform()->IsChildOf(cards); });
      UiExt::SetActive(*cards->Parent(), isFilled);
      isEmpty = isEmpty && !isFilled;
    }
    group->EmptyNote->SetActive(isEmpty);
  }
}

Ref<GameObject> UpgradableItemList::InstantiateUnder(const Ref<Transform>& parent, const Ref<GameObject>& prefab) {
  Ref<GameObject> copy = Instantiate(prefab);  // without a parent, because `Awake` would not run under a hidden one
  copy->GetTransform()->SetParent(parent, false);
  return copy;
}

void UpgradableItemList::RefreshAll() {
  // Comes first, so that modules new to the source have a row before the refresh.
  Populate();
  for (const auto& [model, row] : Rows) row->Refresh();
}

void UpgradableItemList::PlaceInRow(const UpgradableItem& model, const Ref<ItemSlotView>& view) const {
  Rows.At(model)->Place(view);
}

void UpgradableItemList::ShowTab(bool kindOne) {
  KindOne.Root->SetActive(kindOne);
  OtherKinds.Root->SetActive(!kindOne);
  const Ref<Toggle> chosen = kindOne ? KindOneTab : OtherKindsTab, other = kindOne ? OtherKindsTab : KindOneTab;
  chosen->SetIsOn(true);
  // The chosen tab is locked, so a click can't switch it off and leave no tab chosen.
  chosen->SetInteractable(false);
  other->SetIsOn(false);
  other->SetInteractable(true);
}

namespace {

bool IsRightButton(const PointerEventData* data) { return data && data->Button == PointerButton::Right; }

}  // namespace

void ItemCellView::Refresh() {
  if (!Item) return;
  // A module that isn't owned counts as upgradeable here, so its row still reacts to hover and
  // single clicks.
  Upgradeable = !Item->OwnedItem || Item->CanUpgrade();
  const bool isLit = Upgradeable && Selected;
  UiExt::SetActive(*MainGraphic, isLit);
  // An owned module that can't be upgraded keeps this graphic even while selected. For an
  // upgradeable one, selection replaces it with `MainGraphic`.
  UiExt::SetActive(*AltGraphic, !Upgradeable || (!Selected && Item->IsFlaggedOwned()));
  if (isLit) ApplyNormalTint();
  AltGraphic->SetColor(BaseColour);
}

void ItemCellView::Select() {
  Selected = true;
  Refresh();
}

void ItemCellView::Deselect() {
  Selected = false;
  Refresh();
}

void ItemCellView::SetColor(const Color& colour) {
  BaseColour = colour;
  Refresh();
}

void ItemCellView::ApplyNormalTint() { MainGraphic->SetColor(BaseColour * NormalTint); }

void ItemCellView::OnPointerEnter(PointerEventData*) {
  if (!Upgradeable) return;
  UiExt::SetActive(*AltGraphic, false);
  // A selected cell already shows `MainGraphic` in its normal tint, and hovering doesn't change
  // that.
  if (Selected) return;
  MainGraphic->SetColor(BaseColour * HoverTint);
  UiExt::SetActive(*MainGraphic, true);
}

void ItemCellView::OnPointerExit(PointerEventData*) {
  if (!Upgradeable) return;
  // `Item` is set here, because `Refresh` turns `Upgradeable` on only after it has checked the
  // item.
  UiExt::SetActive(*AltGraphic, Item->OwnedItem && !Selected);
  UiExt::SetActive(*MainGraphic, Selected);
}

void ItemCellView::OnPointerUp(PointerEventData* data) {
  if (!IsRightButton(data) && Upgradeable) ApplyNormalTint();
}

void ItemCellView::OnPointerClick(PointerEventData* data) {
  if (!data || IsRightButton(data)) return;
  if (data->ClickCount == 1 && Upgradeable && ClickCallback) ClickCallback();
  // Unlike the single click, this also works for modules that can't be upgraded. When the counts 1
  // and 2 arrive in turn, both callbacks run.
  if (data->ClickCount > 1 && DoubleClickCallback) DoubleClickCallback();
}

}  // namespace game
