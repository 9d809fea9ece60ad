/*
 * Leads the player through a purchase in one popup, from the list of methods to the result. Open
 * keeps the methods that can pay for the offer, SelectMethod shows the matching panel, and the
 * callback of that panel begins the payment. Beginning it takes the shared lock of PaymentScreens
 * and fills Receipt, which from then on marks the popup as waiting. The results arrive as events
 * on the user and reach the popup through Current, but only while it is open with a receipt.
 */
#include "menus/store/payment/purchase_popup.h"

#include <algorithm>

#include "framework/entities/entity_checks.h"
#include "framework/nodes/part_of.h"
#include "menus/store/payment/payment_screens.h"
#include "model/items/item_components.h"
#include "model/user/current_user.h"
#include "services/boot/engine_access.h"
#include "ui/building/ui_ext.h"
#include "ui/looks/ui_surface.h"
#include "ui/menu/back_override.h"
#include "ui/menu/screen_state_manager.h"
#include "ui/numbers/number_text.h"

namespace game {

namespace {

// Decides whether a method is offered at all. Both entities must have their main component, the
// method info and the price.
bool PaysFor(const IEntity& method, const IEntity& offer) {
  const auto& info = PartOf<PaymentMethodInfo>(method);
  const auto& price = PartOf<OfferPrice>(offer);
  if (!CardPaymentSettings::CanUse(info)) return false;
  // A special offer needs more than a method that is not excluded: the method must also carry its
  // own marker.
  if (offer.HasComponentOf<SpecialOfferMarker>() &&
      (info.Excluded || !method.HasComponentOf<SpecialOfferMethodMarker>()))
    return false;
  // The limit concerns only certain kinds in one currency, whose code is compared in lower case. A
  // price equal to LimitedAmount still passes, as only a higher one is refused.
  return !(ToLower(price.Currency) == PurchasePopup::LimitedCurrency && price.Amount > PurchasePopup::LimitedAmount &&
           std::ranges::count(PurchasePopup::LimitedKinds, info.Kind) > 0);
}

// Multipliers do not apply to special offers. These cost their PriceValue, or the plain price if
// they have none.
double PriceToPay(const IEntity& offer) {
  if (!offer.HasComponentOf<SpecialOfferMarker>()) return OfferRules::MultipliedPrice(offer);
  const auto* reduced = offer.TryGetComponentOf<PriceValue>();
  return reduced ? reduced->Amount : PartOf<OfferPrice>(offer).Amount;
}

// The item's entity is checked for a name before it is fetched, so an item without one gives an
// empty text. DescribeOffer then leaves the goods out.
std::string NameOfItem(const IEntity& offer) {
  const auto* item = offer.TryGetComponentOf<OfferItem>();
  return item && EntityChecks::HasAll<ItemTextComponent>(item->Id)
             ? EntityLookup::GetEntityById(item->Id).GetComponentOf<ItemTextComponent>().Name
             : "";
}

// The entities are attached in the order given. Direct and external payments pass the method
// first, phone payments the offer.
void SendOn(EcsEvent&& event, IEntity& first, IEntity& second) {
  EngineAccess::NewEvent(event).Attach(first).Attach(second).Schedule();
}

template <class E>
E PaymentBy(std::string number) {
  E event;
  event.Number = std::move(number);
  return event;
}

/// Updates the current popup when its offer or purchase changes, even if the panel that opened the popup is destroyed.
class PurchasePopupSystem : public EntityLookup {
 public:
  using UserNode = NodeWith<CurrentUserComponent>;

  PurchasePopupSystem() {
    On<&PurchasePopupSystem::LoseOffer>();
    On<&PurchasePopupSystem::ShowNewTerms>();
    On<&PurchasePopupSystem::PurchaseDone>();
    On<&PurchasePopupSystem::PurchaseFailed>();
    On<&PurchasePopupSystem::PhoneRetry>();
    On<&PurchasePopupSystem::PurchaseClosed>();
    On<&PurchasePopupSystem::PurchaseCancelled>();
    On<&PurchasePopupSystem::GiveUp>();
  }

  // Passes on the loss even if the popup is closed, so that it does not keep an offer without a
  // price.
  void LoseOffer(ComponentRemovedEvent&, NodeWith<OfferPrice>& offer) {
    const Ref<PurchasePopup>& popup = PurchasePopup::Current();
    if (popup && popup->Offer.get() == offer.Entity) popup->LoseOffer();
  }

