#pragma once

#include "menus/store/payment/purchase_events.h"
#include "ui/text/localization.h"

namespace game {

class PurchasePopup;

/// Base of the panels that sell for money: opens the purchase popup, which outlives them.
class StorePanelBase : public Behaviour, public IComponent {
 public:
  static constexpr std::int32_t Requested = 1;
  Ref<PurchasePopup> Popup;  // may be none
  LocalizedKey Title;        // a note below the offer in the popup
  std::string DefaultText = "-";
  FIELDS(Behaviour, Popup, Title, DefaultText)
  std::int32_t State = 0;
  std::vector<std::shared_ptr<IEntity>> PaymentMethods;

  void AddPaymentMethod(IEntity& method) { PaymentMethods.push_back(method.Share()); }
  void Reset();  // forgets popup and methods
  void OpenPurchase(IEntity& offer);
  void OpenPurchaseWith(const Ref<PurchasePopup>& popup, IEntity& offer);

  // These do nothing unless the popup is open.
  void ClosePopup();
  void ClosePopupUnlessWaiting();

 protected:
  bool IsPopupOpen() const;
};

/// Sells the one offer that it was given.
class OfferStorePanel : public StorePanelBase {
 public:
  FIELDS(StorePanelBase)
  std::shared_ptr<IEntity> Offer;
};

class PlainStorePanel : public StorePanelBase {
 public:
  FIELDS(StorePanelBase)
};

}  // namespace game
