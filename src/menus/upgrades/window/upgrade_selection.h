#pragma once

#include "menus/upgrades/window/upgradable_item_list.h"

namespace game {

class WindowTriple;

using ItemViewTable = OrderedMap<UpgradableItem, Ref<ItemSlotView>>;

/// Knows which module is selected. The player selects a module by its row or by its card.
class UpgradeSelection {
 public:
  UpgradeSelection();
  ~UpgradeSelection();
  UpgradeSelection(const UpgradeSelection&) = delete;

  std::function<void(const UpgradableItem&)> Changed;  // gets null when the selection is cleared

  void RegisterViews(const UpgradableItemList::RowTable& rows, const ItemViewTable& views);  // known views are ignored
  // Call this before the item's views are destroyed.
  void Forget(const UpgradableItem& item);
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

/// Switches the slots and the list between the weapon and the hull, so that both show the same item.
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
