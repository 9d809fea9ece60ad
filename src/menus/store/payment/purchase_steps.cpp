/*
 * Builds and runs the windows that a purchase shows one at a time: the list of payment methods,
 * two phone number forms, the waiting notice, the result and the failure. Each panel has a Build
 * that creates its objects and a Show that makes it appear and fills its texts. Panels with
 * buttons keep the callbacks given to Show and run them when the player leaves, so the caller
 * decides which window comes next. Both phone forms enable their Pay button through one animator
 * flag, which their Validate methods work out again from the prefix and number.
 */
#include "menus/store/payment/purchase_steps.h"

#include <algorithm>

#include "menus/store/card_frame.h"
#include "menus/store/offers/offer_components.h"
#include "menus/store/payment/input_formatters.h"
#include "menus/store/payment/payment_screens.h"
#include "menus/store/payment/purchase_popup.h"
#include "model/items/purchase_events.h"
#include "model/user/current_user.h"
#include "services/boot/engine_access.h"
#include "services/scene/scene_object_util.h"
#include "ui/building/box_layout.h"
#include "ui/building/ui_ext.h"
#include "ui/buttons/button_look.h"
#include "ui/looks/ui_surface.h"
#include "ui/menu/back_override.h"
#include "ui/numbers/number_text.h"