  // After the payment has begun the texts keep the terms under which the player paid.
  void ShowNewTerms(AnyOf<SaleTermsChangedEvent, OfferMultipliersChangedEvent>, NodeWith<OfferPrice>& offer) {
    const Ref<PurchasePopup>& popup = PurchasePopup::Current();
    if (popup && popup->Offer.get() == offer.Entity && popup->IsOpen() && !popup->Receipt) popup->ShowNewTerms();
  }

  void PurchaseDone(PurchaseDoneEvent& event, UserNode&) {
    Logger->Debug("The purchase is done");
    if (const Ref<PurchasePopup> popup = Paying()) popup->ShowConfirmation(event.Code);
  }
  void PurchaseFailed(PurchaseFailedEvent& event, UserNode&) {
    Logger->Format(LogLevel::Error, "The purchase has failed with code {0}", event.Code);
    if (const Ref<PurchasePopup> popup = Paying()) popup->ShowFailure();
  }
  void PhoneRetry(PhoneRetryEvent&, UserNode&) {
    Logger->Error("The server has refused the phone number");
    if (const Ref<PurchasePopup> popup = Paying()) popup->RetryInternationalPhone();
  }
  void PurchaseClosed(PurchaseClosedEvent&, UserNode&) { Close("The purchase was closed"); }
  void PurchaseCancelled(PurchaseCancelledEvent&, UserNode&) { Close("The purchase was cancelled"); }
  void GiveUp(PaymentOverdueEvent&, UserNode&) { Close("The server has not told the result of the purchase"); }

