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

/// Lists what goes with a hull or weapon: skins, paints, sprays, ammunition.
class ItemTabScreen : public Behaviour, public Receives<RowSelected>, public Receives<RowDoubleClicked> {
 public:
  static constexpr std::string_view ChangeTrigger = "Change";

  Ref<Transform> TabButtons;                                          // a child for each ItemTab
  Ref<GameObject> KindZeroObjectA, OtherKindObject, KindZeroObjectB;  // A and B show for weapons
  Ref<GameObject> FixedTabObject;                                     // shows with the sprays
  Ref<GameObject> EmptyNote;                                          // shows while a list is empty
  Ref<GameObject> ListPanel;                                          // with an animator
  Ref<OptionListModel> ListView;
  Ref<GameObject> PrimaryBuyButton, SecondaryBuyButton, OfferButton, OwnedActionButton;
  Ref<GameObject> ParentButton;  // leads to the hull or weapon that the selected item belongs to
  LocalizedKey ParentKey{"items.belongs_to"};
  Ref<AmountLabel> PrimaryPriceLabel, SecondaryPriceLabel;
  Ref<Text> TitleText;
  float CursorDelay = -0.2f;  // where the camera slides
  FIELDS(Behaviour, TabButtons, KindZeroObjectA, OtherKindObject, KindZeroObjectB, FixedTabObject, EmptyNote, ListPanel,
         ListView, PrimaryBuyButton, SecondaryBuyButton, OfferButton, OwnedActionButton, ParentButton, ParentKey,
         PrimaryPriceLabel, SecondaryPriceLabel, TitleText, CursorDelay)
  std::shared_ptr<ItemModelAccessors> Item;
  ItemList RelatedList, ServiceList, FixedTypeList, MarketList;
  std::shared_ptr<ItemViewModel> Selected;
  int Tab = 0;
  std::function<void()> OnClosed;  // runs once

  static inline Injected<ItemModelProvider> ItemService;
  static bool IsListable(const ItemViewModel& item) {
    return item.OwnedItem || item.HasPrice() || item.IsAlwaysListed();
  }
  static void ShowCursorNow();

  void Show(const std::shared_ptr<ItemViewModel>& item, int tab);
  void OpenTab(int tab, bool atOnce);  // otherwise the list changes in the middle of the panel's clip
  void ReopenTab(bool atOnce) { OpenTab(Tab, atOnce); }
  void Refresh();                                           // from the top of the list
  void Drop(const std::shared_ptr<ItemViewModel>& item);    // it is no longer sold
  void Follow(const std::shared_ptr<ItemViewModel>& item);  // it is sold now, or the player has got it
  void Clear();
  void UpdateButtons();  // for the selected item

  void OnOptionChosen(const Boxed& option);
  void OnOptionClicked(const Boxed& option);  // mounts an owned one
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
  void FindItems();       // that go with `Item`
  void RefreshInPlace();  // keeps the list's place and the selected item
  void ShowList(ItemList ItemTabScreen::* list, bool atOnce);
  void RefreshTabButtons();
  ItemViewModel& SelectedItem() const;

  ItemList ItemTabScreen::* shownList = nullptr;
  bool isOutdated = false;
};

Ref<ItemTabScreen> BuildItemTabScreen(GameObject& object);

}  // namespace game
