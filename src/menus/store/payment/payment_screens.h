#pragma once

#include "framework/any_of.h"
#include "menus/store/offers/offer_views.h"
#include "menus/store/payment/card_forms.h"
#include "menus/store/payment/phone_number_input.h"
#include "model/items/purchase_events.h"
#include "ui/lists/typed_entity_ref.h"

namespace game {

// Payment screens that open from the catalogue. Each visible form has its own entity. A form sells the offer that has
// an OfferChosenComponent, by the payment method that has a MethodChosenComponent.

/// Base of the payment forms: a list of what the player buys, and the button that pays.
class PaymentForm : public Behaviour, public IComponent {
 public:
  Ref<PriceRowsList> Prices;
  Ref<Button> ConfirmButton;
  FIELDS(Behaviour, Prices, ConfirmButton)
};

class CardPaymentView : public PaymentForm {
 public:
  Ref<Text> MethodText;
  CardInputs Inputs;
  FIELDS(PaymentForm, MethodText, Inputs)

  void Validate() const;
  void ResetFields() const;
  void Awake() override;
  void OnEnable() override { ResetFields(); }
};

class FixedPhoneEntryPanel : public PaymentForm {
 public:
  Ref<Text> PrefixText;
  Ref<InputField> NumberField;  // the phone number is complete when the character limit is reached
  FIELDS(PaymentForm, PrefixText, NumberField)

  std::string FullNumber() const;
  void UpdateButton() const;
  void Clear() const;
  void Awake() override { NumberField->OnValueChanged.AddListener(this, &FixedPhoneEntryPanel::UpdateButton); }
  void OnEnable() override { Clear(); }
};

class IntlPhoneEntryPanel : public PaymentForm {
 public:
  Ref<PhoneNumberInput> Number;
  FIELDS(PaymentForm, Number)

  std::string FullNumber() const { return Number->FullNumber(); }
  void UpdateButton() const;
  void DisableButton() const { ConfirmButton->SetInteractable(false); }
  void Awake() override { Number->Input()->OnValueChanged.AddListener(this, &IntlPhoneEntryPanel::UpdateButton); }
  void OnEnable() override { UpdateButton(); }
};

/// Shows one page at a time: the list of payment methods or one of three forms.
class PaymentScreens : public Behaviour, public IComponent {
 public:
  Ref<GameObject> MethodPage, CardPage, FixedPhonePage, IntlPhonePage;
  Ref<Transform> MethodList;
  Ref<Text> Status;  // state of the last payment
  FIELDS(Behaviour, MethodPage, CardPage, FixedPhonePage, IntlPhonePage, MethodList, Status)

  static constexpr float StatusHeight = 40;
  static Ref<PaymentScreens> Build(GameObject& parent);  // adds screens with their own entity
  void ShowOnly(const Ref<GameObject>& page) const;      // null hides all pages

  // During a payment, methods and forms are locked, so that the player does not pay twice.
  static EntityId& PaidOffer();  // 0 without a payment; also valid while the screens are closed
  static bool IsUnderWay() { return PaidOffer() != 0; }
  static constexpr float Patience = 300;     // seconds; the result of a payment may never come
  static void BeginPayment(EntityId offer);  // locks all payments until the result, for at most `Patience`
  static void EndPayment();
  bool IsWaiting() const;
  void SetWaiting(bool waiting) const;
  void Wait(EntityId offer) const;  // locks the methods, and shows that a payment runs

  void OnEnable() override;
};
using OpenPaymentEvent = TypedEntityRefOf<PaymentScreens, 0>;  // to an offer: opens the screens

/// To the user: the server has not told the result of the payment in time.
struct PaymentOverdueEvent : EcsEvent {};
/// Any event that ends the wait for a payment.
using PaymentEnd = AnyOf<PurchaseDoneEvent, PurchaseFailedEvent, PhoneRetryEvent, PurchaseClosedEvent,
                         PurchaseCancelledEvent, PaymentOverdueEvent>;

/// On the user: dialling codes of the countries whose phones can pay, by region.
struct PhonePrefixesComponent : PlainComponent, SharedMarker {
  OrderedMap<std::string, std::string> Prefixes;
  FIELDS(PlainComponent, Prefixes)

  static void ShowOwn(const IEntity& user, Text& label);  // shows the code of the user's region, or nothing
};
/// On a separate entity during a purchase: the number of the phone that pays.
struct PhoneNumberComponent : PlainComponent {
  std::string Number;
};
struct PhonePendingComponent : PlainComponent {};  // on a form whose phone number was sent to the server

// To the PaymentScreens.
struct MethodScreenAEvent : EcsEvent {};  // opens the card form
struct MethodScreenBEvent : EcsEvent {};  // opens the form for a phone of the player's country
struct MethodScreenCEvent : EcsEvent {};  // opens the form for a phone of any country

// To a form.
struct PaymentConfirmEvent : EcsEvent {};  // from the button that pays
struct PaymentCancelEvent : EcsEvent {};
struct CardFormSubmittedEvent : EcsEvent {};
struct CardFormCancelledEvent : EcsEvent {};
struct MethodChosenEvent : EcsEvent {};  // the payment has started; sent to a form or to a payment method

/// Closes the screens above the payment screens in a stack of screens.
class EntryStackUnwinder : public Behaviour {
 public:
  FIELDS(Behaviour)
  /// The last entry of `stack` is the top screen. If the payment screens are on the same object, they are closed, too.
  void Unwind(std::vector<TypedEntityRef>& stack) const;
};

}  // namespace game
