#pragma once

#include "menus/items/item_view_model.h"

namespace game {

class ItemTabScreen;
class TabBar;
class UpgradeScreen;

/// The tabs of `ItemTabScreen`.
struct ItemTab {
  static constexpr int Skins = 0, HullPaints = 1, WeaponPaints = 2, Sprays = 3, Ammunition = 4;
};

/// Attaches the mounted hull or weapon to the EntityBehaviour on the same object, while the object is active.
class MountedItemView : public Behaviour {
 public:
  bool IsOfWeapon = false;
  FIELDS(Behaviour, IsOfWeapon)
  void Refresh();
  void OnEnable() override { Refresh(); }
  void OnDisable() override;
};

/// Switches between the mounted hull and weapon, and between their looks and their upgrades. Needs an `Animator` on the
/// same object.
class ItemScreenNavigator : public Behaviour {
 public:
  static constexpr std::string_view ItemEntryKey = "Item", ItemEntryKeyNoTabs = "ItemWithoutTabs";
  static constexpr std::string_view ListTrigger = "List", UpgradeTrigger = "Upgrade";
  static constexpr std::string_view SettleLayer = "Screens", SettleState = "ToList";
  static constexpr int ItemScreenEventCode = 9;

  Ref<ItemTabScreen> ListScreen;
  Ref<game::UpgradeScreen> UpgradeScreen;
  Ref<TabBar> Tabs;
  FIELDS(Behaviour, ListScreen, UpgradeScreen, Tabs)
  std::shared_ptr<ItemViewModel> FirstItem, SecondItem;  // the mounted hull and weapon
  std::shared_ptr<ItemViewModel> Current;
  std::string PendingTrigger;  // sent to the animator when the screen appears
  int SelectedIndex = 0;       // an ItemTab

  static Ref<ItemScreenNavigator> Find();  // also finds a hidden navigator

  void ShowFirstList() { ShowList(FirstItem, 0); }
  void ShowSecondList() { ShowList(SecondItem, 1); }
  void ShowCurrentList() { IsOnSecond() ? ShowSecondList() : ShowFirstList(); }

  // Open a screen and add it to the menu's history. A and B show the hull, C and D the weapon. A and C hide the tab
  // bar.
  void NavigateWithValueA(int index) { Navigate(false, false, index); }
  void NavigateWithValueB(int index) { Navigate(false, true, index); }
  void NavigateWithValueC(int index) { Navigate(true, false, index); }
  void NavigateWithValueD(int index) { Navigate(true, true, index); }
  void OpenFirstEntry() { NavigateWithValueB(SelectedIndex); }
  void OpenSecondEntry() { NavigateWithValueD(SelectedIndex); }
  void OpenCurrentEntry() { Navigate(IsOnSecond(), true, SelectedIndex); }

  void ShowItemList(const std::shared_ptr<ItemViewModel>& item, int index);
  void ShowUpgrade(const std::shared_ptr<ItemViewModel>& item);
  void ShowCurrentUpgrade() { ShowUpgrade(Current); }
  void SetMounted(bool second, const std::shared_ptr<ItemModelAccessors>& item);
  void Drop(const std::shared_ptr<ItemViewModel>& item);  // for an item that is no longer sold
  void SetSelectedIndex(int index);                       // a negative index is ignored
  void HideScreens();
  void RevealUpgrades();

  // Called at the end of the animations.
  void FinishListTransition();
  void FinishUpgradeTransition();

  void OnEnable() override;

 private:
  bool IsOnSecond() const { return Current && Current == SecondItem; }
  void ShowList(const std::shared_ptr<ItemViewModel>& item, std::uint8_t mode);
  void Navigate(bool second, bool withTabs, int index);
  void OpenEntry(bool second, bool withTabs, int index);
  /// Shows the item's upgrades if the upgrades are open, or else its looks.
  void TurnTo(const std::shared_ptr<ItemViewModel>& item, void (ItemScreenNavigator::*openList)());
  void Fire(std::string_view trigger);
  Routine RefreshListWhenSettled();
  void RefreshList();

  Coroutine waitRoutine;
  bool wantsUpgrades = false;  // true while the upgrades are open or opening, false for the looks
};

Ref<ItemScreenNavigator> BuildItemScreenNavigator(GameObject& object);

}  // namespace game
