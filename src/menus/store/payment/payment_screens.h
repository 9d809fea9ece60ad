#pragma once

#include "menus/store/offers/offer_views.h"
#include "menus/store/payment/card_forms.h"
#include "menus/store/payment/phone_number_input.h"
#include "ui/lists/typed_entity_ref.h"

namespace game {

// Paying on whole screens, where the catalogue leads. Each form has an entity while it shows, and is about the offer
// with `OfferChosenComponent` and the method with `MethodChosenComponent`.

/// Base of the forms: what is bought, the button that pays, and one that leads back.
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
  Ref<InputField> NumberField;  // the number is complete at its limit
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

/// The list of methods and the three forms, of which one shows at a time.
class PaymentScreens : public Behaviour, public IComponent {
 public:
  Ref<GameObject> MethodPage, CardPage, FixedPhonePage, IntlPhonePage;
  Ref<Transform> MethodList;
  Ref<Text> Status;  // how the last payment stands
  FIELDS(Behaviour, MethodPage, CardPage, FixedPhonePage, IntlPhonePage, MethodList, Status)

  static constexpr float StatusHeight = 40;
  static Ref<PaymentScreens> Build(GameObject& parent);  // with an entity of its own
  void ShowOnly(const Ref<GameObject>& page) const;      // none: it closes

  // From the start of a payment to its end the methods and forms are locked: nobody pays twice.
  static EntityId& PaidOffer();  // 0: none; also while these screens are closed
  static bool IsUnderWay() { return PaidOffer() != 0; }
  bool IsWaiting() const;
  void SetWaiting(bool waiting) const;
  void Wait(EntityId offer) const;  // and says so

  void OnEnable() override;
};
using OpenPaymentEvent = TypedEntityRefOf<PaymentScreens, 0>;  // to the offer, and bound to it

/// On the user: the dialling codes of the countries from which a phone can pay, by region.
struct PhonePrefixesComponent : PlainComponent, SharedMarker {
  OrderedMap<std::string, std::string> Prefixes;
  FIELDS(PlainComponent, Prefixes)

  static void ShowOwn(const IEntity& user, Text& label);  // that of his region; nothing without one
};
/// On an entity of its own, until the purchase has ended: the number that pays.
struct PhoneNumberComponent : PlainComponent {
  std::string Number;
};
struct PhonePendingComponent : PlainComponent {};  // on a form whose number the server has

// To the screens.
struct MethodScreenAEvent : EcsEvent {};  // the card form
struct MethodScreenBEvent : EcsEvent {};  // the phone of this country
struct MethodScreenCEvent : EcsEvent {};  // any phone

// To a form.
struct PaymentConfirmEvent : EcsEvent {};  // its buttons
struct PaymentCancelEvent : EcsEvent {};
struct CardFormSubmittedEvent : EcsEvent {};
struct CardFormCancelledEvent : EcsEvent {};
struct MethodChosenEvent : EcsEvent {};  // also to a method: the payment is on its way

/// Closes the screens that lie on the payment screens in a stack.
class EntryStackUnwinder : public Behaviour {
 public:
  FIELDS(Behaviour)
  /// The top is the end. The payment screens go too when they stand on this object.
  void Unwind(std::vector<TypedEntityRef>& stack) const;
};

}  // namespace game
