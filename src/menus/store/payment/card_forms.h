#pragma once

#include "framework/component.h"
#include "menus/store/payment/card_data.h"
#include "menus/store/store_dialog.h"
#include "net/protocol/shared_marker.h"
#include "platform/ui/input_field.h"

namespace game {

/// On a payment method of the card kind: the key of its payment server.
struct CardPaymentKeyComponent : PlainComponent, SharedMarker {
  std::string CardPaymentPublicKey;
  FIELDS(PlainComponent, CardPaymentPublicKey)
};

/// Beside a card form. A key that is set here counts in place of the method's.
class CardPaymentSettings : public Behaviour {
 public:
  std::string CardPaymentPublicKey;
  FIELDS(Behaviour, CardPaymentPublicKey)

  std::string KeyFor(const IEntity& method) const;
};

/// The five inputs of a card form.
struct CardInputs {
  Ref<InputField> Number, Month, Year, SecurityCode, Holder;
  RECORD(Number, Month, Year, SecurityCode, Holder)

  static CardInputs Build(GameObject& form, int codeLength);
  std::array<Ref<InputField>, 5> All() const { return {Number, Month, Year, SecurityCode, Holder}; }
  void Clear() const;
  bool ArePlausible() const;  // all but the security code, for which each form has its own rule
  std::string Encrypted(std::string_view publicKey) const;
};

/// Selects the right-hand neighbour of the input beside it when that is full.
class AutoAdvanceInput : public Behaviour {
 public:
  FIELDS(Behaviour)
  void Awake() override { GetComponent<InputField>()->OnValueChanged.AddListener(this, &AutoAdvanceInput::Advance); }

 private:
  void Advance(const std::string& text) const;
};

/// The step of a purchase in which the player types a card.
class CardPaymentPopup : public StoreDialog {
 public:
  Ref<Text> Caption;
  Ref<Animator> StateAnimator;
  CardInputs Inputs;
  FIELDS(StoreDialog, Caption, StateAnimator, Inputs)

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
