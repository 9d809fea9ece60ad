#pragma once

#include "menus/store/payment/card_data.h"
#include "menus/store/store_dialog.h"
#include "platform/ui/input_field.h"
#include "ui/text_input/form_keys.h"

namespace game {

struct PaymentMethodInfo;

/// Reads the key of the payment server from the installation, because a key from the network could be forged. Without a
/// key, the player cannot pay by card.
struct CardPaymentSettings {
  static constexpr std::string_view ConfigPath = "payments", ConfigKey = "cardPaymentPublicKey";
  static std::string CardPaymentPublicKey();  // empty if the installation has no key
  static bool CanUse(const PaymentMethodInfo& method);
};

/// The five inputs of a card form.
struct CardInputs {
  Ref<InputField> Number, Month, Year, SecurityCode, Holder;
  RECORD(Number, Month, Year, SecurityCode, Holder)

  static constexpr int UsualCode = 3, LongestCode = 4;  // number of digits; few cards have four
  static CardInputs Build(GameObject& form, int codeLimit);
  std::array<Ref<InputField>, 5> All() const { return {Number, Month, Year, SecurityCode, Holder}; }
  void Clear() const;
  bool ArePlausible(int shortestCode) const;
  static int CodeLengthOf(std::string_view number);
  std::string Encrypted() const;  // throws FormatError or ArgumentError for an invalid key
};

/// When the input on the same object is full, selects the next input to the right.
class AutoAdvanceInput : public Behaviour {
 public:
  FIELDS(Behaviour)
  void Awake() override { GetComponent<InputField>()->OnValueChanged.AddListener(this, &AutoAdvanceInput::Advance); }

 private:
  void Advance() const;  // checks the text after the input's filter has removed characters
};

/// The step of a purchase in which the player types the card data.
class CardPaymentPopup : public StoreDialog {
 public:
  Ref<Text> Caption, MethodText;
  Ref<Animator> StateAnimator;
  CardInputs Inputs;
  FIELDS(StoreDialog, Caption, MethodText, StateAnimator, Inputs)

  static Ref<CardPaymentPopup> Build(GameObject& parent);
  void Show(IEntity& offer, IEntity& method, Action cancel, Action submit);
  void Close() { Leave(onCancel); }
  void Pay();
  void Validate() const;

  void Awake() override;
  void OnDisable() override { Inputs.Clear(); }

 private:
  std::shared_ptr<IEntity> offer, method;
  Action onCancel, onSubmit;
};

}  // namespace game
