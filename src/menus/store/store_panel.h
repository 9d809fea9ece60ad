#pragma once

#include "model/items/purchase_events.h"
#include "ui/text/localization.h"

namespace game {

class PurchasePopup;

/// Base of the panels that sell for money. They open the purchase popup, which stays open if the panel is destroyed.
class StorePanelBase : public Behaviour, public IComponent {
 public:
  static constexpr std::int32_t Requested = 1;
  Ref<PurchasePopup> Popup;  // optional
  LocalizedKey Title;        // a note below the offer in the popup
  std::string DefaultText = "-";
  FIELDS(Behaviour, Popup, Title, DefaultText)
  std::int32_t State = 0;
  std::vector<std::shared_ptr<IEntity>> PaymentMethods;

  void AddPaymentMethod(IEntity& method) { PaymentMethods.push_back(method.Share()); }
  void Reset();  // clears the popup and the payment methods
  void OpenPurchase(IEntity& offer);
  void OpenPurchaseWith(const Ref<PurchasePopup>& popup, IEntity& offer);

  // Both do nothing if the popup is closed.
  void ClosePopup();
  void ClosePopupUnlessWaiting();

 protected:
  bool IsPopupOpen() const;
};

/// Sells a single offer.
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
