#pragma once

#include "ui/input/first_click.h"
#include "ui/text/localization.h"

namespace platform {
class Text;
}  // namespace platform

namespace game {

class IEngineInternal;
class IEntity;
class ItemViewModel;

/// Asks the player to confirm a purchase, or shows how much money is missing. The menu has one dialog.
class ItemPurchaseDialog : public Behaviour {
 public:
  using Callback = std::function<void()>;
  static constexpr std::string_view ConfirmTrigger = "Confirm", CloseTrigger = "Close";

  Ref<GameObject> PrimaryConfirmButton, SecondaryConfirmButton;
  Ref<Text> ConfirmText, PrimaryPriceText, SecondaryPriceText;
  LocalizedKey ConfirmKey{"items.purchase.confirm"};
  Ref<GameObject> ConfirmPanel, SecondaryShortfallPanel, PrimaryShortfallPanel;
  LocalizedKey SecondaryShortfallKey{"items.purchase.secondary_shortfall"};
  LocalizedKey PrimaryShortfallKey{"items.purchase.primary_shortfall"};
  Ref<Text> SecondaryShortfallText, PrimaryShortfallText;
  Ref<GameObject> StillBuying;  // visible until the server answers an earlier purchase of the item
  FIELDS(Behaviour, PrimaryConfirmButton, SecondaryConfirmButton, ConfirmText, PrimaryPriceText, SecondaryPriceText,
         ConfirmKey, ConfirmPanel, SecondaryShortfallPanel, PrimaryShortfallPanel, SecondaryShortfallKey,
         PrimaryShortfallKey, SecondaryShortfallText, PrimaryShortfallText, StillBuying)
  Callback PurchaseCallback, ClosedCallback;
  std::int32_t StoredPrice = 0, StoredQuantity = 0;
  std::shared_ptr<ItemViewModel> Item;
  bool ReturnToPanel = false;

  static inline Injected<IEngineInternal> EngineAccessor;
  static Ref<ItemPurchaseDialog> Find();  // returns the menu's dialog

  /// Offers the item at its price in the first currency.
  void Show(std::shared_ptr<ItemViewModel> item, Callback onPurchased, std::string_view titleOverride = {},
            Callback onClosed = {});
  /// Offers the item at a price in the second currency.
  void ShowWithPrice(std::shared_ptr<ItemViewModel> item, Callback onPurchased, std::int32_t price,
                     std::int32_t quantity = 1, std::string_view titleOverride = {}, bool returnToPanel = false,
                     Callback onClosed = {});
  void ShowShortfall(std::int32_t price);  // shows how much of the first currency is missing
  void ShowSecondaryShortfall(std::int32_t price) { ShowWithPrice(nullptr, {}, price); }

  static std::string ItemTitle(const ItemViewModel* item, std::int32_t count, std::string_view titleOverride);
  static std::string ItemName(const ItemViewModel& item);

  /// Ignores the second half of a double click on the button that opened the dialog.
  template <void (ItemPurchaseDialog::*Confirm)()>
  void ConfirmByClick() {
    if (!firstClick.MayBeDoubled()) (this->*Confirm)();
  }
  void ConfirmPrimary();
  void ConfirmSecondary();
  void BuyCurrency();
  void OnBack();
  void Close();
  void Drop(const ItemViewModel& item);    // closes the dialog of an item that is no longer sold
  void CheckClose();                       // called at the end of the confirmation's clip
  void FollowBalance();                    // updates the open dialog after a change of the balance
  void FollowOwned(const IEntity& owned);  // closes the dialog if the player got the item in another way

  void Update() override {
    FollowPrice();
    ShowWhetherBuying();
  }

 private:
  void Open(std::int32_t price, Callback onPurchased, Callback onClosed);
  void ShowPanel(const Ref<GameObject>& panel);
  void ShowMissing(const Ref<GameObject>& panel, Text& text, const LocalizedKey& format, std::int64_t balance);
  void ShowConfirmation(const Ref<GameObject>& button, Text& price, std::string_view titleOverride);
  void ShowWhetherBuying();
  void FollowPrice();  // the server charges the current price, not the price when the dialog opened
  ItemViewModel& BeginPurchase(const Ref<GameObject>& button);

  std::function<void()> choosePanel;           // chooses a panel by the balance; null after the player's answer
  std::function<std::int32_t()> currentPrice;  // null if the price cannot change
  FirstClick firstClick;
};

/// Builds the dialog, inactive, on an object below the menu's root.
void BuildItemPurchaseDialog(GameObject& object);

}  // namespace game
