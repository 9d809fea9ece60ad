/*
 * Drives the payment pages that open from an offer, through systems that react to entity events.
 * An OpenPaymentEvent marks the offer as chosen and lists the methods. A click on a method either
 * opens a form or starts the purchase at once, and the confirm button of a form sends the payment
 * with the chosen offer and method attached. From then on the paid offer's id and a timer, both
 * kept outside the screens, hold the lock until a result, a sign-out or the timeout releases it.
 * Handlers that show a result must run before the late Unlock, because they still read that lock.
 */
#include "menus/store/payment/payment_screens.h"

#include "framework/system.h"
#include "menus/store/colored_amount_label.h"
#include "menus/store/payment/purchase_popup.h"
#include "menus/store/payment/purchase_steps.h"
#include "model/items/purchase_events.h"
#include "model/user/current_user.h"
#include "model/user/user_components.h"
#include "platform/ui/input_field.h"
#include "services/boot/engine_access.h"
#include "services/scene/scene_object_util.h"
#include "ui/building/box_layout.h"
#include "ui/input/entity_event_trigger.h"

namespace game {

namespace {

using ScreensNode = NodeWith<PaymentScreens>;
using UserNode = NodeWith<CurrentUserComponent>;
// Matches an offer only while it has both the chosen mark and a price. Handlers of
// ComponentRemovedEvent on this node therefore run when either of the two is lost.
struct OfferNode : Node {
  Has<OfferChosenComponent> Chosen;
  Has<OfferPrice> Price;
};
struct MethodNode : Node {
  Has<PaymentMethodInfo> Info;
};
// The payment forms take this node as the method to pay with, so only one method should carry the
// mark. Choose takes it off the others.
struct ChosenMethodNode : MethodNode {
  Has<MethodChosenComponent> Chosen;
};

// Scheduled by MethodChangeSystem::Announce. Two systems answer it: PaymentMethodSystem for the
// list on the screens, and MethodChangeSystem for the popup.
struct NewMethodEvent : EcsEvent {};

PerRun<ScheduledEvent> overdue;  // ends the wait for the current payment

// Needs both the table and the region, because the player's own prefix is looked up in the first
// by the second.
struct PrefixesNode : UserNode {
  Has<PhonePrefixesComponent> Table;
  Has<UserRegionComponent> Region;
};

/// A payment form has opened, or the terms of the chosen offer have changed.
template <class FormNode>
using OfferChange = AnyOf<When<ComponentAddedEvent, FormNode>, When<OfferMultipliersChangedEvent, OfferNode>,
                          When<SaleTermsChangedEvent, OfferNode>>;

// Tells the user entity what the player did, with the view's name as the place. This has an effect
// on the screens too: ShowWaiting handles the same event, and locks them when the action is
// PaymentStarted.
void Report(StoreAction action, const Node& offer, const Node& method, const Component& view, const Node& user) {
  EngineAccess::SendEvent(StoreActionEvent(action, offer.Entity->Id(), method.Entity->Id(), view.Name()), *user.Entity);
}

// E can be any payment event with a Number field. The number is taken as it is, so callers pass
// the full number with its prefix.
template <class E>
void PayByPhone(std::string number, const Node& offer, const Node& method) {
  E payment;
  payment.Number = std::move(number);
  EngineAccess::NewEvent(payment).AttachNode(offer).AttachNode(method).Schedule();
}

/// Adds a hidden page below the status line.
Ref<GameObject> AddPage(GameObject& screens, std::string_view name, const Ui::Build& build) {
  return Ui::Hidden(screens, name, [&](GameObject& page) {
    // Lowers the top edge of the page by 40, the height of the status line, so that the two do not
    // overlap.
    page.GetComponent<RectTransform>()->SetOffsetMax({0, -PaymentScreens::StatusHeight});
    BoxLayout::Stack(page, 0);
    build(page);
  });
}

// Builds a form from top to bottom: price rows, inputs, then the two buttons. ConfirmButton is
// still null while addInputs runs. The forms use their inputs and the button in Awake and
// OnEnable, so all of these must be set before the page is first shown.
template <class Form>
Ref<GameObject> AddForm(GameObject& screens, std::string_view name,
                        const std::function<void(Form&, GameObject&)>& addInputs) {
  return AddPage(screens, name, [&](GameObject& page) {
    Ui::OwnEntity(page);
    const Ref<Form> form = page.AddComponent<Form>();
    form->Prices = PriceRowsList::Build(page);
    addInputs(*form, page);
    form->ConfirmButton = Ui::MakeMain(EntityEvents::AddButton<PaymentConfirmEvent>(page, "Pay", "store.pay"));
    EntityEvents::AddButton<PaymentCancelEvent>(page, "Cancel", "store.cancel");
  });
}

/// Lists the payment methods for an offer, and opens the form of the chosen method.
class PaymentMethodSystem : public EntityLookup {
 public:
  PaymentMethodSystem() {
    On<&PaymentMethodSystem::Open>();
    On<&PaymentMethodSystem::ListNewMethod>();
    On<&PaymentMethodSystem::Choose>();
    On<&PaymentMethodSystem::ShowPage<MethodScreenAEvent, &PaymentScreens::CardPage>>();
    On<&PaymentMethodSystem::ShowPage<MethodScreenBEvent, &PaymentScreens::FixedPhonePage>>();
    On<&PaymentMethodSystem::ShowPage<MethodScreenCEvent, &PaymentScreens::IntlPhonePage>>();
    On<&PaymentMethodSystem::ShowPage<CardFormCancelledEvent, &PaymentScreens::MethodPage>>();
    On<&PaymentMethodSystem::ShowPage<CardFormSubmittedEvent, &PaymentScreens::MethodPage>>();
    // Late, so that CardPaymentSystem::Cancel can handle the same event first, while its form is
    // still shown.
    OnLate<&PaymentMethodSystem::ShowPage<PaymentCancelEvent, &PaymentScreens::MethodPage>>();
    On<&PaymentMethodSystem::Close>();
    On<&PaymentMethodSystem::ShowWaiting>();
    On<&PaymentMethodSystem::Wait>();
    OnLate<&PaymentMethodSystem::Unlock>();  // late, because other systems read PaidOffer, which Unlock clears
    On<&PaymentMethodSystem::UnlockAtSignOut>();
    On<&PaymentMethodSystem::ShowFailure>();
    On<&PaymentMethodSystem::LoseOffer>();
    On<&PaymentMethodSystem::Leave>();
  }

