#include "menus/upgrades/window/upgrade_window.h"

#include <algorithm>

#include "framework/nodes/part_of.h"
#include "menus/items/item_owner_list.h"
#include "menus/upgrades/level_captions.h"
#include "menus/upgrades/upgrade_events.h"
#include "menus/upgrades/window/slot_drop_controller.h"
#include "menus/upgrades/window/upgrade_cost_panel.h"
#include "menus/upgrades/window/window_triple.h"
#include "model/items/item_components.h"
#include "model/user/user_components.h"
#include "platform/animation/animator.h"
#include "platform/ui/ui.h"
#include "services/boot/engine_access.h"
#include "services/scene/scene_object_util.h"
#include "ui/building/ui_ext.h"
#include "ui/lists/list_row.h"
#include "ui/menu/back_override.h"
#include "ui/menu/screen_state_manager.h"
#include "ui/numbers/animated_counter_text.h"

namespace game {

void UpgradeDetailsPanel::Setup() {
  Selection = std::make_unique<UpgradeSelection>();
  Selection->Changed = [this](const UpgradableItem& item) { ShowItem(item); };
  SlotGroup = std::make_unique<UpgradeTabSwitch>(TripleA, TripleB, ItemList);
  SlotGroup->Changed = [this](bool) { ClearSelection(); };
  ItemList->RowAdded = [this](const Ref<UpgradableItemRow>& row) {
    row->Clicked.AddListener(this, &UpgradeDetailsPanel::OnRowClicked);
  };
  ItemList->RefreshAll();
  CloseButton->OnClick.AddListener(this, &UpgradeDetailsPanel::Close);
}

void UpgradeDetailsPanel::OnEnable() {
  OwnerList->ChosenCallback.AddListener(this, &UpgradeDetailsPanel::OnOwnerRowClicked);
}
void UpgradeDetailsPanel::OnDisable() {
  OwnerList->ChosenCallback.RemoveListener(this, &UpgradeDetailsPanel::OnOwnerRowClicked);
}

void UpgradeDetailsPanel::OnDestroy() { Selection = nullptr; }

void UpgradeDetailsPanel::Open(bool firstTab) {
  // An open window does not play the opening animation again, even if it was closed in this frame.
  const Ref<Animator> clips = GetComponent<Animator>();
  const bool isFading =
      (clips->IsInTransition(0) ? clips->GetNextAnimatorStateInfo(0) : clips->GetCurrentAnimatorStateInfo(0))
          .IsName(ClosingFlag);
  Closed = Closed && GetGameObject()->ActiveSelf() && !isFading;
  GetComponent<Animator>()->SetBool(ClosingFlag, false);
  BackOverride::Take(this, &UpgradeDetailsPanel::Close);
  GetGameObject()->SetActive(true);
  SlotGroup->SetFirstSelected(firstTab);
}

void UpgradeDetailsPanel::Close() {
  BackOverride::Leave(*this);
  GetComponent<Animator>()->SetBool(ClosingFlag, true);
}

void UpgradeDetailsPanel::NotifyClosed() {
  Closed = true;
  if (auto callback = ClosedCallback) callback();
}

void UpgradeDetailsPanel::RefreshIfDirty() {
  std::int64_t points = 0;  // the server changes points without an event
  for (const auto& [item, row] : ItemList->Rows) points += item->ProgressPoints();
  if (std::exchange(shownPoints, points) != points) Dirty = true;
  if (std::exchange(Dirty, false)) Refresh();
}

void UpgradeDetailsPanel::Refresh() {
  ItemList->RefreshAll();
  BuildItemViews();
  PlaceViews();
  for (const auto& [item, view] : ItemViews) view->Bind(item);
  if (HullModel) TripleB->ShowUpgrade(*HullModel);  // after `PlaceViews`, because the slots read their cards
  if (WeaponModel) TripleA->ShowUpgrade(*WeaponModel);
  SlotGroup->Refresh();
  UpdateSlotMarkers();
  Selection->RegisterViews(ItemList->Rows, ItemViews);
  ShowItem(Selection->Current());
}

void UpgradeDetailsPanel::BuildItemViews() {
  for (const UpgradableItem& item : UpgradableItemList::ListedItems()) {
    if (!item->OwnedItem || ItemViews.Contains(item)) continue;
    const auto view = Instantiate(ItemViewPrefab)->GetComponentInChildren<ItemSlotView>(true);
    view->Tooltip->ContentPrefab = UpgradeInfoView::Prefab();
    view->Bind(item);
    view->Clicked.AddListener(this, &UpgradeDetailsPanel::OnItemViewClicked);
    ItemViews.Add(item, view);
  }
}

void UpgradeDetailsPanel::PlaceViews() {
  std::vector<UpgradableItem> items = ItemViews.Keys();
  UpgradableItemList::Sort(items);
  for (const UpgradableItem& item : items) {
    const Ref<ItemSlotView> view = ItemViews.At(item);
    if (!item->AttachedObject || !PlaceInSlot(*item, view)) ItemList->PlaceInRow(item, view);
    UiExt::SetActive(*view, item->OwnedItem != nullptr);
  }
}

bool UpgradeDetailsPanel::PlaceInSlot(const UpgradableItemViewModel& item, const Ref<ItemSlotView>& view) {
  const Ref<WindowTriple> triple = TripleFor(item);
  const bool isInFirst = triple->SlotA->SlotEntity == item.AttachedObject;
  const Ref<UpgradeSlot> slot = item.GradeCode() == 1 ? triple->SlotC : isInFirst ? triple->SlotA : triple->SlotB;
  if (slot->SlotEntity != item.AttachedObject) return false;  // the server has sent two slots with one index
  slot->PlaceView(view);
  return true;
}

void UpgradeDetailsPanel::UpdateSlotMarkers() {
  TripleB->UpdateMarkers();
  TripleA->UpdateMarkers();
}

Ref<WindowTriple> UpgradeDetailsPanel::TripleFor(const UpgradableItemViewModel& item) const {
  return item.KindCode() != 0 ? TripleA : TripleB;
}

void UpgradeDetailsPanel::ShowItem(const UpgradableItem& item) {
  CurrentItem = item;
  CostPanel->Show(item, LevelTable.get(), HullModel, WeaponModel);
  CostPanel->PlaceText->SetContent(item ? PlaceNoteFor(*item) : "");
  UiExt::SetActive(CostPanel->PlaceText, !CostPanel->PlaceText->Content().empty());
}

/// Returns a note if the module is not in a slot. If all suitable slots are locked, the note says when one opens.
std::string UpgradeDetailsPanel::PlaceNoteFor(const UpgradableItemViewModel& item) const {
  const WindowTriple& triple = *TripleFor(item);
  const bool isActive = item.GradeCode() == 1;
  if (item.AttachedObject) return {};
  if (triple.FindTarget(isActive)) return item.OwnedItem ? NotMountedText.Text() : "";
  const std::string& lock = (isActive ? triple.SlotC : triple.SlotA)->HoverText->Text;
  return isActive ? FormatText("{0} {1}", ActiveSlotText.Text(), lock) : lock;
}

void UpgradeDetailsPanel::ClearSelection() { Selection->Clear(); }

void UpgradeDetailsPanel::RemoveWithdrawn(const ItemViewModel& item) {
  for (auto* carrier : {&WeaponModel, &HullModel}) {
    if (carrier->get() == &item) *carrier = nullptr;
  }
  auto isIt = [&](const UpgradableItem& listed) { return listed.get() == &item; };
  const auto modules = ItemList->Rows.Keys();
  const auto module = std::ranges::find_if(modules, isIt);
  if (module == modules.end()) return;
  DropController->CancelDragOf(item.Market().Id());
  Selection->Forget(*module);
  if (auto* card = ItemViews.Find(*module)) SceneObjectUtil::Discard((*card)->GetGameObject());
  ItemViews.Remove(*module);
  ItemList->RemoveRow(*module);
  Dirty = true;
}

void UpgradeDetailsPanel::SetSlotRecords(const std::vector<IEntity*>& records) {
  const std::array slots{TripleA->SlotA, TripleA->SlotB, TripleA->SlotC,
                         TripleB->SlotA, TripleB->SlotB, TripleB->SlotC};
  if (records.size() != slots.size())
    throw ArgumentError(FormatText("a vehicle has six slots, not {0}", records.size()));
  for (IEntity* record : records) At(slots, PartOf<SlotComponent>(*record).Index)->SlotEntity = record->Share();
}

void UpgradeDetailsPanel::SetWalletNode(IEntity& wallet) {
  CostPanel->Wallet = wallet.Share();
  PrimaryBalance->SetImmediate(PartOf<PrimaryBalanceComponent>(wallet).Amount);
  SecondaryBalance->SetImmediate(PartOf<SecondaryBalanceComponent>(wallet).Amount);
}

void UpgradeDetailsPanel::RebuildOwners(const std::vector<HolderEntry>& rows) {
  OwnerList->Rebuild(rows);
  UiExt::SetActive(OwnerList, !rows.empty());
}

Ref<UpgradeSlot> UpgradeDetailsPanel::SlotOf(const UpgradableItemViewModel& item) const {
  const Ref<UpgradeSlot> slot = TripleFor(item)->FindAccepting(item.AttachedObject);
  if (!slot) Debug::LogWarning(FormatText("No slot contains the module {0}", item.Market().Id()));
  return slot;
}

void UpgradeDetailsPanel::Move(const WindowSlot& from, const WindowSlot& to, const ItemSlotView& view) {
  DropController->ResolveDrop(from.Slot, to.Slot, view.GetComponent<DragItem>());
}

void UpgradeDetailsPanel::OnItemViewClicked(const Ref<ItemSlotView>& view) {
  const UpgradableItemViewModel& item = *view->Model;
  const Ref<UpgradableItemRow> row = ItemList->Rows.At(view->Model);
  // The card shows what the player has done. The model changes only with the server's answer.
  if (const auto slot = view->GetComponentInParent<UpgradeSlot>()) return Move(*slot, *row, *view);
  if (item.AttachedObject && !SlotOf(item)) return;
  if (auto target = TripleFor(item)->FindTarget(item.GradeCode() == 1)) {
    Move(*row, *target, *view);
    mountClick.Happened();
  }
}

void UpgradeDetailsPanel::OnRowClicked(const Ref<UpgradableItemRow>& row) {
  if (mountClick.MayBeDoubled()) return;  // ignores the second click of a double click
  const Ref<ItemSlotView>* view = ItemViews.Find(row->Model);
  const auto slot = view ? (*view)->GetComponentInParent<UpgradeSlot>() : nullptr;
  if (slot) Move(*slot, *row, **view);
}

void UpgradeDetailsPanel::OnOwnerRowClicked(const Ref<VirtualListRow>& row) {
  if (row->Data.Is<HolderEntry>())
    EngineAccess::SendEventToBoundEntity<OwnerRowClickedEvent>(row->Data.As<HolderEntry>().Holder);
}

}  // namespace game
