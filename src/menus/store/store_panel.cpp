/*
 * Opens and closes the purchase popup for the store panels, handing over the offer, the payment
 * methods and the title.
 */
#include "menus/store/store_panel.h"

#include "menus/store/payment/purchase_popup.h"

namespace game {

void StorePanelBase::Reset() {
  Popup = nullptr;
  PaymentMethods.clear();
}

void StorePanelBase::OpenPurchase(IEntity& offer) { PurchasePopup::Open(Popup, offer, PaymentMethods, Title.Text()); }

void StorePanelBase::OpenPurchaseWith(const Ref<PurchasePopup>& popup, IEntity& offer) {
  // Remembered, so that later closing calls reach this popup too.
  Popup = popup;
  OpenPurchase(offer);
}

// Popup may be null, so it is tested first.
bool StorePanelBase::IsPopupOpen() const { return Popup && Popup->GetGameObject()->ActiveInHierarchy(); }

void StorePanelBase::ClosePopup() {
  if (IsPopupOpen()) Popup->Close();
}

void StorePanelBase::ClosePopupUnlessWaiting() {
  if (IsPopupOpen()) Popup->CloseUnlessWaiting();
}

}  // namespace game