namespace game {

// Builds the template that MethodChoicePanel::Add copies for each payment method; SetMethod then
// fills the copy.
Ref<MethodEntryView> MethodEntryView::Prefab() {
  return Ui::Prefab<MethodEntryView>("Method", [](MethodEntryView& entry, GameObject& root) {
    constexpr int inside = static_cast<int>(Gap::Inside);
    BoxLayout::Line(root)->SetPadding({inside, inside, 0, 0});
    BoxLayout::KeepHeight(root, 56);
    ButtonLook::Make(root);
    entry.Icon = Ui::Icon(root, "Icon");
    BoxLayout::KeepSize(*entry.Icon->GetGameObject(), {24, 24});
    entry.TitleText = Ui::Heading(root, "Title");
    BoxLayout::TakeRest(*entry.TitleText->GetGameObject());
    using Kinds = PaymentMethodKinds;
    // Names and Keys are parallel lists, so both must grow together: the third name, FixedPhone,
    // belongs to the third key, "phone". SetIcon looks a method's kind up in Names, and a kind
    // that is not listed here gets no picture.
    for (auto [kind, key] : {std::pair{Kinds::Direct, "coin"},
                             {Kinds::Card, "bankCard"},
                             {Kinds::FixedPhone, "phone"},
                             {Kinds::InternationalPhone, "phone"}}) {
      entry.Icon->Names.emplace_back(kind);
      entry.Icon->Keys.emplace_back(key);
    }
    entry.MarkA = Ui::Hidden(root, "Popular");
    entry.MarkB = Ui::Hidden(root, "Cheap");
    entry.MarkC = Ui::Hidden(root, "Fast");
    entry.NoteText = Ui::Label(root, "Note");
  });
}

// Keeps the entity as well as showing it, because Click needs it later.
void MethodEntryView::SetMethod(const Boxed& method) {
  Method = method.As<std::shared_ptr<IEntity>>();
  Refresh(*Method);
}

// Can run again on an entry that is already filled, so it also resets the marks and the note. An
// entity without PaymentMethodInfo leaves the entry as it was.
void MethodEntryView::Refresh(const IEntity& method) const {
  const auto* info = method.TryGetComponentOf<PaymentMethodInfo>();
  if (!info) return;
  SetIcon(info->Kind);
  TitleText->SetContent(info->Title);
  for (const Ref<GameObject>& mark : {MarkA, MarkB, MarkC}) mark->SetActive(false);
  NoteText->SetContent("");
}

void MethodEntryView::SetIcon(std::string_view name) const {
  const bool isKnown = std::ranges::count(Icon->Names, name) > 0;  // there may be no icon for a new method
  isKnown ? Icon->SetByName(name) : Icon->SetKey("");
}

void MethodEntryView::Click() {
  if (!Method) ThrowNullReference("payment method");
  // The component goes on before the event is sent, so that handlers already find the method
  // marked as chosen. A repeated click adds no second component but does send the event again.
  Method->AddComponentIfAbsent<MethodChosenComponent>();
  EngineAccess::SendEvent(PaymentMethodClickedEvent(), *Method);
}

Ref<MethodChoicePanel> MethodChoicePanel::Build(GameObject& parent) {
  return StoreDialog::Build<MethodChoicePanel>(parent, "Methods", [](MethodChoicePanel& panel, GameObject& frame) {
    Ui::Title(frame, "Title", "store.howToPay");
    panel.OfferText = Ui::Heading(frame, "Offer");
    panel.NoteText = Ui::Label(frame, "Note");
    panel.EntriesParent =
        Ui::Column(frame, "Entries", [](GameObject& entries) { BoxLayout::Stack(entries, 0); })->GetTransform();
    // Update switches this group to lock or unlock all entries together, so it must exist before
    // the first Update.
    panel.EntriesParent->GetGameObject()->AddComponent<CanvasGroup>();
    panel.NoMethods = Ui::HiddenLabel(frame, "Nothing", "store.noMethods")->GetGameObject();
    panel.StillPaying = Ui::HiddenLabel(frame, "StillPaying", "store.stillPaying")->GetGameObject();
    panel.EntryPrefab = MethodEntryView::Prefab();
    Ui::Action(frame, "Cancel", "store.cancel", Ref(&panel), &MethodChoicePanel::Close);
  });
}

// Adds entries to whatever the list already holds. It relies on OnDisable, which empties the list
// whenever the panel is disabled.
void MethodChoicePanel::Show(IEntity& offer, const EntityRefs& methods, Action cancel, Choose choose,
                             std::string_view note) {
  // The back action runs Close like the Cancel button, so OnCancel is called either way.
  BackOverride::Take(this, &MethodChoicePanel::Close);
  OnCancel = std::move(cancel);
  OnChoose = std::move(choose);
  // Starts the interval in which Pick ignores clicks. It must be restarted at each Show, since the
  // click that opened this panel may be the first half of a double click.
  firstClick.Happened();
  Appear();
  OfferText->SetContent(PurchasePopup::DescribeOffer(offer));
  // A note "x" is shown as "* x"; an empty one hides the label, so no lone asterisk appears.
  NoteText->SetContent(note.empty() ? "" : FormatText("* {0}", note));
  UiExt::SetActive(*NoteText, !note.empty());
  for (const auto& method : methods) Add(method);
}

void MethodChoicePanel::Add(const std::shared_ptr<IEntity>& method) {
  const Ref<MethodEntryView> entry = Instantiate(EntryPrefab, EntriesParent);
  entry->SetMethod(method);
  // Binds the method to this copy's button, so Pick learns from its argument which entry was
  // clicked.
  entry->GetComponent<Button>()->OnClick.AddListener(Calling(&MethodChoicePanel::Pick, method));
}

void MethodChoicePanel::Pick(std::shared_ptr<IEntity> method) {
  if (firstClick.MayBeDoubled()) return;  // the second half of a double click on the offer
  // Captures copies of the callback and the method, so the choice still reaches the right receiver
  // if OnChoose is replaced before Leave runs this.
  Leave([choose = OnChoose, method] { choose(method); });
}

/// Locks the methods during a payment, because a result does not say which payment it belongs to.
void MethodChoicePanel::Update() {
  if (!IsOpen()) return;
  // Checked again in every update while open, because Add can bring in a method after Show.
  NoMethods->SetActive(EntriesParent->ChildCount() == 0);
  StillPaying->SetActive(PaymentScreens::IsUnderWay());
  EntriesParent->GetComponent<CanvasGroup>()->Interactable = !PaymentScreens::IsUnderWay();
}

void MethodChoicePanel::ClearEntries() const { SceneObjectUtil::DestroyChildren(EntriesParent); }

Ref<ConfirmationSubPanel> ConfirmationSubPanel::Build(GameObject& parent) {
  return StoreDialog::Build<ConfirmationSubPanel>(parent, "Done", [](ConfirmationSubPanel& panel, GameObject& frame) {
    Ui::Title(frame, "Title", "store.done");
    panel.AmountText = CardFrame::AddFact(frame, "Amount", "store.received");
    // The parent holds the whole amount row, so hiding it removes the caption together with the
    // value.
    panel.AmountGroup = panel.AmountText->GetTransform()->Parent()->GetGameObject();
    panel.PriceText = CardFrame::AddFact(frame, "Price", "store.price");
    panel.PhoneText = CardFrame::AddFact(frame, "Phone", "store.phone");
    panel.CodeText = CardFrame::AddFact(frame, "Code", "store.receipt");
    panel.ExtraText = Ui::HiddenLabel(frame, "Extra");
    Ui::Action(frame, "Close", "store.close", Ref(&panel), &ConfirmationSubPanel::Close);
  });
}

// Fills the panel from the receipt. The code and the number are optional: an empty one hides its
// whole row, so a payment without a phone passes an empty number.
void ConfirmationSubPanel::Show(const OfferReceipt& bought, std::string_view code, std::string_view number,
                                Action close) {
  for (const auto& [fact, text] : {std::pair(PhoneText, number), std::pair(CodeText, code)}) {
    fact->SetContent(text);
    UiExt::SetActive(*fact->GetTransform()->Parent(), !text.empty());
  }
  // Tests whether the receipt has an amount, not how large it is, so an amount of 0 is still
  // shown.
  bought.Amount ? SetAmount(*bought.Amount) : HideAmount();
  SetPrice(bought.Price, bought.Currency);
  BackOverride::Take(this, &ConfirmationSubPanel::Close);
  OnClose = std::move(close);
  Appear();
}

void ConfirmationSubPanel::SetPrice(double price, std::string_view currency) const {
  PriceText->SetContent(OfferRules::PriceText(price, currency));
}

void ConfirmationSubPanel::SetAmount(std::int64_t count) const {
  // An earlier purchase without an amount may have hidden the row through HideAmount.
  AmountGroup->SetActive(true);
  AmountText->SetContent(NumberText::FormatLong(count) + AmountSuffix());
}

// Call this after Show, because Show hides the extra text again when the receipt has no amount.
void ConfirmationSubPanel::ShowExtraText(std::string_view text) const {
  UiExt::SetActive(*ExtraText, true);
  ExtraText->SetContent(text);
}

void ConfirmationSubPanel::HideAmount() const {
  AmountGroup->SetActive(false);
  UiExt::SetActive(*ExtraText, false);
}

Ref<MessageSubPanel> MessageSubPanel::Build(GameObject& parent) {
  return StoreDialog::Build<MessageSubPanel>(parent, "Failed", [](MessageSubPanel& panel, GameObject& frame) {
    Ui::Title(frame, "Title", "store.failed");
    panel.MessageText = Ui::Label(frame, "Offer");
    Ui::Action(frame, "Close", "store.close", Ref(&panel), &MessageSubPanel::Close);
  });
}

void MessageSubPanel::Show(std::string_view offer, Action close) {
  OnClose = std::move(close);
  Appear();
  MessageText->SetContent(offer);
}

void MessageSubPanel::Close() {
  FadeOut();
  // Calls a copy, because the callback may show this panel again and so replace OnClose while it
  // is still running. An empty callback is skipped.
  if (Action then = OnClose) then();
}

// Adds no button and takes no callback, so the panel itself offers no way out of a running
// payment. PurchasePopup::IsWaiting reads the state from whether this panel's object is active.
Ref<InfoSubPanel> InfoSubPanel::Build(GameObject& parent) {
  return StoreDialog::Build<InfoSubPanel>(parent, "Waiting", [](InfoSubPanel& panel, GameObject& frame) {
    Ui::Title(frame, "Title", "store.waiting");
    panel.MessageText = Ui::Label(frame, "Offer");
  });
}

void InfoSubPanel::Show(std::string_view offer) {
  Appear();
  MessageText->SetContent(offer);
}

void PhoneSubPanel::AddHead(GameObject& frame) {
  Ui::Title(frame, "Title", "store.payByPhone");
  OfferText = Ui::Heading(frame, "Offer");
}

// Must run in Build before anything validates, since it sets the StateAnimator that Validate
// writes to. ValidBool on that animator decides whether Pay can be pressed.
void PhoneSubPanel::AddButtons(GameObject& frame) {
  const Ref<Button> confirm = Ui::MakeMain(Ui::Action(frame, "Pay", "store.pay", Ref(this), &PhoneSubPanel::Confirm));
  StateAnimator = EnableByFlag(confirm, ValidBool);
  Ui::Action(frame, "Cancel", "store.cancel", Ref(this), &PhoneSubPanel::Cancel);
}

// The part of Show that both phone forms share. The panel appears first, so that it is on screen
// when the input is selected for typing.
void PhoneSubPanel::Ask(IEntity& offer, InputField& input, Action cancel, Action confirm) {
  Appear();
  input.Select();
  BackOverride::Take(this, &PhoneSubPanel::Cancel);
  OnCancel = std::move(cancel);
  OnConfirm = std::move(confirm);
  OfferText->SetContent(PurchasePopup::DescribeOffer(offer));
}

Ref<FixedPrefixPhoneSubPanel> FixedPrefixPhoneSubPanel::Build(GameObject& parent) {
  return StoreDialog::Build<FixedPrefixPhoneSubPanel>(
      parent, "Phone", [](FixedPrefixPhoneSubPanel& panel, GameObject& frame) {
        panel.AddHead(frame);
        std::tie(panel.PrefixLabel, panel.NumberInput) = AddLocalNumber(frame);
        panel.AddButtons(frame);
      });
}

void FixedPrefixPhoneSubPanel::Clear() const {
  PrefixLabel->SetContent("");
  NumberInput->SetText("");
}

// Starts from an empty form each time. ShowPrefix comes last because it also validates, which
// leaves Pay disabled until a number is typed.
void FixedPrefixPhoneSubPanel::Show(IEntity& offer, Action cancel, Action confirm) {
  Clear();
  Ask(offer, *NumberInput, std::move(cancel), std::move(confirm));
  ShowPrefix();
}

void FixedPrefixPhoneSubPanel::ShowPrefix() const {
  PhonePrefixesComponent::ShowOwn(*CurrentUser::Entity(), *PrefixLabel);
  // The listener set in Awake reacts only to the number input, so a new prefix needs its own
  // check.
  Validate();
}

// Needs both a prefix and a full input. With a limit of 10, nine characters keep Pay disabled and
// the tenth enables it.
void FixedPrefixPhoneSubPanel::Validate() const {
  StateAnimator->SetBool(
      ValidBool, !PrefixLabel->Content().empty() && TextLength(NumberInput->Text()) == NumberInput->CharacterLimit);
}

// Joins the prefix as shown with the number freed of separators: "44" and 1234567890 give
// "441234567890".
std::string FixedPrefixPhoneSubPanel::FullNumber() const {
  return PrefixLabel->Content() + ReplaceAll(NumberInput->Text(), CardNumberSeparator, "");
}

static void Paint(GameObject& input, const Color& colour) {
  input.GetComponent<InputField>()->TextComponent->SetColor(colour);
}

std::pair<Ref<Text>, Ref<InputField>> AddLocalNumber(GameObject& parent) {
  constexpr int digits = 10;
  std::pair<Ref<Text>, Ref<InputField>> parts;
  Ui::Row(parent, "Local", [&](GameObject& line) {
    BoxLayout::Line(line);
    // Braces evaluate from left to right, so the prefix is created before the number and comes
    // first in the row.
    parts = {Ui::Heading(line, "Prefix"), Ui::Input(line, "Number", "store.phone", digits)};
    BoxLayout::TakeRest(*parts.second->GetGameObject());
    parts.second->GetGameObject()->AddComponent<DigitsOnlyFilter>();
  });
  return parts;
}

// Creates the input with its animator and PhoneNumberInput on one object, which lets the panel
// reach the animator through NumberInput. The two states recolour the text according to ErrorBool.
Ref<PhoneNumberInput> AddPhoneNumberInput(GameObject& parent) {
  const Ref<GameObject> object = Ui::Input(parent, "Number", "store.phone")->GetGameObject();
  Controller& clips = object->AddComponent<Animator>()->Controller;
  clips.State("Accepted").Unless(ErrorBool).Write([](GameObject& input, float) { Paint(input, UiSurface::Text); });
  clips.State("Refused").When(ErrorBool).Write([](GameObject& input, float) { Paint(input, UiSurface::Foe); });
  const Ref<PhoneNumberInput> number = object->AddComponent<PhoneNumberInput>();
  // Starting list, used until TakePrefixes replaces it with the user's own table.
  number->Prefixes = {"1", "7", "33", "34", "39", "44", "48", "49", "90", "380"};
  return number;
}

Ref<IntlPhoneSubPanel> IntlPhoneSubPanel::Build(GameObject& parent) {
  return StoreDialog::Build<IntlPhoneSubPanel>(parent, "Mobile", [](IntlPhoneSubPanel& panel, GameObject& frame) {
    panel.AddHead(frame);
    panel.NumberInput = AddPhoneNumberInput(frame);
    panel.Refusal = Ui::HiddenLabel(frame, "Refused", "store.phoneRefused");
    panel.Refusal->SetColor(UiSurface::Warning);
    panel.AddButtons(frame);
  });
}

// Without a table the present prefixes stay. It validates in both cases, since a number that
// fitted the old list may not fit the new one.
void IntlPhoneSubPanel::TakePrefixes() const {
  if (const auto* table = CurrentUser::Required().TryGetComponentOf<PhonePrefixesComponent>())
    NumberInput->Prefixes = table->Prefixes.Values();
  Validate();
}

// TakePrefixes validates and thereby hides the refusal, so a refusal has to be marked after it. A
// given number is written into the input first; with an empty one, ErrorBool tells whether the
// number still standing there was refused.
void IntlPhoneSubPanel::Show(IEntity& offer, std::string refusedNumber, Action cancel, Action confirm) {
  TakePrefixes();
  UiExt::SetActive(*Refusal, false);
  Ask(offer, *NumberInput->Input(), std::move(cancel), std::move(confirm));
  if (!refusedNumber.empty()) {
    StartCoroutine(ShowRefused(std::move(refusedNumber)));
  } else if (NumberInput->GetComponent<Animator>()->GetBool(ErrorBool)) {
    MarkRefused();  // the player has not edited the refused number yet
  }
}

// Takes the number by value because the coroutine goes on after Show has returned. MarkRefused
// must stay last: changing the text can run Validate, which would hide the refusal and might
// enable Pay.
Routine IntlPhoneSubPanel::ShowRefused(std::string number) {
  co_await NextFrame();
  NumberInput->Input()->SetText(number);
  NumberInput->Input()->MoveTextEnd(false);
  MarkRefused();
}

// Disables Pay, colours the number and shows the reason. ErrorBool also serves as the memory that
// the next Show reads.
void IntlPhoneSubPanel::MarkRefused() const {
  StateAnimator->SetBool(ValidBool, false);
  NumberInput->GetComponent<Animator>()->SetBool(ErrorBool, true);
  UiExt::SetActive(*Refusal, true);
}

// Runs on every edit and on new prefixes. It does not write ErrorBool itself, so Show can still
// read that flag after TakePrefixes.
void IntlPhoneSubPanel::Validate() const {
  UiExt::SetActive(*Refusal, false);  // hides the refusal of the previous number
  StateAnimator->SetBool(ValidBool, NumberInput->IsValid());
}

}  // namespace game