  // Makes `offer` the only chosen one, then shows the methods for it. Old marks go first. Their
  // removal concerns LoseOffer, which hides the pages, so the method page is shown as the last
  // step.
  void Open(OpenPaymentEvent&, NodeWith<OfferPrice>& offer, All<ScreensNode> screens,
            All<NodeList<MethodNode>> methods) {
    for (OfferNode& before : NodesOfType<OfferNode>()) before.Entity->RemoveComponentOf<OfferChosenComponent>();
    offer.Entity->AddComponentOf<OfferChosenComponent>();
    // During a payment the line goes on telling the state of that payment, even if the player
    // looks at another offer.
    if (!screens->Its->IsWaiting()) screens->Its->Status->SetContent(Localization::Get("store.howToPay"));
    // An offer without a description gets no card request, but its methods are listed all the
    // same.
    if (const auto* texts = offer.Entity->TryGetComponentOf<OfferDescription>()) {
      CreateEntity("OfferCardRequest").AddComponentOf<OfferCardRequestComponent>([&](auto& request) {
        request.Caption = texts->Title;
        request.SubCaption = texts->Text;
      });
    }
    FillMethodList(*screens->Its->MethodList, *offer.Entity, methods);
    screens->Its->ShowOnly(screens->Its->MethodPage);
  }

  // Fills the whole list again instead of adding one entry, so that the new method lands at its
  // place in the sorted order and passes the same filters.
  void ListNewMethod(NewMethodEvent&, MethodNode&, All<ScreensNode> screens, All<OfferNode> offer,
                     All<NodeList<MethodNode>> methods) {
    FillMethodList(*screens->Its->MethodList, *offer->Entity, methods);
  }

  // Takes the mark off the other methods and follows one of four ways: the card form, the form for
  // a phone of the player's country, the form for any country, or a purchase without a form. This
  // method does not mark the clicked method itself.
  void Choose(PaymentMethodClickedEvent&, MethodNode& method, All<OfferNode> offer, All<ScreensNode> screens,
              All<UserNode> user, All<NodeList<MethodNode>> methods) {
    for (MethodNode& other : methods) {
      if (other.Entity != method.Entity) other.Entity->RemoveComponentIfPresent<MethodChosenComponent>();
    }
    Report(StoreAction::MethodChosen, *offer, method, *screens->Its, *user);
    if (method.Info->IsCardForm()) return ScheduleEventOfTypeOnNode<MethodScreenAEvent>(*screens);
    if (method.Info->Kind == PaymentMethodKinds::FixedPhone)
      return ScheduleEventOfTypeOnNode<MethodScreenBEvent>(*screens);
    if (method.Info->IsInternationalPhoneForm()) return ScheduleEventOfTypeOnNode<MethodScreenCEvent>(*screens);
    // No form is needed from here on, so the purchase starts with the click. MethodChosenEvent
    // leads to Wait, which locks the methods against a second click.
    ScheduleEventOfTypeOnNode<MethodChosenEvent>(method);
    NewEventOfType<PurchaseStartEvent>().AttachNode(method).AttachNode(*offer).Schedule();
    Report(StoreAction::PaymentStarted, *offer, method, *screens->Its, *user);
  }

