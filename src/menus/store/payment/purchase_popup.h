#pragma once

#include "menus/store/offers/offer_components.h"
#include "menus/store/payment/purchase_steps.h"
#include "model/items/purchase_events.h"

namespace game {

class CardPaymentPopup;

/// Sells an offer step by step: the choice of a payment method, the form of the method, and the result.
class PurchasePopup : public StoreDialog {
 public:
  using Method = std::shared_ptr<IEntity>;
  // The highest price that two kinds of payment methods allow.
  static constexpr std::string_view LimitedCurrency = "eur";
  static constexpr std::array<std::string_view, 2> LimitedKinds{"sms", "voucher"};
  static constexpr double LimitedAmount = 120;

  Ref<MethodChoicePanel> MethodList;
  Ref<FixedPrefixPhoneSubPanel> FixedPhonePanel;
  Ref<CardPaymentPopup> CardPopup;
  Ref<IntlPhoneSubPanel> InternationalPhonePanel;
  Ref<ConfirmationSubPanel> ConfirmationPanel;
  Ref<InfoSubPanel> InfoPanel;
  Ref<GameObject> ExtraPanel;
  Ref<MessageSubPanel> MessagePanel;
  LocalizedKey PriceCaption{"store.priceCaption"};
  PaletteColorRef AmountColour;
  FIELDS(StoreDialog, MethodList, FixedPhonePanel, CardPopup, InternationalPhonePanel, ConfirmationPanel, InfoPanel,
         ExtraPanel, MessagePanel, PriceCaption, AmountColour)
  std::shared_ptr<IEntity> Offer, Selected;  // Offer is null after the offer was removed
  std::optional<OfferReceipt> Receipt;       // set during a payment, unless the payment was refused
  EntityRefs Methods;                        // payment methods for the offer

  static Ref<PurchasePopup> Build(GameObject& parent);
  static Ref<PurchasePopup> OfMenu();    // the menu's popup; may be null
  static Ref<PurchasePopup>& Current();  // the popup that was opened last
  static bool IsUnderWay() { return Current() && Current()->IsOpen(); }
  static constexpr float Pause = 0.5f;  // seconds until other windows check IsUnderWay again
  static void Open(const Ref<PurchasePopup>& popup, IEntity& offer, const EntityRefs& methods,
                   std::string_view caption);
  // Both return a line of rich text with the contents of an offer. DescribeOffer adds the price.
  static std::string DescribeGoods(const IEntity& offer);
  static std::string DescribeOffer(const IEntity& offer);

  void SelectMethod(Method method);
  void SendStoreAction(StoreAction action, const IEntity& method) const;
  void OpenCardForm(Method method);
  void OpenFixedPhone(Method method);
  void OpenInternationalPhone(Method method, std::string number);

  void RetryInternationalPhone();
  void ShowConfirmation(std::string_view code);
  void ShowFailure();

  void LoseOffer();  // called when the offer is no longer sold
  void ShowNewTerms() const;
  void AddMethod(Method method);  // adds a new payment method to the open list

  bool IsWaiting() const { return InfoPanel->GetGameObject()->ActiveInHierarchy(); }
  void CloseUnlessWaiting();
  void Close();
  void HideAll() const;

 private:
  void ShowMethodList(std::string_view caption);
  void ReopenMethodList() { ShowMethodList(""); }
  void BeginPayment(const IEntity& method);
  void WaitForPayment(Method method);
  void PayByFixedPhone(Method method);
  void PayByInternationalPhone(Method method);
};

}  // namespace game
