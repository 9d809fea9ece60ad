#pragma once

#include "menus/store/offers/offer_components.h"
#include "menus/store/payment/purchase_events.h"
#include "menus/store/payment/purchase_steps.h"

namespace game {

class CardPaymentPopup;

/// Leads from the wish to buy an offer, by the choice of a method and its form, to the request and its result.
class PurchasePopup : public StoreDialog {
 public:
  using Method = std::shared_ptr<IEntity>;
  // Two kinds of methods do not pay more than this.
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
  std::shared_ptr<IEntity> Offer, Selected;  // none once the offer has gone
  std::optional<OfferReceipt> Receipt;       // of a payment that has been sent, and not refused
  EntityRefs Methods;                        // that pay for the offer

  static Ref<PurchasePopup> Build(GameObject& parent);
  static Ref<PurchasePopup> OfMenu();    // none when the menu has none
  static Ref<PurchasePopup>& Current();  // that was opened last
  static bool IsUnderWay() { return Current() && Current()->IsOpen(); }
  static constexpr float Pause = 0.5f;  // seconds after which others ask again
  static void Open(const Ref<PurchasePopup>& popup, IEntity& offer, const EntityRefs& methods,
                   std::string_view caption);
  // One line of rich text: what an offer grants, and also its price.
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

  void LoseOffer();  // it can no longer be bought
  void ShowNewTerms() const;
  void AddMethod(Method method);  // that can be chosen now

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