  // `Page` is a pointer to a member of PaymentScreens, so one body serves each registered pair of
  // event and page. For MethodScreenAEvent it reads CardPage from the open screens and hides the
  // other pages.
  template <class E, auto Page>
  void ShowPage(E&, Node&, All<ScreensNode> screens) {
    screens->Its->ShowOnly(*screens->Its.*Page);
  }

  // Shows the final state and lets go of the paid offer; the screens stay open. A failure and a
  // refused phone number are not among these events, so after them the offer remains chosen and
  // the player can try again.
  void Close(AnyOf<PurchaseDoneEvent, PurchaseClosedEvent, PurchaseCancelledEvent, PaymentOverdueEvent> end, UserNode&,
             All<ScreensNode> screens, All<Optional<OfferNode>> offer) {  // the offer may be removed
    // If the screens are not waiting, the result must not replace the text that they show now.
    // Unlock ends the waiting, and runs later for the same event.
    if (screens->Its->IsWaiting())
      screens->Its->Status->SetContent(end.Is<PurchaseDoneEvent>() ? Localization::Get("store.done") : "");
    // The player may have opened another offer meanwhile. If offer 7 is being paid and offer 9 is
    // chosen, 9 keeps its mark.
    if (offer && offer->Entity->Id() == PaymentScreens::PaidOffer())
      offer->Entity->RemoveComponentOf<OfferChosenComponent>();
  }

  // Reached from a method without a form and from both phone forms, as all of them send
  // MethodChosenEvent.
  void Wait(MethodChosenEvent&, Node&, All<ScreensNode> screens, All<OfferNode> offer) {
    screens->Its->Wait(offer->Entity->Id());
  }
  // Runs for failures as well as for success. The screens are optional, because the lock and the
  // timer have to go even when the screens are closed.
  void Unlock(PaymentEnd, UserNode&, All<Optional<ScreensNode>> screens) { EndPayment(screens); }
  // Without this, the lock of one user's payment would remain after the user is gone.
  void UnlockAtSignOut(ComponentRemovedEvent&, UserNode&, All<Optional<ScreensNode>> screens) { EndPayment(screens); }

  // Locks the screens for payments that are only reported, such as those of the card form or the
  // popup. If the wait has already begun, it is started again with a fresh timer.
  void ShowWaiting(StoreActionEvent& event, UserNode&, All<ScreensNode> screens, All<OfferNode>) {
    if (event.Action == StoreAction::PaymentStarted) screens->Its->Wait(event.OfferId);
  }
  // Writes only the text. The methods are unlocked afterwards by Unlock, which handles both of
  // these events too.
  void ShowFailure(AnyOf<PurchaseFailedEvent, PhoneRetryEvent> failure, UserNode&, All<ScreensNode> screens) {
    if (screens->Its->IsWaiting())
      screens->Its->Status->SetContent(
          Localization::Get(failure.Is<PhoneRetryEvent>() ? "store.phoneRefused" : "store.failed"));
  }

  void LoseOffer(ComponentRemovedEvent&, OfferNode& offer, All<ScreensNode> screens) {
    // Otherwise the offer would still be chosen when it gets a price again.
    offer.Entity->RemoveComponentIfPresent<OfferChosenComponent>();
    // ShowOnly calls each page without a null check, so it must not run when the pages are gone.
    if (!screens->Its->MethodPage) return;
    screens->Its->ShowOnly(nullptr);
    // While a payment runs, Status keeps the waiting text or the result that Close has just
    // written for the paid offer.
    if (!screens->Its->IsWaiting()) screens->Its->Status->SetContent(Localization::Get("store.chooseOffer"));
  }
  // Closing the screens drops the choice of the offer, but not a running payment: PaidOffer and
  // the timer stay, and OnEnable reads them when the screens open again.
  void Leave(ComponentRemovedEvent&, ScreensNode&, All<OfferNode> offer) {
    offer->Entity->RemoveComponentOf<OfferChosenComponent>();
  }

