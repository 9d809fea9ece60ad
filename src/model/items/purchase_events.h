#pragma once

#include "framework/component.h"
#include "framework/entity.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"

namespace game {

/// Kinds of payment methods that the game handles itself; other kinds are paid outside of the game. Card and
/// InternationalPhone also need a provider of the same name.
struct PaymentMethodKinds {
  static constexpr std::string_view Card = "card", FixedPhone = "phone", InternationalPhone = "mobile",
                                    Direct = "direct";
};

struct PaymentMethodInfo : PlainComponent, SharedMarker {
  std::string Provider, Kind, Title;
  bool Excluded = false;  // not allowed for special offers
  FIELDS(PlainComponent, Provider, Kind, Title, Excluded)

  bool IsCardForm() const { return Kind == PaymentMethodKinds::Card && Provider == Kind; }
  bool IsInternationalPhoneForm() const { return Kind == PaymentMethodKinds::InternationalPhone && Provider == Kind; }
};
struct SpecialOfferMethodMarker : PlainComponent, SharedMarker {};  // on a method that pays for special offers

// To the server, on the method and the offer.
struct DirectPurchaseEvent : EcsEvent, SharedMarker {};
struct ExternalPaymentEvent : EcsEvent, SharedMarker {};
struct PurchaseStartEvent : EcsEvent, SharedMarker {};

// To the server, on the offer and the method.
struct CardPaymentEvent : EcsEvent, SharedMarker {
  std::string EncryptedCard;
  FIELDS(EcsEvent, EncryptedCard)
};
struct PhonePaymentEvent : EcsEvent, SharedMarker {
  std::string Number;
  FIELDS(EcsEvent, Number)
};
struct FixedPhonePaymentEvent : PhonePaymentEvent {};
struct InternationalPhonePaymentEvent : PhonePaymentEvent {};

// From the server, on the user: the result of a purchase.
struct PurchaseDoneEvent : EcsEvent, SharedMarker {
  std::string Code;
  FIELDS(EcsEvent, Code)
};
struct PurchaseFailedEvent : EcsEvent, SharedMarker {
  std::int32_t Code = 0;
  FIELDS(EcsEvent, Code)
};
struct PhoneRetryEvent : EcsEvent, SharedMarker {};  // the phone number was refused
struct PurchaseClosedEvent : EcsEvent, SharedMarker {};
struct PurchaseCancelledEvent : EcsEvent, SharedMarker {};

enum class StoreAction : std::uint8_t {
  Viewed = 0,
  RegionChosen = 1,
  OfferChosen = 2,
  MethodChosen = 3,
  PaymentStarted = 4,
  OtherOfferChosen = 8
};
NAMES(StoreAction, Viewed, RegionChosen, OfferChosen, MethodChosen, PaymentStarted, OtherOfferChosen)

/// To the server, on the user: what the player does in the store.
struct StoreActionEvent : EcsEvent, SharedMarker {
  StoreActionEvent() = default;
  StoreActionEvent(StoreAction action, EntityId offer, EntityId method, std::string source)
      : Action(action), OfferId(offer), MethodId(method), Source(std::move(source)) {}
  StoreAction Action = StoreAction::Viewed;
  EntityId OfferId = 0, MethodId = 0;
  std::string Source;  // the name of the view
  FIELDS(EcsEvent, Action, OfferId, MethodId, Source)
};

/// To the server, on the user: exchanges this amount of the second currency.
struct SpendConfirmedEvent : EcsEvent, SharedMarker {
  std::int64_t Count = 0;
  FIELDS(EcsEvent, Count)
};

// To the server, on the user and the offer that the player sees.
struct OfferNoticeShownEvent : EcsEvent, SharedMarker {};

/// From the server, on the user: the amount that the player gets for the shown offer.
struct OfferAmountEvent : EcsEvent, SharedMarker {
  std::int64_t Amount = 0;
  FIELDS(EcsEvent, Amount)
};

struct RefreshStoreEvent : EcsEvent {};
void StoreRefresh();  // sends RefreshStoreEvent

}  // namespace game
