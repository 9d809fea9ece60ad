/*
 * Registers the purchase components and events declared in the header, and sends
 * RefreshStoreEvent, which is not registered, to a system target.
 */
#include "model/items/purchase_events.h"

#include "framework/engine/system_target.h"
#include "services/boot/engine_access.h"

namespace game {

void StoreRefresh() { EngineAccess::SendEvent(RefreshStoreEvent(), *SystemTarget::Create()); }

REGISTER(PaymentMethodInfo);
REGISTER(SpecialOfferMethodMarker);
REGISTER(DirectPurchaseEvent);
REGISTER(ExternalPaymentEvent);
REGISTER(PurchaseStartEvent);
REGISTER(CardPaymentEvent);
// Only the two derived phone events are registered; their base, PhonePaymentEvent, is not.
REGISTER(FixedPhonePaymentEvent);
REGISTER(InternationalPhonePaymentEvent);
REGISTER(PurchaseDoneEvent);
REGISTER(PurchaseFailedEvent);
REGISTER(PhoneRetryEvent);
REGISTER(PurchaseClosedEvent);
REGISTER(PurchaseCancelledEvent);
REGISTER(StoreActionEvent);
REGISTER(SpendConfirmedEvent);
REGISTER(OfferNoticeShownEvent);
REGISTER(OfferAmountEvent);

}  // namespace game