 private:
  // The shared state is cleared first, because UpdateButton asks IsUnderWay and would otherwise
  // leave the buttons disabled.
  static void EndPayment(const Optional<ScreensNode>& screens) {  // the screens may be closed
    PaymentScreens::EndPayment();
    if (!screens || !screens->Its->MethodList) return;
    screens->Its->SetWaiting(false);
    // The end of a payment changes no text in the phone fields, so their listeners do not run and
    // the buttons have to be updated here. The button of the card form does not depend on
    // IsUnderWay.
    screens->Its->FixedPhonePage->GetComponent<FixedPhoneEntryPanel>()->UpdateButton();
    screens->Its->IntlPhonePage->GetComponent<IntlPhoneEntryPanel>()->UpdateButton();
  }

  // Replaces the entries of `list` with the methods that can pay for `offer`. Methods marked
  // Excluded are left out only for special offers; CanUse applies to every offer.
  static void FillMethodList(const Transform& list, const IEntity& offer, const NodeList<MethodNode>& all) {
    std::vector<MethodNode*> methods;
    for (MethodNode& method : all) {
      if (method.Info->Excluded && offer.HasComponentOf<SpecialOfferMarker>()) continue;
      if (CardPaymentSettings::CanUse(*method.Info)) methods.push_back(&method);
    }
    // Orders by provider first and by kind within a provider, comparing character codes. The order
    // thus depends neither on the language nor on the order in which the methods arrived, but
    // capitals come before small letters.
    SafeSort(methods, [](MethodNode* a, MethodNode* b) {
      return CompareOrdinal(a->Info->Provider + a->Info->Kind, b->Info->Provider + b->Info->Kind);
    });
    SceneObjectUtil::DestroyChildren(list.GetTransform());
    for (MethodNode* method : methods) {
      const Ref<MethodEntryView> entry = Object::Instantiate(MethodEntryView::Prefab(), list.GetTransform());
      // The entry keeps the entity of its method, by which RemoveEntries finds it when the method
      // is removed.
      entry->SetMethod(method->Entity->Share());
      entry->GetComponent<Button>()->OnClick.AddListener(entry, &MethodEntryView::Click);
    }
  }
};
INSTALL("StoreInstaller.Install", 4, PaymentMethodSystem);

// Fills the card form with the chosen offer and method, and turns its inputs into a payment. The
// card data leave the form only in encrypted form, and the fields are emptied on both payment and
// cancellation.
class CardPaymentSystem : public EntityLookup {
 public:
  using ViewNode = NodeWith<CardPaymentView>;

  CardPaymentSystem() {
    On<&CardPaymentSystem::ShowPrice>();
    On<&CardPaymentSystem::ShowAmount>();
    // ShowAmount begins by clearing the rows, so the extra text has to come after it.
    On<&CardPaymentSystem::ShowExtraText>().After<&CardPaymentSystem::ShowAmount>();
    On<&CardPaymentSystem::ShowMethod>();
    On<&CardPaymentSystem::Pay>();
    On<&CardPaymentSystem::Cancel>();
  }

  void ShowMethod(ComponentAddedEvent&, ViewNode& form, All<ChosenMethodNode> method) {
    form.Its->MethodText->SetContent(method->Info->Title);
  }

  // Shows the base count plus the bonus. With a count of 100 and a bonus of 20 the row says 120.
  // If the offer has a DiscountPercent and MultipliedCount gives 150, it says 170: the multiplier
  // does not touch the bonus.
  void ShowAmount(OfferChange<ViewNode>, All<ViewNode> form, All<OfferNode> offer) {
    form->Its->Prices->ClearRows();
    const auto* amount = offer->Entity->TryGetComponentOf<OfferAmount>();
    // An offer without an amount has no amount row, and the rows of the offer before it are
    // already cleared.
    if (!amount) return;
    const bool isDiscounted = offer->Entity->HasComponentOf<DiscountPercent>();
    form->Its->Prices->AddAmountRow((isDiscounted ? OfferRules::MultipliedCount(*offer->Entity) : amount->Count) +
                                    amount->Bonus);
  }

  void ShowExtraText(OfferChange<ViewNode>, All<ViewNode> form, All<OfferNode> offer) {
    form->Its->Prices->ShowExtraTextOf(*offer->Entity);
  }

  // Either the discount or the multiplier changes the price, not both. With a DiscountPercent the
  // percentage is applied to the plain price, while ShowAmount uses the multiplied count in that
  // case.
  void ShowPrice(OfferChange<ViewNode>, All<ViewNode> form, All<OfferNode> offer) {
    const auto* discount = offer->Entity->TryGetComponentOf<DiscountPercent>();
    form->Its->Prices->SetPrice(
        discount ? discount->Apply(offer->Price->Amount) : OfferRules::MultipliedPrice(*offer->Entity),
        offer->Price->Currency);
  }

