#pragma once

#include "menus/upgrades/window/upgrade_selection.h"
#include "ui/input/first_click.h"
#include "ui/text/localization.h"

namespace platform {
class Button;
}  // namespace platform

namespace game {

class AnimatedCounterText;
class ItemOwnerList;
class SlotDropController;
class UpgradeCostPanel;
class UpgradeSlot;
class VirtualListRow;
struct HolderEntry;

/// The window in which the player puts modules into slots and upgrades them.
class UpgradeDetailsPanel : public Behaviour, public IComponent {
 public:
  static constexpr std::string_view ClosingFlag = "Closing";

  LocalizedKey CaptionA{"upgradeHullRating"}, CaptionB{"upgradeWeaponRating"}, CaptionC{"upgradeLevel"};
  LocalizedKey ActiveSlotText{"upgradeActiveSlot"}, NotMountedText{"upgradeNotMounted"};
  Ref<ItemOwnerList> OwnerList;
  Ref<AnimatedCounterText> SecondaryBalance, PrimaryBalance;  // each on a button
  Ref<WindowTriple> TripleA, TripleB;                         // `TripleA` has the weapon's slots, `TripleB` the hull's
  Ref<UpgradableItemList> ItemList;
  Ref<Button> CloseButton;
  Ref<UpgradeCostPanel> CostPanel;
  Ref<SlotDropController> DropController;
  Ref<GameObject> ItemViewPrefab;
  FIELDS(Behaviour, CaptionA, CaptionB, CaptionC, ActiveSlotText, NotMountedText, OwnerList, SecondaryBalance,
         PrimaryBalance, TripleA, TripleB, ItemList, CloseButton, CostPanel, DropController, ItemViewPrefab)
  std::shared_ptr<SlotLevelTable> LevelTable;
  std::unique_ptr<UpgradeTabSwitch> SlotGroup;
  bool Closed = false;  // despite its name, true when the opening animation is over
  std::function<void()> ClosedCallback;
  UpgradableItem CurrentItem;
  bool Dirty = false;                                          // the window is refreshed in the next frame
  std::shared_ptr<ItemModelAccessors> WeaponModel, HullModel;  // null while none is mounted
  ItemViewTable ItemViews;                                     // the cards of the owned modules
  std::unique_ptr<UpgradeSelection> Selection;

  static Ref<UpgradeDetailsPanel> Build(GameObject& holder);  // adds a closed window to `holder`

  void Open(bool firstTab);
  void Close();
  void NotifyClosed();
  void Refresh();
  void RefreshIfDirty();
  void ShowItem(const UpgradableItem& item);
  void ClearSelection();
  void RemoveWithdrawn(const ItemViewModel& item);
  void SetSlotRecords(const std::vector<IEntity*>& records);  // throws ArgumentError unless there are six
  void SetWalletNode(IEntity& wallet);
  void RebuildOwners(const std::vector<HolderEntry>& rows);
  Ref<WindowTriple> TripleFor(const UpgradableItemViewModel& item) const;
  bool PlaceInSlot(const UpgradableItemViewModel& item, const Ref<ItemSlotView>& view);
  void UpdateSlotMarkers();

  void OnItemViewClicked(const Ref<ItemSlotView>& view);
  void OnRowClicked(const Ref<UpgradableItemRow>& row);
  void OnOwnerRowClicked(const Ref<VirtualListRow>& row);

  void Awake() override { Setup(); }  // runs before the system fills the window
  void OnEnable() override;
  void Update() override { RefreshIfDirty(); }
  void OnDisable() override;
  void OnDestroy() override;

 private:
  void Setup();
  void BuildItemViews();
  void PlaceViews();
  std::string PlaceNoteFor(const UpgradableItemViewModel& item) const;
  Ref<UpgradeSlot> SlotOf(const UpgradableItemViewModel& item) const;  // null if the module is in no slot of the window
  void Move(const WindowSlot& from, const WindowSlot& to, const ItemSlotView& view);

  FirstClick mountClick;
  std::int64_t shownPoints = 0;  // of all modules
};

/// Gives access to the window, which has no entity while it is closed.
class UpgradeWindowHolder : public Behaviour, public IComponent {
 public:
  Ref<UpgradeDetailsPanel> Window;
  FIELDS(Behaviour, Window)
};

}  // namespace game