 private:
  // Keeps results of other purchases away from the popup: without a receipt it did not begin the
  // payment, or has not begun it yet. The caller gets its own reference, which stays valid if
  // Current changes meanwhile.
  static Ref<PurchasePopup> Paying() {
    const Ref<PurchasePopup>& popup = PurchasePopup::Current();
    return popup && popup->IsOpen() && popup->Receipt ? popup : nullptr;
  }
  void Close(std::string_view reason) {
    Logger->Debug(reason);
    if (const Ref<PurchasePopup> popup = Paying()) popup->Close();
  }
};
INSTALL("StoreInstaller.Install", 500, PurchasePopupSystem);

}  // namespace

Ref<PurchasePopup> PurchasePopup::Build(GameObject& parent) {
  const Ref<GameObject> shade = Ui::Hidden(parent, "Purchase");
  UiSurface::Window(*shade)->SetColor(UiSurface::Shade);
  const Ref<PurchasePopup> popup = shade->AddComponent<PurchasePopup>();
  shade->GetComponent<Animator>()->Controller = Clips();
  popup->MethodList = MethodChoicePanel::Build(*shade);
  popup->FixedPhonePanel = FixedPrefixPhoneSubPanel::Build(*shade);
  popup->CardPopup = CardPaymentPopup::Build(*shade);
  popup->InternationalPhonePanel = IntlPhoneSubPanel::Build(*shade);
  popup->ConfirmationPanel = ConfirmationSubPanel::Build(*shade);
  popup->InfoPanel = InfoSubPanel::Build(*shade);
  const Ref<StoreDialog> asking = StoreDialog::Build<StoreDialog>(*shade, "Extra", [&](auto&, GameObject& frame) {
    Ui::Title(frame, "Title", "store.payByPhone");
    Ui::Label(frame, "Waiting", "store.confirmOnPhone");
    Ui::Action(frame, "Close", "store.close", popup, &PurchasePopup::Close);
  });
  // Kept as a plain object and not as a step, so HideAll has to hide it separately.
  popup->ExtraPanel = asking->GetGameObject();
  popup->MessagePanel = MessageSubPanel::Build(*shade);
  popup->AmountColour = StoreColour(UiSurface::Gems);
  Current() = popup;  // until another popup opens
  return popup;
}

// The argument includes inactive objects, because the popup is hidden until it is opened.
Ref<PurchasePopup> PurchasePopup::OfMenu() {
  return ScreenStateManager::Instance()->GetComponentInChildren<PurchasePopup>(true);
}

Ref<PurchasePopup>& PurchasePopup::Current() {
  static PerRun<Ref<PurchasePopup>> current;
  return current;
}

// Starts afresh, also when the popup is already open. Panels of the earlier purchase are hidden
// first, and the offer and methods are set before the list that reads them is shown.
void PurchasePopup::Open(const Ref<PurchasePopup>& popup, IEntity& offer, const EntityRefs& methods,
                         std::string_view caption) {
  popup->HideAll();
  Current() = popup;
  popup->Offer = offer.Share();
  // An old receipt would make the popup count as waiting, and it would take the result of another
  // purchase for its own.
  popup->Receipt.reset();
  popup->Methods = methods;
  std::erase_if(popup->Methods, [&](const Method& method) { return !PaysFor(*method, offer); });
  popup->Appear();
  popup->ShowMethodList(caption);
}

// A titled offer is described by its title, an offer without an amount by the name of its item,
// and the others by their total. The total has a colour only if there is a current popup to take
// it from.
std::string PurchasePopup::DescribeGoods(const IEntity& offer) {
  const Ref<PurchasePopup>& popup = Current();
  const auto* texts = offer.TryGetComponentOf<OfferDescription>();
  if (texts && offer.HasComponentOf<TitledOfferMarker>()) return texts->Title;
  if (!offer.HasComponentOf<OfferAmount>()) return NameOfItem(offer);
  const std::string amount = NumberText::FormatLong(OfferRules::TruncatedTotal(offer));
  return (popup ? Coloured(popup->AmountColour, amount) : amount) + AmountSuffix();
}

// With the goods "Box", the caption "for" and the price text "5 EUR" the result is "Box for 5
// EUR". Without goods the space is left out too: "for 5 EUR".
std::string PurchasePopup::DescribeOffer(const IEntity& offer) {
  const Ref<PurchasePopup>& popup = Current();
  const std::string goods = DescribeGoods(offer),
                    price = OfferRules::PriceText(PriceToPay(offer), PartOf<OfferPrice>(offer).Currency);
  return goods + (goods.empty() ? "" : " ") +
         (popup ? FormatText("{0} {1}", popup->PriceCaption.Text(), price) : price);
}

void PurchasePopup::ShowMethodList(std::string_view caption) {
  auto select = [self = Ref(this)](Method method) { self->SelectMethod(std::move(method)); };
  MethodList->Show(*Offer, Methods, Calling(&PurchasePopup::CloseUnlessWaiting), select, caption);
}

// Remembers the method for a later retry, then branches by its kind. Forms wait for their
// callbacks, while the other kinds send their payment event immediately.
void PurchasePopup::SelectMethod(Method method) {
  Selected = method;
  FixedPhonePanel->Clear();  // otherwise the receipt would show the phone number of an earlier purchase
  SendStoreAction(StoreAction::MethodChosen, *method);
  const auto& info = PartOf<PaymentMethodInfo>(*method);
  if (info.Kind == PaymentMethodKinds::Direct) {
    // Takes only the shared lock and creates no receipt. The popup closes at once and will not
    // show the result of this purchase.
    PaymentScreens::BeginPayment(Offer->Id());
    SendOn(DirectPurchaseEvent(), *method, *Offer);
    Close();
  } else if (info.Kind == PaymentMethodKinds::FixedPhone) {
    OpenFixedPhone(method);
  } else if (info.IsCardForm()) {
    OpenCardForm(method);
  } else if (info.IsInternationalPhoneForm()) {
    OpenInternationalPhone(method, "");
  } else {
    // A kind without its own panel is paid elsewhere, so the popup goes straight to waiting.
    SendOn(ExternalPaymentEvent(), *method, *Offer);
    WaitForPayment(method);
  }
}

// The event also reaches PaymentMethodSystem::ShowWaiting, which locks open payment screens when a
// payment starts here.
void PurchasePopup::SendStoreAction(StoreAction action, const IEntity& method) const {
  StoreActionEvent event(action, Offer->Id(), method.Id(), Name());
  EngineAccess::NewEvent(event).Attach(CurrentUser::Entity()).Schedule();
}

// The method is bound into the callback, so the payment uses the method for which the form was
// opened.
void PurchasePopup::OpenCardForm(Method method) {
  CardPopup->Show(*Offer, *method, Calling(&PurchasePopup::ReopenMethodList),
                  Calling(&PurchasePopup::WaitForPayment, method));
}

void PurchasePopup::OpenFixedPhone(Method method) {
  FixedPhonePanel->Show(*Offer, Calling(&PurchasePopup::ReopenMethodList),
                        Calling(&PurchasePopup::PayByFixedPhone, method));
}

void PurchasePopup::OpenInternationalPhone(Method method, std::string number) {
  InternationalPhonePanel->Show(*Offer, std::move(number), Calling(&PurchasePopup::ReopenMethodList),
                                Calling(&PurchasePopup::PayByInternationalPhone, method));
}

// Must run before the payment event is sent, so that the lock and the receipt exist when the
// answer comes.
void PurchasePopup::BeginPayment(const IEntity& method) {
  PaymentScreens::BeginPayment(Offer->Id());
  // A copy of everything the result panels need, because LoseOffer can clear Offer before the
  // answer arrives. An offer without an amount has no total.
  Receipt = {DescribeOffer(*Offer), PartOf<OfferPrice>(*Offer).Currency, OfferRules::ShownPrice(*Offer),
             Offer->HasComponentOf<OfferAmount>() ? std::optional(OfferRules::ShownTotal(*Offer)) : std::nullopt};
  SendStoreAction(StoreAction::PaymentStarted, method);
  BackOverride::Take(this, &PurchasePopup::CloseUnlessWaiting);
}

void PurchasePopup::WaitForPayment(Method method) {
  BeginPayment(*method);
  InfoPanel->Show(Receipt->Description);
}

void PurchasePopup::PayByFixedPhone(Method method) {
  BeginPayment(*method);
  SendOn(PaymentBy<FixedPhonePaymentEvent>(FixedPhonePanel->FullNumber()), *Offer, *method);
  ExtraPanel->SetActive(true);
}

void PurchasePopup::PayByInternationalPhone(Method method) {
  BeginPayment(*method);
  SendOn(PaymentBy<InternationalPhonePaymentEvent>(InternationalPhonePanel->FullNumber()), *Offer, *method);
  ExtraPanel->SetActive(true);
}

// Without the offer, or for another kind of method, there is no form to return to, so the failure
// is shown. That check comes before the reset, because ShowFailure reads the receipt.
void PurchasePopup::RetryInternationalPhone() {
  if (!Offer || !PartOf<PaymentMethodInfo>(*Selected).IsInternationalPhoneForm()) return ShowFailure();
  // The popup no longer waits, so it can be closed and new terms are shown again. The form opens
  // with the refused number for correction.
  Receipt.reset();
  HideAll();
  OpenInternationalPhone(Selected, InternationalPhonePanel->FullNumber());
}

// The number comes from the fixed phone panel for every kind of method. SelectMethod has cleared
// its field, so digits are there only if they were typed for this purchase.
void PurchasePopup::ShowConfirmation(std::string_view code) {
  HideAll();
  ConfirmationPanel->Show(*Receipt, code, FixedPhonePanel->FullNumber(), Calling(&PurchasePopup::CloseUnlessWaiting));
}

void PurchasePopup::ShowFailure() {
  HideAll();
  MessagePanel->Show(Receipt->Description, Calling(&PurchasePopup::CloseUnlessWaiting));
}

// Once the payment has begun the popup stays open for the result, and works from the receipt
// alone.
void PurchasePopup::LoseOffer() {
  Offer = nullptr;
  if (IsOpen() && !Receipt) Close();
}

// Updates the open and the hidden steps alike. The offer must still be there; the caller has
// compared it.
void PurchasePopup::ShowNewTerms() const {
  const std::string terms = DescribeOffer(*Offer);
  for (const Ref<Text>& line :
       {MethodList->OfferText, CardPopup->Caption, FixedPhonePanel->OfferText, InternationalPhonePanel->OfferText})
    line->SetContent(terms);
}

// A method can be announced when it is already listed, and is then ignored. If another step is
// open, the method is only remembered, and appears when ShowMethodList runs next.
void PurchasePopup::AddMethod(Method method) {
  if (!PaysFor(*method, *Offer) || std::ranges::count(Methods, method) > 0) return;
  Methods.push_back(method);
  if (MethodList->IsOpen()) MethodList->Add(method);
}

void PurchasePopup::CloseUnlessWaiting() {
  if (!IsWaiting()) Close();
}

// The panels are hidden in a callback of Leave, not directly here.
void PurchasePopup::Close() {
  Leave([this] { HideAll(); });
}

void PurchasePopup::HideAll() const {
  for (const Ref<StoreDialog>& step :
       std::initializer_list<Ref<StoreDialog>>{MethodList, FixedPhonePanel, ConfirmationPanel, InfoPanel,
                                               InternationalPhonePanel, CardPopup, MessagePanel}) {
    UiExt::SetActive(*step, false);
  }
  ExtraPanel->SetActive(false);
}

}  // namespace game
