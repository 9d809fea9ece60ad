#pragma once

#include "menus/upgrades/window/upgradable_item_list.h"

namespace game {

class WindowTriple;

using ItemViewTable = OrderedMap<UpgradableItem, Ref<ItemSlotView>>;

/// The one module that the player has chosen, by its row or by its card.
class UpgradeSelection {
 public:
  UpgradeSelection();
  ~UpgradeSelection();
  UpgradeSelection(const UpgradeSelection&) = delete;

  std::function<void(const UpgradableItem&)> Changed;  // with none when it is cleared

  void RegisterViews(const UpgradableItemList::RowTable& rows, const ItemViewTable& views);  // each only once
  void Forget(const UpgradableItem& item);                                                   // its views go
  void Select(const Ref<ItemSlotView>& view);
  void SelectRow(const Ref<UpgradableItemRow>& row);
  void Clear();
  UpgradableItem Current() const;

 private:
  template <class View>
  void Subscribe(const Ref<View>& view, void (UpgradeSelection::*select)(const Ref<View>&));
  void OnDragStarted(const Component& dragged);
  bool Deselect();  // false when nothing was selected
  void Report() const;

  Ref<ItemSlotView> selectedView;
  Ref<UpgradableItemRow> selectedRow;
  OrderedSet<UpgradableItem> registeredRows, registeredViews;
  std::vector<std::function<void()>> unsubscribe;
};

/// Keeps the two groups of slots and the two tabs of the list in one state.
class UpgradeTabSwitch {
 public:
  static constexpr std::string_view SelectedFlag = "Selected";

  UpgradeTabSwitch(Ref<WindowTriple> firstTab, Ref<WindowTriple> secondTab, Ref<UpgradableItemList> listPanel);
  UpgradeTabSwitch(const UpgradeTabSwitch&) = delete;

  const Ref<WindowTriple> FirstTab, SecondTab;
  const Ref<UpgradableItemList> ListPanel;
  bool FirstSelected = true;
  std::function<void(bool firstSelected)> Changed;

  void SelectFirst() { SetFirstSelected(true); }
  void SelectSecond() { SetFirstSelected(false); }
  void OnFirstToggle(bool on);
  void OnSecondToggle(bool on);
  void SetFirstSelected(bool value);
  void Refresh();
};

}  // namespace game
