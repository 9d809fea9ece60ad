#include "menus/upgrades/window/upgrade_selection.h"

#include "menus/upgrades/window/window_triple.h"
#include "platform/animation/animator.h"
#include "platform/ui/ui.h"
#include "ui/input/drag_and_drop.h"
#include "ui/looks/cursor_skin.h"

namespace game {
namespace {

void ShowAsTab(WindowTriple& tab, bool isSelected) {
  tab.GetComponent<Animator>()->SetBool(UpgradeTabSwitch::SelectedFlag, isSelected);
  tab.GroupCanvas->BlocksRaycasts = isSelected;
  tab.GetComponent<CanvasGroup>()->Interactable = !isSelected;
}

}  // namespace

UpgradeSelection::UpgradeSelection() {
  auto token = DragItem::DragStarted->AddListener(
      [this](const Ref<DragItem>& item, PointerEventData*) { OnDragStarted(*item); });
  unsubscribe.push_back([token] { DragItem::DragStarted->RemoveListener(token); });
}

UpgradeSelection::~UpgradeSelection() {
  for (const auto& leave : unsubscribe) leave();
}

template <class View>
void UpgradeSelection::Subscribe(const Ref<View>& view, void (UpgradeSelection::*select)(const Ref<View>&)) {
  auto token = view->Clicked.AddListener([this, select](const Ref<View>& clicked) { (this->*select)(clicked); });
  unsubscribe.push_back([view, token] {
    if (view) view->Clicked.RemoveListener(token);
  });
}

void UpgradeSelection::RegisterViews(const UpgradableItemList::RowTable& rows, const ItemViewTable& views) {
  for (const auto& [model, row] : rows) {
    if (registeredRows.Add(model)) Subscribe(row, &UpgradeSelection::SelectRow);
  }
  for (const auto& [model, view] : views) {
    if (registeredViews.Add(model)) Subscribe(view, &UpgradeSelection::Select);
  }
  // A new card can cover the selected row. The player then sees the card, so select it instead.
  auto* card = selectedRow ? views.Find(selectedRow->Model) : nullptr;
  if (card && (*card)->GetTransform()->IsChildOf(selectedRow->GetTransform())) Select(Ref<ItemSlotView>(*card));
}

void UpgradeSelection::Forget(const UpgradableItem& item) {
  if (Current() == item) Clear();
  registeredRows.Remove(item);
  registeredViews.Remove(item);
}

void UpgradeSelection::OnDragStarted(const Component& dragged) {
  if (auto view = dragged.GetComponent<ItemSlotView>()) Select(view);  // ignores drags on other screens
}

void UpgradeSelection::Select(const Ref<ItemSlotView>& view) {
  if (view == selectedView) return;
  Deselect();
  view->SetSelected();
  selectedView = view;
  Report();
}

void UpgradeSelection::SelectRow(const Ref<UpgradableItemRow>& row) {
  if (row == selectedRow) return;
  Deselect();
  row->Select();
  selectedRow = row;
  Report();
}

void UpgradeSelection::Clear() {
  if (Deselect()) Report();
}

bool UpgradeSelection::Deselect() {
  const Ref<UpgradableItemRow> row = std::exchange(selectedRow, nullptr);
  const Ref<ItemSlotView> view = std::exchange(selectedView, nullptr);
  if (row) row->Deselect();
  if (view) view->ClearSelected();
  return row || view;
}

UpgradableItem UpgradeSelection::Current() const {
  return selectedRow ? selectedRow->Model : selectedView ? selectedView->Model : nullptr;
}

void UpgradeSelection::Report() const {
  if (Changed) Changed(Current());
}

UpgradeTabSwitch::UpgradeTabSwitch(Ref<WindowTriple> firstTab, Ref<WindowTriple> secondTab,
                                   Ref<UpgradableItemList> listPanel)
    : FirstTab(std::move(firstTab)), SecondTab(std::move(secondTab)), ListPanel(std::move(listPanel)) {
  FirstTab->GetComponent<ClickRelay>()->Clicked = [this] { SelectFirst(); };
  SecondTab->GetComponent<ClickRelay>()->Clicked = [this] { SelectSecond(); };
  ListPanel->KindOneTab->OnValueChanged.AddListener([this](bool on) { OnFirstToggle(on); });
  ListPanel->OtherKindsTab->OnValueChanged.AddListener([this](bool on) { OnSecondToggle(on); });
  Refresh();
}

void UpgradeTabSwitch::OnFirstToggle(bool on) {
  if (on) SelectFirst();
}

void UpgradeTabSwitch::OnSecondToggle(bool on) {
  if (on) SelectSecond();
}

void UpgradeTabSwitch::SetFirstSelected(bool value) {
  if (value == FirstSelected) return;
  FirstSelected = value;
  Refresh();
  if (Changed) Changed(FirstSelected);
}

void UpgradeTabSwitch::Refresh() {
  ListPanel->ShowTab(FirstSelected);
  ShowAsTab(*FirstTab, FirstSelected);
  ShowAsTab(*SecondTab, !FirstSelected);
  CursorSkin::Reset();
}

}  // namespace game
