/*
 * Builds the inputs of a card form, checks them while the player types, and sends the card as an
 * encrypted payment event. CardPaymentPopup is filled by Show, and each change of an input runs
 * Validate, which sets the flag for the pay button. Pay encrypts the inputs with the key from the
 * configuration and schedules the event with the offer and the method attached. It then runs the
 * submit callback, or the cancel callback if the encryption fails.
 */
#include "menus/store/payment/card_forms.h"

#include "account/login/validated_input_field.h"
#include "framework/needs/config.h"
#include "framework/nodes/part_of.h"
#include "menus/store/offers/offer_components.h"
#include "menus/store/payment/input_formatters.h"
#include "menus/store/payment/purchase_popup.h"
#include "services/boot/engine_access.h"
#include "ui/building/box_layout.h"
#include "ui/menu/back_override.h"

namespace game {

// A missing configuration gives the same empty text as a missing key, so CanUse needs only one
// check.
std::string CardPaymentSettings::CardPaymentPublicKey() {
  static const Injected<IConfigProvider> config;
  return config->HasConfig(ConfigPath) ? config->GetConfig(ConfigPath)->GetString(ConfigKey) : "";
}

bool CardPaymentSettings::CanUse(const PaymentMethodInfo& method) {
  return !method.IsCardForm() || !CardPaymentPublicKey().empty();
}

// The code limit is a parameter because codes have three or four digits. It only limits typing;
// ArePlausible checks the shortest length.
CardInputs CardInputs::Build(GameObject& form, int codeLimit) {
  CardInputs inputs;
  // Leaves room for the longest card number: 19 digits and the three separators that
  // CardNumberFormatter inserts before the 5th, 9th and 13th digit.
  inputs.Number = Ui::Input(form, "Number", "store.cardNumber", 22);
  Ui::Row(form, "Expiry", [&](GameObject& line) {
    BoxLayout::Line(line);
    const auto add = [&](std::string_view name, std::string_view key, int limit, float width) {
      const Ref<InputField> input = Ui::Input(line, name, key, limit);
      input->GetGameObject()->AddComponent<DigitsOnlyFilter>();
      BoxLayout::KeepWidth(*input->GetGameObject(), width);
      return input;
    };
    inputs.Month = add("Month", "store.cardMonth", 2, 80);
    inputs.Year = add("Year", "store.cardYear", 2, 80);
    inputs.SecurityCode = add("Code", "store.cardCode", codeLimit, 200);
  });
  inputs.Holder = Ui::Input(form, "Holder", "store.cardHolder", 40);
  inputs.Number->GetGameObject()->AddComponent<CardNumberFormatter>();
  inputs.Holder->GetGameObject()->AddComponent<UpperCaseCharFilter>();
  SecretInputMask::Cover(*inputs.SecurityCode);
  TabNavigation::SetOrder({inputs.Number, inputs.Month, inputs.Year, inputs.SecurityCode, inputs.Holder});
  // Only month and year have a fixed length. Numbers and codes differ in length by card type, so
  // reaching the limit is no sign that they are complete.
  for (const Ref<InputField>& input : {inputs.Month, inputs.Year}) {
    input->GetGameObject()->AddComponent<AutoAdvanceInput>();
  }
  return inputs;
}

void CardInputs::Clear() const {
  for (const Ref<InputField>& input : All()) {
    // The references are null until Build has set them, and OnDisable calls this method too.
    if (input) input->SetText("");
  }
}

// The year must fill its input, so "7" fails, while the month may be "5" or "05". An empty month
// fails to parse and makes the form implausible.
bool CardInputs::ArePlausible(int shortestCode) const {
  std::int32_t month = 0;
  return TextLength(SecurityCode->Text()) >= shortestCode && CardTypeTable::IsKnown(Number->Text()) &&
         TextLength(Year->Text()) == Year->CharacterLimit && !Holder->Text().empty() &&
         TryParseInt32(Month->Text(), month) && month >= 1 && month <= 12;
}

// Detect gives Unknown while the number is incomplete, so the result is three until, for example,
// 15 digits starting with 34 are there.
int CardInputs::CodeLengthOf(std::string_view number) {
  return CardTypeTable::Detect(number) == CardType::Travel ? LongestCode : UsualCode;
}

// Call this only when ArePlausible holds, because the month must parse as a number. "05" is sent
// as month "5", and "31" as year "2031". CreatedAt stays empty here, as ToJson sets it.
std::string CardInputs::Encrypted() const {
  const CardDataEncryptor encryptor = CardDataEncryptor::Create(CardPaymentSettings::CardPaymentPublicKey());
  CardData card{.Number = ReplaceAll(Number->Text(), CardNumberSeparator, ""),
                .HolderName = Holder->Text(),
                .ExpiryMonth = FormatNumber(ParseInt32(Month->Text())),
                .ExpiryYear = std::string(CardData::ExpiryYearPrefix) + Year->Text(),
                .SecurityCode = SecurityCode->Text()};
  return encryptor.Encrypt(card.ToJson());
}

// Compares with the input's own limit, so month and year share this code. The neighbour to the
// right must have an InputField.
void AutoAdvanceInput::Advance() const {
  const Ref<InputField> input = GetComponent<InputField>();
  if (TextLength(input->Text()) != input->CharacterLimit) return;
  TabNavigation::Advance(input->Navigation().Right->GetComponent<InputField>());
}

Ref<CardPaymentPopup> CardPaymentPopup::Build(GameObject& parent) {
  return StoreDialog::Build<CardPaymentPopup>(parent, "Card", [](CardPaymentPopup& popup, GameObject& frame) {
    Ui::Title(frame, "Title", "store.payByCard");
    popup.Caption = Ui::Heading(frame, "Offer");
    popup.MethodText = Ui::Label(frame, "Method");
    popup.MethodText->SetColor(UiSurface::QuietText);
    popup.Inputs = CardInputs::Build(frame, CardInputs::LongestCode);
    const Ref<Button> pay = Ui::MakeMain(Ui::Action(frame, "Pay", "store.pay", Ref(&popup), &CardPaymentPopup::Pay));
    popup.StateAnimator = EnableByFlag(pay, StateBool);
    Ui::Action(frame, "Cancel", "store.cancel", Ref(&popup), &CardPaymentPopup::Close);
  });
}

// Listens to all five inputs, because a change in any of them can make the form plausible or not.
void CardPaymentPopup::Awake() {
  for (const Ref<InputField>& input : Inputs.All())
    input->OnValueChanged.AddListener(this, &CardPaymentPopup::Validate);
}

void CardPaymentPopup::Validate() const {
  if (StateAnimator) StateAnimator->SetBool(StateBool, Inputs.ArePlausible(CardInputs::UsualCode));
}

// The callbacks replace those of the previous purchase before the popup appears. The popup appears
// before the number input is selected, because an input must be active to take the focus.
void CardPaymentPopup::Show(IEntity& bought, IEntity& payer, Action cancel, Action submit) {
  offer = bought.Share();
  method = payer.Share();
  Inputs.Clear();
  BackOverride::Take(this, &CardPaymentPopup::Close);
  onCancel = std::move(cancel);
  onSubmit = std::move(submit);
  Appear();
  Inputs.Number->Select();
  Caption->SetContent(PurchasePopup::DescribeOffer(bought));
  MethodText->SetContent(PartOf<PaymentMethodInfo>(payer).Title);
}

void CardPaymentPopup::Pay() {
  Leave(nullptr);
  CardPaymentEvent payment;
  try {
    payment.EncryptedCard = Inputs.Encrypted();
  } catch (const Error& error) {
    Debug::LogError("The card cannot be encrypted: " + error.Message());
    // Runs a copy, so the callback may call Show again and replace onCancel while it is running.
    // No event is scheduled in this case.
    return Action(onCancel)();
  }
  // The event carries only the encrypted card; the offer and the method travel as attached
  // entities.
  EngineAccess::NewEvent(payment).Attach(offer).Attach(method).Schedule();
  Action{onSubmit}();
}

}  // namespace game
