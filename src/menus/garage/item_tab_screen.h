#pragma once

#include "menus/items/item_view_model.h"
#include "ui/lists/list_row.h"
#include "ui/text/localization.h"

namespace platform {
class Text;
}  // namespace platform

namespace game {

class AmountLabel;
class ItemModelProvider;
class OptionListModel;

/// Lists the skins, paints, sprays and ammunition for a hull or weapon.
class ItemTabScreen : public Behaviour, public Receives<RowSelected>, public Receives<RowDoubleClicked> {
 public:
  static constexpr std::string_view ChangeTrigger = "Change";

  Ref<Transform> TabButtons;  // has one child for each `ItemTab`
  // `KindZeroObjectA` and `KindZeroObjectB` are visible for weapons, `OtherKindObject` for hulls.
  Ref<GameObject> KindZeroObjectA, OtherKindObject, KindZeroObjectB;
  Ref<GameObject> FixedTabObject;  // visible in the tab for sprays
  Ref<GameObject> EmptyNote;       // visible if the list is empty
  Ref<GameObject> ListPanel;       // has an animator
  Ref<OptionListModel> ListView;
  Ref<GameObject> PrimaryBuyButton, SecondaryBuyButton, OfferButton, OwnedActionButton;
  Ref<GameObject> ParentButton;  // leads to the hull or weapon that the selected item belongs to
  LocalizedKey ParentKey{"items.belongs_to"};
  Ref<AmountLabel> PrimaryPriceLabel, SecondaryPriceLabel;
  Ref<Text> TitleText;
  float CursorDelay = -0.2f;  // sideways position of the camera while the screen is open
  FIELDS(Behaviour, TabButtons, KindZeroObjectA, OtherKindObject, KindZeroObjectB, FixedTabObject, EmptyNote, ListPanel,
         ListView, PrimaryBuyButton, SecondaryBuyButton, OfferButton, OwnedActionButton, ParentButton, ParentKey,
         PrimaryPriceLabel, SecondaryPriceLabel, TitleText, CursorDelay)
  std::shared_ptr<ItemModelAccessors> Item;
  ItemList RelatedList, ServiceList, FixedTypeList, MarketList;
  std::shared_ptr<ItemViewModel> Selected;
  int Tab = 0;
  std::function<void()> OnClosed;  // called once, when the screen is disabled

  static inline Injected<ItemModelProvider> ItemService;
  static bool IsListable(const ItemViewModel& item) {
    return item.OwnedItem || item.HasPrice() || item.IsAlwaysListed();
  }
  static void ShowCursorNow();

  void Show(const std::shared_ptr<ItemViewModel>& item, int tab);
  void OpenTab(int tab, bool atOnce);  // if not `atOnce`, the list changes during the animation
  void ReopenTab(bool atOnce) { OpenTab(Tab, atOnce); }
  void Refresh();
  void Drop(const std::shared_ptr<ItemViewModel>& item);    // removes an item that is no longer sold
  void Follow(const std::shared_ptr<ItemViewModel>& item);  // adds an item that is new on the market or now owned
  void Clear();
  void UpdateButtons();  // for the selected item

  void OnOptionChosen(const Boxed& option);
  void OnOptionClicked(const Boxed& option);  // mounts the item if the player owns it
  void BuyPrimary();
  void BuySecondary();
  void UseSelected();
  void OpenParentList();
  void OpenLinkedScreen();

  void On(const RowSelected& message) override { OnOptionChosen(message.Row->Data); }
  void On(const RowDoubleClicked& message) override { OnOptionClicked(message.Row->Data); }
  void Update() override;
  void OnDisable() override;

 private:
  void FindItems();       // fills the lists with the items that fit `Item`
  void RefreshInPlace();  // keeps the list's place and the selected item
  void ShowList(ItemList ItemTabScreen::* list, bool atOnce);
  void RefreshTabButtons();
  ItemViewModel& SelectedItem() const;

  ItemList ItemTabScreen::* shownList = nullptr;
  bool isOutdated = false;
};

Ref<ItemTabScreen> BuildItemTabScreen(GameObject& object);

}  // namespace game
