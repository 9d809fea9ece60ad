#pragma once

#include "menus/store/payment/phone_number_input.h"
#include "menus/store/store_dialog.h"
#include "ui/input/first_click.h"

namespace game {

struct OfferReceipt;

// The windows that the purchase popup shows one at a time.

using EntityRefs = std::vector<std::shared_ptr<IEntity>>;

struct MethodChosenComponent : PlainComponent {};
struct PaymentMethodClickedEvent : EcsEvent {};

/// The button of a payment method.
class MethodEntryView : public Behaviour {
 public:
  Ref<SpriteByKeyImage> Icon;  // Icon->Names are kinds of payment methods
  Ref<Text> TitleText, NoteText;
  Ref<GameObject> MarkA, MarkB, MarkC;
  FIELDS(Behaviour, Icon, TitleText, NoteText, MarkA, MarkB, MarkC)
  std::shared_ptr<IEntity> Method;

  static Ref<MethodEntryView> Prefab();
  void SetMethod(const Boxed& method);  // throws InvalidCastError if the value is not an entity
  void Refresh(const IEntity& method) const;
  void SetIcon(std::string_view name) const;
  void Click();
};

class MethodChoicePanel : public StoreDialog {
 public:
  using Choose = std::function<void(std::shared_ptr<IEntity> method)>;
  Ref<Transform> EntriesParent;
  Ref<Text> OfferText, NoteText;
  Ref<MethodEntryView> EntryPrefab;
  Ref<GameObject> NoMethods, StillPaying;
  FIELDS(StoreDialog, EntriesParent, OfferText, NoteText, EntryPrefab, NoMethods, StillPaying)
  Action OnCancel;
  Choose OnChoose;

  static Ref<MethodChoicePanel> Build(GameObject& parent);
  void Show(IEntity& offer, const EntityRefs& methods, Action cancel, Choose choose, std::string_view note);
  void Add(const std::shared_ptr<IEntity>& method);
  void Close() { Leave(OnCancel); }
  void ClearEntries() const;
  void OnDisable() override { ClearEntries(); }
  void Update() override;

 private:
  void Pick(std::shared_ptr<IEntity> method);

  FirstClick firstClick;
};

/// Shows what the player has bought, and the price.
class ConfirmationSubPanel : public StoreDialog {
 public:
  Ref<Text> CodeText, PriceText, AmountText, ExtraText, PhoneText;
  Ref<GameObject> AmountGroup;
  FIELDS(StoreDialog, CodeText, PriceText, AmountText, ExtraText, PhoneText, AmountGroup)
  Action OnClose;

  static Ref<ConfirmationSubPanel> Build(GameObject& parent);
  void Show(const OfferReceipt& bought, std::string_view code, std::string_view number, Action close);
  void Close() { Leave(OnClose); }
  void SetPrice(double price, std::string_view currency) const;
  void SetAmount(std::int64_t count) const;
  void ShowExtraText(std::string_view text) const;
  void HideAmount() const;
};

/// Shows that the purchase has failed.
class MessageSubPanel : public StoreDialog {
 public:
  Ref<Text> MessageText;
  FIELDS(StoreDialog, MessageText)
  Action OnClose;

  static Ref<MessageSubPanel> Build(GameObject& parent);
  void Show(std::string_view offer, Action close);
  void Close();
};

/// Shows that a payment is running.
class InfoSubPanel : public StoreDialog {
 public:
  Ref<Text> MessageText;
  FIELDS(StoreDialog, MessageText)

  static Ref<InfoSubPanel> Build(GameObject& parent);
  void Show(std::string_view offer);
};

/// Asks for the number of the phone that pays.
class PhoneSubPanel : public StoreDialog {
 public:
  Ref<Text> OfferText;
  Ref<Animator> StateAnimator;
  FIELDS(StoreDialog, OfferText, StateAnimator)
  Action OnCancel, OnConfirm;

  void Cancel() { Leave(OnCancel); }
  void Confirm() { Leave(OnConfirm); }

 protected:
  void AddHead(GameObject& frame);
  void AddButtons(GameObject& frame);
  void Ask(IEntity& offer, InputField& input, Action cancel, Action confirm);
};

class FixedPrefixPhoneSubPanel : public PhoneSubPanel {
 public:
  Ref<InputField> NumberInput;  // the phone number is complete when the character limit is reached
  Ref<Text> PrefixLabel;
  FIELDS(PhoneSubPanel, NumberInput, PrefixLabel)

  static Ref<FixedPrefixPhoneSubPanel> Build(GameObject& parent);
  void Clear() const;
  void Show(IEntity& offer, Action cancel, Action confirm);
  std::string FullNumber() const;
  void ShowPrefix() const;  // shows the dialling code of the player's country; without it, the player cannot pay
  void Awake() override { NumberInput->OnValueChanged.AddListener(this, &FixedPrefixPhoneSubPanel::Validate); }

 private:
  void Validate() const;
};

class IntlPhoneSubPanel : public PhoneSubPanel {
 public:
  Ref<PhoneNumberInput> NumberInput;
  Ref<Text> Refusal;
  FIELDS(PhoneSubPanel, NumberInput, Refusal)

  static Ref<IntlPhoneSubPanel> Build(GameObject& parent);
  void Show(IEntity& offer, std::string refusedNumber, Action cancel, Action confirm);
  std::string FullNumber() const { return NumberInput->FullNumber(); }
  void TakePrefixes() const;  // copies the dialling codes that the server has sent
  void Awake() override { NumberInput->Input()->OnValueChanged.AddListener(this, &IntlPhoneSubPanel::Validate); }

 private:
  void Validate() const;
  Routine ShowRefused(std::string number);
  void MarkRefused() const;
};

Ref<PhoneNumberInput> AddPhoneNumberInput(GameObject& parent);
// Returns the text for the prefix, and the input.
std::pair<Ref<Text>, Ref<InputField>> AddLocalNumber(GameObject& parent);

}  // namespace game