  // Encrypts the card, empties the form, sends the payment and goes back to the methods. This form
  // sends no MethodChosenEvent; the report of PaymentStarted at the end is what locks the screens.
  void Pay(PaymentConfirmEvent&, ViewNode& form, All<OfferNode> offer, All<ChosenMethodNode> method,
           All<UserNode> user) {
    const Ref<CardPaymentView> view(&*form.Its);
    CardPaymentEvent payment;
    try {
      payment.EncryptedCard = view->Inputs.Encrypted();
    } catch (const Error& error) {
      // Leaves before anything is sent or cleared, so the player keeps the inputs and the screens
      // stay unlocked.
      return Logger->Error("The card cannot be encrypted: " + error.Message());
    }
    // Has to follow the encryption, which reads these fields.
    view->ResetFields();
    NewEvent(payment).AttachNode(*offer).AttachNode(*method).Schedule();
    ScheduleEventOfTypeOnNode<CardFormSubmittedEvent>(form);
    Report(StoreAction::PaymentStarted, *offer, *method, *view, *user);
  }

  // The typed card data do not outlive the form. The event scheduled here brings the list of
  // methods back.
  void Cancel(PaymentCancelEvent&, ViewNode& form) {
    form.Its->ResetFields();
    ScheduleEventOfTypeOnNode<CardFormCancelledEvent>(form);
  }
};
INSTALL("StoreInstaller.Install", 6, CardPaymentSystem);

/// Handles the form for payments by a phone of the player's country.
class OfferRowsSystem : public EntityLookup {
 public:
  using PanelNode = NodeWith<FixedPhoneEntryPanel>;

  OfferRowsSystem() {
    On<&OfferRowsSystem::ShowOffer>();
    On<&OfferRowsSystem::ShowPrefix>();
    On<&OfferRowsSystem::ShowPrefixInPopup>();
    On<&OfferRowsSystem::Pay>();
    On<&OfferRowsSystem::ForgetNumbers>();
  }

  void ShowOffer(OfferChange<PanelNode>, All<PanelNode> form, All<OfferNode> offer) {
    form->Its->Prices->ShowOffer(*offer->Entity);
  }

  // The panel can open before or after the table arrives, so both events lead here. The button is
  // updated as well, because it stays disabled while the prefix is empty.
  void ShowPrefix(ComponentAddedEvent&, AnyOf<PanelNode, PrefixesNode>, All<PanelNode> form, All<UserNode> user) {
    PhonePrefixesComponent::ShowOwn(*user->Entity, *form->Its->PrefixText);
    form->Its->UpdateButton();
  }
  // The panels of the popup are reached through PurchasePopup::Current instead of a node. Closed
  // panels are skipped.
  void ShowPrefixInPopup(ComponentAddedEvent&, PrefixesNode&) {
    const Ref<PurchasePopup>& popup = PurchasePopup::Current();
    if (popup && popup->FixedPhonePanel->IsOpen()) popup->FixedPhonePanel->ShowPrefix();
    if (popup && popup->InternationalPhonePanel->IsOpen()) popup->InternationalPhonePanel->TakePrefixes();
  }

  // Stores the number, sends the payment, then announces it to the form. That last event disables
  // the button in DisableConfirm and locks the methods in Wait.
  void Pay(PaymentConfirmEvent&, PanelNode& form, All<OfferNode> offer, All<ChosenMethodNode> method,
           All<UserNode> user) {
    const std::string number = form.Its->FullNumber();
    // Keeps the number after the form has been cleared. The entity lives until ForgetNumbers
    // deletes it.
    CreateEntity("PhoneRequest").AddComponentOf<PhoneNumberComponent>([&](auto& request) { request.Number = number; });
    PayByPhone<FixedPhonePaymentEvent>(number, *offer, *method);
    ScheduleEventOfTypeOnNode<MethodChosenEvent>(form);
    Report(StoreAction::PaymentStarted, *offer, *method, *form.Its, *user);
  }

  // Runs when the chosen offer loses its mark or its price, and deletes all stored numbers,
  // whichever payment they came from.
  void ForgetNumbers(ComponentRemovedEvent&, OfferNode&, All<NodeList<NodeWith<PhoneNumberComponent>>> requests) {
    for (auto& request : requests) DeleteEntity(*request.Entity);
  }
};
INSTALL("StoreInstaller.Install", 7, OfferRowsSystem);

/// Handles the form for payments by a phone of any country.
class PhonePaymentSystem : public EntityLookup {
 public:
  using PanelNode = NodeWith<IntlPhoneEntryPanel>;
  PhonePaymentSystem() {
    On<&PhonePaymentSystem::ShowOffer>();
    On<&PhonePaymentSystem::PrepareInput>();
    On<&PhonePaymentSystem::Pay>();
    On<&PhonePaymentSystem::DisableConfirm>();
  }

  void ShowOffer(OfferChange<PanelNode>, All<PanelNode> form, All<OfferNode> offer) {
    form->Its->Prices->ShowOffer(*offer->Entity);
  }

  /// Enters the prefix of the player's country, and puts the caret after it.
  void PrepareInput(ComponentAddedEvent&, AnyOf<PanelNode, PrefixesNode> added, All<PanelNode> form,
                    All<PrefixesNode> user) {
    // PhoneNumberInput uses these codes to check and to group the number, so they are set before
    // any text is entered below.
    form->Its->Number->Prefixes = user->Table->Prefixes.Values();
    const std::string* own = user->Table->Prefixes.Find(user->Region->Region);
    const Ref<InputField> input = form->Its->Number->Input();
    // A newly opened form starts with the player's own prefix. If the table arrives later, only an
    // empty field is filled, so that digits already typed are not lost.
    if (added.Is<PanelNode>() || input->Text().empty()) input->SetText(own ? *own : "");
    input->Select();
    input->MoveTextEnd(false);
    // New prefixes can make the same text valid or invalid, so the button is updated even if the
    // text has not changed.
    form->Its->UpdateButton();
  }

  // The lock comes from MethodChosenEvent, which both Wait and DisableConfirm handle.
  void Pay(PaymentConfirmEvent&, PanelNode& form, All<OfferNode> offer, All<ChosenMethodNode> method) {
    PayByPhone<InternationalPhonePaymentEvent>(form.Its->FullNumber(), *offer, *method);
    ScheduleEventOfTypeOnNode<MethodChosenEvent>(form);
  }

  /// Disables the button until the payment has ended.
  void DisableConfirm(MethodChosenEvent&, AnyOf<PanelNode, NodeWith<FixedPhoneEntryPanel>> form) {
    // UpdateButton also checks IsUnderWay, so typing in the field does not enable the button again
    // during the payment.
    form.Visit([](auto& phone) { phone.Its->ConfirmButton->SetInteractable(false); });
    form.Entity->AddComponentIfAbsent<PhonePendingComponent>();
  }
};
INSTALL("StoreInstaller.Install", 9, PhonePaymentSystem);

// Takes the mark off the payment methods when the chosen offer loses its mark or its price, so
// that the next offer starts without a method.
class StoreMarkSystem : public EntityLookup {
 public:
  StoreMarkSystem() { On<&StoreMarkSystem::ForgetMethod>(); }
  void ForgetMethod(ComponentRemovedEvent&, OfferNode&, All<NodeList<ChosenMethodNode>> methods) {
    for (ChosenMethodNode& method : methods) method.Entity->RemoveComponentOf<MethodChosenComponent>();
  }
};
INSTALL("StoreInstaller.Install", 5, StoreMarkSystem);

/// Adds new payment methods to the open lists, and takes removed methods out of them. If the player uses the form of a
/// removed method, the list of methods opens again.
class MethodChangeSystem : public EntityLookup {
 public:
  MethodChangeSystem() {
    On<&MethodChangeSystem::RemoveEntries>();
    On<&MethodChangeSystem::LeaveForm>();
    On<&MethodChangeSystem::Announce>();
    On<&MethodChangeSystem::ListNewMethod>();
  }
  /// Lists the method later, when all its components have arrived.
  void Announce(ComponentAddedEvent&, MethodNode& method) {
    NewEventOfType<NewMethodEvent>().AttachNode(method).ScheduleDelayed(0);
  }
  // Serves only the popup. Nothing is added once a payment has begun, which the receipt shows, or
  // when the offer has gone.
  void ListNewMethod(NewMethodEvent&, MethodNode& method) {
    const Ref<PurchasePopup>& popup = PurchasePopup::Current();
    if (popup && popup->IsOpen() && popup->Offer && !popup->Receipt) popup->AddMethod(method.Entity->Share());
  }
  // Removes the method from the open lists and from the methods that the popup remembers, since
  // the popup builds its list from those.
  void RemoveEntries(ComponentRemovedEvent&, MethodNode& method) {
    // The argument includes inactive objects, so entries in a hidden list are found too.
    for (const auto& entry : Object::FindObjectsOfType<MethodEntryView>(true)) {
      if (entry->Method.get() == method.Entity) SceneObjectUtil::Discard(entry->GetGameObject());
    }
    const Ref<PurchasePopup>& popup = PurchasePopup::Current();
    if (!popup) return;
    std::erase(popup->Methods, method.Entity->Share());
    // Before a payment, a popup whose selected method has gone starts again with the remaining
    // methods, which is why the method is erased first. With a receipt the payment is already
    // running, and the popup waits for its result.
    if (popup->Selected.get() == method.Entity && popup->IsOpen() && !popup->Receipt)
      PurchasePopup::Open(popup, *popup->Offer, EntityRefs(popup->Methods), "");
  }
  // Only the chosen method can have its form open. During a payment the page stays as it is until
  // the result arrives.
  void LeaveForm(ComponentRemovedEvent&, MethodNode& method, All<ScreensNode> screens, All<OfferNode>) {
    if (method.Entity->HasComponentOf<MethodChosenComponent>() && !screens->Its->IsWaiting())
      screens->Its->ShowOnly(screens->Its->MethodPage);
  }
};
INSTALL("StoreInstaller.Install", 500, MethodChangeSystem);

}  // namespace

// If the user's region maps to "49", the label shows "+49". A missing table, region or entry gives
// an empty label, and that keeps the button of FixedPhoneEntryPanel disabled.
void PhonePrefixesComponent::ShowOwn(const IEntity& user, Text& label) {
  const auto* table = user.TryGetComponentOf<PhonePrefixesComponent>();
  const auto* region = user.TryGetComponentOf<UserRegionComponent>();
  const std::string* own = table && region ? table->Prefixes.Find(region->Region) : nullptr;
  label.SetContent(own ? "+" + *own : "");
}

// Each field can make the card valid or invalid, so a change in any of them checks the whole form.
void CardPaymentView::Awake() {
  for (const Ref<InputField>& input : Inputs.All()) input->OnValueChanged.AddListener(this, &CardPaymentView::Validate);
}

void CardPaymentView::Validate() const {
  // The length of the code follows from the card number and also becomes the limit of its field.
  // If a code of 4 digits was typed and the number now asks for 3, the comparison 4 == 3 fails and
  // the button is disabled.
  const int digits = Inputs.SecurityCode->CharacterLimit = CardInputs::CodeLengthOf(Inputs.Number->Text());
  // The code can be too long if the player has changed the type of the card.
  const bool isOfKind = TextLength(Inputs.SecurityCode->Text()) == digits;
  ConfirmButton->SetInteractable(isOfKind && Inputs.ArePlausible(digits));
}

// Validate is called directly, so the button is right even if the fields were already empty and
// report no change.
void CardPaymentView::ResetFields() const {
  Inputs.Clear();
  Validate();
}

// The prefix already contains its plus sign. "+7" and "999 123 45 67" give "+79991234567".
std::string FixedPhoneEntryPanel::FullNumber() const {
  return PrefixText->Content() + ReplaceAll(NumberField->Text(), CardNumberSeparator, "");
}

// Needs no running payment, a known prefix and a full field. The length includes the separators:
// "999 123 45 67" has 13 characters, so it is complete at a limit of 13.
void FixedPhoneEntryPanel::UpdateButton() const {
  ConfirmButton->SetInteractable(!PaymentScreens::IsUnderWay() && !PrefixText->Content().empty() &&
                                 TextLength(NumberField->Text()) == NumberField->CharacterLimit);
}

// Setting an empty text in an empty field may report no change, so the button is updated
// explicitly.
void FixedPhoneEntryPanel::Clear() const {
  NumberField->SetText("");
  UpdateButton();
}

void IntlPhoneEntryPanel::UpdateButton() const {
  ConfirmButton->SetInteractable(!PaymentScreens::IsUnderWay() && Number->IsValid());
}

Ref<PaymentScreens> PaymentScreens::Build(GameObject& parent) {
  return Ui::Add<PaymentScreens>(parent, "Payment", [](PaymentScreens& screens) {
    GameObject& object = *screens.GetGameObject();
    Ui::OwnEntity(object);
    screens.Status = Ui::Heading(object, "Status");
    screens.Status->GetRectTransform()->SetInsetAndSizeFromParentEdge(RectTransform::Edge::Top, 0, StatusHeight);
    screens.MethodPage = AddPage(object, "Methods", [&](GameObject& page) {
      OfferCardView::Build(page);
      ColoredAmountLabel::Build(page);
      screens.MethodList =
          Ui::Column(page, "List", [](GameObject& list) { BoxLayout::Stack(list, 0); })->GetTransform();
      // This group is where the screens keep whether they wait: IsWaiting and SetWaiting read and
      // write its Interactable, so it has to be on MethodList.
      screens.MethodList->GetGameObject()->AddComponent<CanvasGroup>();
    });
    screens.CardPage = AddForm<CardPaymentView>(object, "CardForm", [](auto& form, GameObject& page) {
      form.MethodText = Ui::Label(page, "Method");
      form.MethodText->SetColor(UiSurface::QuietText);
      form.Inputs = CardInputs::Build(page, CardInputs::UsualCode);
    });
    screens.FixedPhonePage = AddForm<FixedPhoneEntryPanel>(object, "PhoneForm", [](auto& form, GameObject& page) {
      std::tie(form.PrefixText, form.NumberField) = AddLocalNumber(page);
    });
    screens.IntlPhonePage = AddForm<IntlPhoneEntryPanel>(
        object, "MobileForm", [](auto& form, GameObject& page) { form.Number = AddPhoneNumberInput(page); });
  });
}

// There is no flag beside the group, so the state and the lock on the entries cannot differ.
// MethodList must exist; code that may run without it checks first.
bool PaymentScreens::IsWaiting() const { return !MethodList->GetComponent<CanvasGroup>()->Interactable; }

void PaymentScreens::SetWaiting(bool waiting) const {
  MethodList->GetComponent<CanvasGroup>()->Interactable = !waiting;
}

// Returns a reference, through which BeginPayment and EndPayment write. It belongs to the run and
// not to an instance, so the popup and the screens share one lock.
EntityId& PaymentScreens::PaidOffer() {
  static PerRun<EntityId> paidOffer;
  return paidOffer;
}

// Ends an earlier wait first, or its timer would cut the new one short. If payments begin at 0 and
// at 200 seconds, the old timer would fire at 300, only 100 seconds into the second; now the wait
// lasts until 500.
void PaymentScreens::BeginPayment(EntityId offer) {
  EndPayment();
  PaidOffer() = offer;
  // Sent to the user's entity like the results of a purchase, so the same handlers can end the
  // wait.
  overdue = EngineAccess::NewEventOfType<PaymentOverdueEvent>().Attach(CurrentUser::Entity()).ScheduleDelayed(Patience);
}

// Can be called without a payment. The exchange leaves `overdue` empty, so a timer is cancelled
// once and a second call finds nothing to do.
void PaymentScreens::EndPayment() {
  PaidOffer() = 0;
  if (const ScheduledEvent end = std::exchange(*overdue, {})) end.Task().Cancel();
}

void PaymentScreens::Wait(EntityId offer) const {
  BeginPayment(offer);
  SetWaiting(true);
  Status->SetContent(Localization::Get("store.waiting"));
}

// A payment can begin or end while the screens are closed, so the lock and the text are taken from
// the shared state. No page is shown until an offer is opened.
void PaymentScreens::OnEnable() {
  SetWaiting(IsUnderWay());
  ShowOnly(nullptr);
  Status->SetContent(Localization::Get(IsUnderWay() ? "store.waiting" : "store.chooseOffer"));
}

// Compares each page with the wanted one. For CardPage the four results are false, true, false,
// false; null equals none of the existing pages, so all are hidden.
void PaymentScreens::ShowOnly(const Ref<GameObject>& page) const {
  for (const Ref<GameObject>& other : {MethodPage, CardPage, FixedPhonePage, IntlPhonePage})
    other->SetActive(other == page);
}

// Searches from the top, so the uppermost payment screens count. Without them the stack is left
// alone.
void EntryStackUnwinder::Unwind(std::vector<TypedEntityRef>& stack) const {
  const auto found =
      std::find_if(stack.rbegin(), stack.rend(), [](auto& entry) { return entry.Type == &ClassOf<PaymentScreens>(); });
  if (found == stack.rend()) return;
  // Counts the entries up to and including the payment screens. In a stack of 5 with the payment
  // screens at index 2, `found` is 2 steps from the top and 5 - 2 = 3 entries are kept, or 2 if
  // the payment screens are on this object.
  const std::size_t kept = stack.rend() - found - (GetComponent<PaymentScreens>() ? 1 : 0);
  while (stack.size() > kept) {
    // The entry leaves the stack before its release, so code that runs during the release finds
    // the stack without it.
    const TypedEntityRef top = std::move(stack.back());
    stack.pop_back();
    top.Release();
  }
}

REGISTER(PhonePrefixesComponent);

}  // namespace game
