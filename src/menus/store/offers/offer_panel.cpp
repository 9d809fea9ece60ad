/*
 * Builds the panel for the selected shop item and runs the systems that keep it current. Selecting
 * a row stores the item in the panel's ShownItemLink, and most handlers compare an incoming item
 * with that link before they touch the panel. A PanelStateQuery sent to the item decides between
 * price slots and requirement messages, so the two parts agree without knowing each other. Prices
 * travel as a SlotPairEvent, first to the item and then to the entities of the slots. Changes to
 * the item's components lead to a delayed ShownItemChangedEvent, which repeats much of the work of
 * a selection. Button clicks come back as relay events that act on the linked item.
 */
#include "menus/store/offers/offer_panel.h"

#include "framework/system.h"
#include "menus/items/item_model_provider.h"
#include "menus/items/item_text_format.h"
#include "menus/store/offers/offer_components.h"
#include "menus/store/purchase_form.h"
#include "menus/store/store_details.h"
#include "model/battle/battle_search.h"
#include "model/items/entity_looks.h"
#include "model/items/item_components.h"
#include "model/items/item_events.h"
#include "model/user/current_user.h"
#include "model/user/user_components.h"
#include "platform/ui/event_system.h"
#include "ui/building/box_layout.h"
#include "ui/building/ui_tree.h"
#include "ui/building/widget_tree.h"
#include "ui/input/entity_event_trigger.h"
#include "ui/lists/entity_marks.h"
#include "ui/lists/selection_events.h"
#include "ui/menu/screen_requests.h"
#include "ui/menu/screen_state_manager.h"
#include "ui/numbers/number_text.h"
#include "ui/popups/text_message.h"
#include "ui/text/scrolled_text.h"
#include "ui/text/server_text.h"

namespace game {

// The registered types are the ones that carry SharedMarker. SlotPairEvent, PanelStateQuery and
// the MenuRelay events lack it and are not registered.
REGISTER(SlotPairAComponent);
REGISTER(SlotPairBComponent);
REGISTER(PanelRestrictionComponent);
REGISTER(NeededIndexComponent);
REGISTER(NeededValueComponent);
REGISTER(DetailRecordComponent);
REGISTER(OfferUsedEvent);
REGISTER(OfferViewedEvent);

namespace {

// The text is set while the message is still hidden, so an old text does not appear first. The
// lookup passes true so that it also finds a Text in an inactive object.
void ShowMessage(GameObject& message, std::string_view text) {
  message.GetComponentInChildren<Text>(true)->SetContent(text);
  message.SetActive(true);
}

// Visibility and interactability change together. This also makes a button clickable again after
// ShowSecondaryDisabled has switched it off.
void Offer(GameObject& button, bool on) {
  button.SetActive(on);
  button.GetComponent<Button>()->SetInteractable(on);
}

}  // namespace

void DetailTextsView::SetTitle(std::string_view text) { TitleText->SetContent(text); }
void DetailTextsView::SetBody(std::string_view text) { BodyText->SetContent(text); }
void DetailTextsView::SetFooter(std::string_view text) { FooterText->SetContent(text); }

void TemplateMessages::Build(GameObject& panel) {
  NameMessage = Ui::HiddenLabel(panel, "NeedsRank")->GetGameObject();
  NumberMessage = Ui::HiddenLabel(panel, "NeedsNumber")->GetGameObject();
  // Its click reaches MenuRelaySystem::Announce, while SwitchButton decides whether the button is
  // visible.
  ActionButton = EntityEvents::AddButton<MenuRelayAnnounceEvent>(panel, "Look", "offerLook")->GetGameObject();
  AutoLabel = Ui::Label(panel, "Description")->GetGameObject()->AddComponent<AutoSizedLabel>();
  NameTemplate = "offerNeedsRank";
  NumberTemplate = "offerNeedsLevel";
  ComboTemplateC = "offerNeedsLevelOf";
  ComboTemplateD = "offerWorksFromLevelOf";
}

void TemplateMessages::FillName(int index, const std::vector<std::string>& names) {
  ShowMessage(*NameMessage, ReplaceAll(Localization::Get(NameTemplate), NamePlaceholder, ServerText::At(names, index)));
}

void TemplateMessages::FillNumber(int number) {
  ShowMessage(*NumberMessage,
              ReplaceAll(Localization::Get(NumberTemplate), NumberPlaceholder, platform::ToText(number)));
}

// The number goes in before the text, so a "{number}" that happens to be part of the text stays as
// it is. The result uses the same label as FillNumber and replaces what that method has shown.
void TemplateMessages::FillCombo(std::string_view key, int number, std::string_view text) {
  const std::string numbered = ReplaceAll(Localization::Get(key), NumberPlaceholder, platform::ToText(number));
  ShowMessage(*NumberMessage, ReplaceAll(numbered, TextPlaceholder, text));
}

void TemplateMessages::HideMessages() {
  NameMessage->SetActive(false);
  NumberMessage->SetActive(false);
}

void TemplateMessages::SetAutoText(std::string_view text) { AutoLabel->SetTextAndRebuild(text); }

void MountToggleView::HideBoth() {
  PrimaryObject->SetActive(false);
  SecondaryButton->SetActive(false);
}

// The button stays visible but cannot be clicked. SetSecondary(true) enables it again through
// Offer.
void MountToggleView::ShowSecondaryDisabled() {
  PrimaryObject->SetActive(false);
  SecondaryButton->GetComponent<Button>()->SetInteractable(false);
  SecondaryButton->SetActive(true);
}

// Exactly one of the two objects is visible afterwards. When it is the button, it also gets the
// input selection.
void MountToggleView::SetSecondary(bool on) {
  PrimaryObject->SetActive(!on);
  Offer(*SecondaryButton, on);
  if (on) EventSystem::Current()->SetSelectedGameObject(SecondaryButton);
}

void ButtonPairView::HideBoth() {
  FirstButton->SetActive(false);
  SecondButton->SetActive(false);
}

// A count of 3 shows an enabled first button, and a count of 0 leaves both buttons hidden.
void ButtonPairView::Gate(std::int64_t count) {
  Offer(*FirstButton, count > 0);
  Offer(*SecondButton, false);
}

namespace {

// The sign starts hidden, and the caller turns on the one that applies. In a slot of the pair, the
// active sign also records the currency, because ShowPrice reads it.
Ref<GameObject> AddCurrency(GameObject& slot, std::string_view name, std::string_view icon, const Color& color) {
  const Ref<SpriteByKeyImage> sign = WidgetTree::Sign(slot, name, icon, color);
  GameObject& object = *sign->GetGameObject();
  Ui::Place(object, {0, 0.5f}, {Gap::Groups, 0}, {24, 24});
  object.SetActive(false);
  return Ref(&object);
}

/// Adds a button that buys the item in one of the currencies.
Ref<GameObject> AddSlot(GameObject& panel, std::string_view name, Ref<GameObject> PurchaseForm::* currency) {
  const Ref<GameObject> slot = Ui::AddButton(panel, name)->GetGameObject();
  PurchaseForm& form = *slot->AddComponent<PurchaseForm>();
  // Both signs exist in both slots, and the member pointer picks the one to switch on. Slot A gets
  // the coin and slot B the gem. Activating the other sign later would change which price the slot
  // shows and charges.
  form.PrimaryOption = AddCurrency(*slot, "Primary", "coin", UiSurface::Coins);
  form.SecondaryOption = AddCurrency(*slot, "Secondary", "gem", UiSurface::Gems);
  (form.*currency)->SetActive(true);
  // The click goes straight to the form and does not pass through MenuRelaySystem. The form
  // therefore needs its Item and Price beforehand, which ShowPrice fills in.
  slot->GetComponent<Button>()->OnClick.Wire(Ref(&form), &PurchaseForm::Request);
  // Tell addresses its SlotPairEvent to this entity, and ShowPrice finds the PurchaseForm on it.
  Ui::OwnEntity(*slot);
  slot->AddComponent<SlotCountHolder>();
  slot->SetActive(false);
  return slot;
}

// This slot has no PurchaseForm. Its click raises StorePanelOpenPurchaseEvent, and the
// OfferStorePanel on the same object holds the offer. The card sign stays on because the slot has
// one way to pay.
Ref<OfferStorePanel> AddSlotForMoney(GameObject& panel) {
  const Ref<GameObject> slot = EntityEvents::AddButton<StorePanelOpenPurchaseEvent>(panel, "ForMoney")->GetGameObject();
  AddCurrency(*slot, "Card", "bankCard", UiSurface::Text)->SetActive(true);
  Ui::OwnEntity(*slot);
  slot->SetActive(false);
  return slot->AddComponent<OfferStorePanel>();
}

void BuildOfferPanel(GameObject& panel) {
  Ui::OwnEntity(panel);
  BoxLayout::Stack(panel, 0);
  panel.AddComponent<ShownItemLink>();
  auto details = panel.AddComponent<DetailTextsView>();
  details->TitleText = Ui::Heading(panel, "Title");
  details->BodyText = Ui::Label(panel, "Body");
  details->FooterText = Ui::Label(panel, "Footer");
  auto slots = panel.AddComponent<SlotPairView>();
  slots->SlotA = AddSlot(panel, "SlotA", &PurchaseForm::PrimaryOption);
  slots->SlotB = AddSlot(panel, "SlotB", &PurchaseForm::SecondaryOption);
  slots->ForMoney = AddSlotForMoney(panel);
  auto mount = panel.AddComponent<MountToggleView>();
  mount->PrimaryObject = Ui::Label(panel, "Mounted", "offerMounted")->GetGameObject();
  mount->SecondaryButton =
      EntityEvents::AddButton<MenuRelayForwardEvent>(panel, "Mount", "offerMount")->GetGameObject();
  auto buttons = panel.AddComponent<ButtonPairView>();
  // The Use and Mount buttons raise the same event. The item's state decides which of them is
  // visible, so MenuRelaySystem::Forward need not tell them apart.
  buttons->FirstButton = EntityEvents::AddButton<MenuRelayForwardEvent>(panel, "Use", "offerUse")->GetGameObject();
  buttons->SecondButton =
      EntityEvents::AddButton<MenuRelayClearMessageEvent>(panel, "Close", "navClose")->GetGameObject();
}

using Link = All<NodeWith<ShownItemLink>>;

// Compares identity, not ids. While the panel shows nothing the link is null, and no item matches.
bool Shows(const Link& link, const Node& item) { return link->Its->Item.get() == item.Entity; }

/// Returns true for the shown item, and for the owned item that belongs to it.
bool IsAbout(const Link& link, const Node& item) {
  const auto* market = item.Entity->TryGetComponentOf<ItemLinkComponent>();
  // If the panel shows the market item with id 40, an owned item whose MarketId is 40 also
  // matches. The null check covers a panel that shows nothing.
  return Shows(link, item) || (market && link->Its->Item && link->Its->Item->Id() == market->MarketId);
}

/// Returns the player's owned item for a market item. Returns the market item itself if the player does not own it.
const IEntity& OwnOf(const IEntity& item) {
  // A missing source, a missing model and a model without an owned item all lead to the market
  // item itself. Callers can therefore compare addresses to learn whether the player owns it, as
  // IsForSale does.
  const auto model = ItemTextFormat::ViewModelSource ? ItemTextFormat::ViewModelSource->Find(item.Id()) : nullptr;
  return model && model->OwnedItem ? *model->OwnedItem : item;
}

/// To the item that the panel shows: the market item or the owned item has changed.
struct ShownItemChangedEvent : EcsEvent {};

void HideSlots(const SlotPairView& view) {
  for (const Ref<GameObject>& slot : {view.SlotA, view.SlotB, view.ForMoney->GetGameObject()}) slot->SetActive(false);
  // With the offer cleared, ShowNewTerms and LoseOffer ignore later events about it.
  view.ForMoney->Offer = nullptr;
}

// Needs the finished panel, with the components from BuildOfferPanel and the objects from
// TemplateMessages::Build. Clearing the link first means that later changes to the old item no
// longer match.
void ShowNothing(ShownItemLink& panel) {
  panel.Item = nullptr;
  HideSlots(*panel.GetComponent<SlotPairView>());
  auto details = panel.GetComponent<DetailTextsView>();
  for (const Ref<Text>& text : {details->TitleText, details->BodyText, details->FooterText}) text->SetContent("");
  // The prefab carries an AskingMessageView, which is found here through its base class.
  auto messages = panel.GetComponent<TemplateMessages>();
  messages->HideMessages();
  messages->ActionButton->SetActive(false);
  panel.GetComponent<MountToggleView>()->HideBoth();
  panel.GetComponent<ButtonPairView>()->HideBoth();
}

// The answer is read right after sending, so handlers of a PanelStateQuery must fill it in at once
// and not later. An item without a PanelRestrictionComponent leaves the flags false, which means
// no message and no obstacle to a sale.
PanelStateQuery AskState(IEngine& engine, const Node& item) {
  PanelStateQuery query;
  engine.ScheduleEventOnNode(query, item);
  return query;
}

/// Shows the prices of the item in the slots. All systems of the panel hide old parts first, and show new parts in the
/// late phase.
class PairedSlotPanelSystem : public EntityLookup {
 public:
  struct PairsNode : Node {
    Has<SlotPairAComponent> A;
    Has<SlotPairBComponent> B;
  };
  using View = All<NodeWith<SlotPairView>>;

  // RememberItem is in the normal phase so that the link already holds the new item when Refresh
  // and OfferForMoney run late. For an ItemCountChangedEvent, SendPrices updates the visible slots
  // first, and ChangeSlots then corrects which slots are visible.
  PairedSlotPanelSystem() {
    On<&PairedSlotPanelSystem::Reset>();
    On<&PairedSlotPanelSystem::ForgetItem>();
    On<&PairedSlotPanelSystem::RememberItem>();
    On<&PairedSlotPanelSystem::AnswerState>();
    On<&PairedSlotPanelSystem::Clear>();
    OnLate<&PairedSlotPanelSystem::Refresh>();
    OnLate<&PairedSlotPanelSystem::OfferForMoney>();
    On<&PairedSlotPanelSystem::ShowNewTerms>();
    On<&PairedSlotPanelSystem::LoseOffer>();
    On<&PairedSlotPanelSystem::AwaitChange>();
    On<&PairedSlotPanelSystem::AwaitChangeByLoss>();
    On<&PairedSlotPanelSystem::StorePrices>();
    On<&PairedSlotPanelSystem::ForwardPrices>();
    On<&PairedSlotPanelSystem::HideSlot>();
    On<&PairedSlotPanelSystem::ShowPrice>();
    On<&PairedSlotPanelSystem::ShowWhetherPlayerCanPay>();
    On<&PairedSlotPanelSystem::ShowDetails>();
    On<&PairedSlotPanelSystem::SendPrices>();
    OnLate<&PairedSlotPanelSystem::ChangeSlots>();
  }

  void Reset(ComponentAddedEvent&, NodeWith<ShownItemLink>& panel) { ShowNothing(*panel.Its); }
  // The link shares ownership of the item, so emptying the panel here also lets go of an entity
  // that is on its way out.
  void ForgetItem(ComponentRemovedEvent&, NodeWith<DetailRecordComponent>& item, Link link) {
    if (Shows(link, item)) ShowNothing(*link->Its);
  }
  void RememberItem(RowSelectedEvent&, Node& item, Link link) { link->Its->Item = item.Entity->Share(); }

  // The flags are combined with "or", so this answer can add a reason for a message but cannot
  // cancel one that another handler has set.
  void AnswerState(PanelStateQuery& query, NodeWith<PanelRestrictionComponent>& item) {
    query.ShowNameMessage |= item.Its->ByName;
    query.ShowNumberMessage |= item.Its->ByNumber;
    query.UseAlternate |= item.Its->UseAlternate;
  }

  void Clear(AnyOf<RowSelectedEvent, ShownItemChangedEvent>, Node&, View view) { HideSlots(*view->Its); }

  using AddedPart = AnyOf<NodeWith<SlotPairAComponent>, NodeWith<SlotPairBComponent>,
                          NodeWith<PanelRestrictionComponent>, NodeWith<NeededIndexComponent>,
                          NodeWith<NeededValueComponent>, NodeWith<OfferReference>, NodeWith<OwnedMarker>>;
  using RemovedPart = AnyOf<NodeWith<PanelRestrictionComponent>, NodeWith<OfferReference>, NodeWith<OwnedMarker>,
                            NodeWith<FlaggedMarker>>;
  // AddedPart leaves out FlaggedMarker, because FollowMount reacts to that marker directly.
  void AwaitChange(ComponentAddedEvent&, AddedPart item, Link link) { UpdateSoon(item, link); }
  // RemovedPart leaves out the two price components, because HideSlot deals with their loss at
  // once.
  void AwaitChangeByLoss(ComponentRemovedEvent&, RemovedPart item, Link link) { UpdateSoon(item, link); }

  // Losing one price does not affect the other slot, so this hides a single slot and needs no full
  // update.
  void HideSlot(ComponentRemovedEvent&, AnyOf<NodeWith<SlotPairAComponent>, NodeWith<SlotPairBComponent>> item,
                View view, Link link) {
    if (!Shows(link, item)) return;
    (item.Is<NodeWith<SlotPairAComponent>>() ? view->Its->SlotA : view->Its->SlotB)->SetActive(false);
  }

  // PairsNode asks for both price components. An item sold in one currency still needs the other
  // component, with a count of 0.
  void Refresh(AnyOf<RowSelectedEvent, ShownItemChangedEvent>, PairsNode& item, View view) { Show(item, *view->Its); }

  void OfferForMoney(AnyOf<RowSelectedEvent, ShownItemChangedEvent>, NodeWith<OfferReference>& item, View view) {
    // The reference is an id, and its offer may not be in the engine, so this is checked before
    // GetEntityById.
    if (!HasEntity(item.Its->Offer) || !IsForSale(item)) return;
    IEntity& offer = GetEntityById(item.Its->Offer);
    if (!offer.HasComponentOf<OfferPrice>()) return;
    OfferStorePanel& slot = *view->Its->ForMoney;
    slot.GetGameObject()->SetActive(true);
    // Must be set before ShowPriceInMoney, which reads the offer from the slot.
    slot.Offer = offer.Share();
    ShowPriceInMoney(slot);
  }
  void ShowNewTerms(AnyOf<SaleTermsChangedEvent, OfferMultipliersChangedEvent>, NodeWith<OfferPrice>& offer,
                    View view) {
    // The slot's offer is null while the slot is hidden by HideSlots, so changes to other offers
    // have no effect.
    if (view->Its->ForMoney->Offer.get() == offer.Entity) ShowPriceInMoney(*view->Its->ForMoney);
  }
  // The price text cannot be built without an OfferPrice, so the slot is hidden and the offer
  // dropped together.
  void LoseOffer(ComponentRemovedEvent&, NodeWith<OfferPrice>& offer, View view) {
    OfferStorePanel& slot = *view->Its->ForMoney;
    if (slot.Offer.get() != offer.Entity) return;
    slot.GetGameObject()->SetActive(false);
    slot.Offer = nullptr;
  }

  // The event carries 64-bit values and the components hold 32-bit ones, so prices have to fit
  // into 32 bits.
  void StorePrices(SlotPairEvent& event, PairsNode& item) {
    item.A->ValueA = static_cast<std::int32_t>(event.ValueA);
    item.A->CountA = static_cast<std::int32_t>(event.CountA);
    item.B->ValueB = static_cast<std::int32_t>(event.ValueB);
    item.B->CountB = static_cast<std::int32_t>(event.CountB);
  }

  void ForwardPrices(SlotPairEvent& event, PairsNode& item, View view, Link link) {
    const bool same = Shows(link, item);
    Logger->Format(LogLevel::Info, "New prices {0} for the item {1}, selected: {2}", event, item, same);
    view->Its->SlotA->GetComponent<SlotCountHolder>()->Count = event.CountA;
    view->Its->SlotB->GetComponent<SlotCountHolder>()->Count = event.CountB;
    for (const Ref<GameObject>& slot : {view->Its->SlotA, view->Its->SlotB}) {
      // Tell takes over its argument, and the loop may send to two slots, so each call gets a
      // copy. Hidden slots are skipped, since ShowSlot sends them the prices when they open.
      if (same && slot->ActiveSelf()) Tell(*slot, SlotPairEvent(event));
    }
  }

  // The same event type goes to items and to slots. This handler matches entities with a
  // PurchaseForm, whereas ForwardPrices needs the price components, so a forwarded event is not
  // forwarded again.
  void ShowPrice(SlotPairEvent& event, NodeWith<PurchaseForm>& slot, Link link) {
    PurchaseForm& form = *slot.Its;
    form.Item = link->Its->Item;
    // The slot with the gem sign reads CountB and the other reads CountA. With CountB at 30, the
    // gem slot stores a price of 30 and puts 30 into the "offerForGems" text.
    const bool isSecondary = form.SecondaryOption->ActiveSelf();
    form.Price = static_cast<std::int32_t>(isSecondary ? event.CountB : event.CountA);
    form.GetComponentInChildren<Text>(true)->SetContent(FormatText(
        Localization::Get(isSecondary ? "offerForGems" : "offerForCoins"), NumberText::FormatInt(form.Price)));
    // A new price can change whether the player can pay, so the colour is chosen again.
    Paint(form);
  }
  void ShowWhetherPlayerCanPay(BalanceChangedEvent&, NodeWith<CurrentUserComponent>&,
                               All<NodeList<NodeWith<PurchaseForm>>> slots) {
    for (auto& slot : slots) Paint(*slot.Its);
  }

  void ShowDetails(RowSelectedEvent&, NodeWith<DetailRecordComponent>& item, All<NodeWith<DetailTextsView>> view) {
    // Trim removes the joining space when one part is missing: "Red" and an empty second part give
    // "Red". If both are missing, the title falls back to the entity's name.
    const std::string title = Trim(item.Its->First + " " + item.Its->Second);
    view->Its->SetTitle(title.empty() ? EntityLooks::NameOf(*item.Entity) : title);
    view->Its->SetFooter(item.Its->Footer);
    view->Its->SetBody(item.Its->Body);
  }

  // Sends the stored prices through the same path as a SlotPairEvent from elsewhere. StorePrices
  // writes the same values back, and ForwardPrices refreshes the visible slots.
  void SendPrices(ItemCountChangedEvent&, PairsNode& item) {
    SlotPairEvent pairs;
    pairs.ValueA = item.A->ValueA, pairs.CountA = item.A->CountA;
    pairs.ValueB = item.B->ValueB, pairs.CountB = item.B->CountB;
    ScheduleEventOnNode(pairs, item);
  }
  /// Updates the slots if the item has gained or lost a price in one of the currencies.
  void ChangeSlots(ItemCountChangedEvent&, PairsNode& item, View view, Link link) {
    // A slot should be visible exactly when its count is above 0. If CountB rises from 0 to 50
    // while slot B is hidden, the two sides differ and the slots are rebuilt. If CountA goes from
    // 100 to 80, visibility stays the same and SendPrices has already updated the text.
    const bool isSame = view->Its->SlotA->ActiveSelf() == (item.A->CountA > 0) &&
                        view->Its->SlotB->ActiveSelf() == (item.B->CountB > 0);
    if (isSame || !Shows(link, item)) return;
    // Show can only turn slots on, so both are turned off first.
    for (const Ref<GameObject>& slot : {view->Its->SlotA, view->Its->SlotB}) slot->SetActive(false);
    Show(item, *view->Its);
  }

 private:
  /// Updates the panel later, because a removed component still exists during its ComponentRemovedEvent.
  void UpdateSoon(const Node& item, const Link& link) {
    // The event goes to the shown item, even when the change happened on the owned item that
    // belongs to it. IsAbout is true only if the link holds an item, so the dereference is valid.
    if (IsAbout(link, item)) NewEventOfType<ShownItemChangedEvent>().Attach(*link->Its->Item).ScheduleDelayed(0);
  }

  static void Paint(const PurchaseForm& form) {
    form.GetComponentInChildren<Text>(true)->SetColor(form.CanBePaid() ? UiSurface::Text : UiSurface::Warning);
  }

  // Callers must make sure that the slot has an offer and that the offer has an OfferPrice.
  static void ShowPriceInMoney(const OfferStorePanel& slot) {
    const std::string price =
        OfferRules::PriceText(OfferRules::ShownPrice(*slot.Offer), slot.Offer->GetComponentOf<OfferPrice>().Currency);
    slot.GetComponentInChildren<Text>(true)->SetContent(FormatText(Localization::Get("offerForMoney"), price));
  }

  bool IsForSale(const Node& item) {
    const IEntity& own = OwnOf(*item.Entity);
    // A different address means that the player owns the item. An owned item with a QuantityMarker
    // can still be bought again.
    if (&own != item.Entity && !own.HasComponentOf<QuantityMarker>()) return false;  // already owned
    const PanelStateQuery state = AskState(*this, item);
    // The slots give way to either requirement message, so prices do not appear for an item that
    // the player cannot have yet.
    return !state.ShowNameMessage && !state.ShowNumberMessage;
  }

  void Show(const PairsNode& item, const SlotPairView& view) {
    if (!IsForSale(item)) return;
    if (item.A->CountA > 0) ShowSlotA(*item.A, view);
    if (item.B->CountB > 0) ShowSlotB(*item.B, view);
  }

  // Slot A reads only the A values, so the B values can stay at 0.
  void ShowSlotA(const SlotPairAComponent& pair, const SlotPairView& view) {
    SlotPairEvent event;
    event.ValueA = pair.ValueA, event.CountA = pair.CountA;
    ShowSlot(view.SlotA, std::move(event), pair.CountA);
  }

  void ShowSlotB(const SlotPairBComponent& pair, const SlotPairView& view) {
    SlotPairEvent event;
    event.ValueB = pair.ValueB, event.CountB = pair.CountB;
    ShowSlot(view.SlotB, std::move(event), pair.CountB);
  }

  void ShowSlot(const Ref<GameObject>& slot, SlotPairEvent&& pairs, std::int64_t count) {
    slot->SetActive(true);
    // The slot is activated before it is selected. If the item has both prices, Show opens slot B
    // last, and the selection ends there.
    EventSystem::Current()->SetSelectedGameObject(slot);
    Tell(*slot, std::move(pairs));
    // The count is a separate parameter because the event has been handed over by now.
    slot->GetComponent<SlotCountHolder>()->Count = count;
  }

  void Tell(GameObject& slot, SlotPairEvent&& pairs) {
    NewEvent(pairs).Attach(slot.GetComponent<EntityBehaviour>()->Entity).Schedule();
  }
};
INSTALL("MenuFeaturesInstaller.RegisterSystems", 500, PairedSlotPanelSystem);

using IndexNode = NodeWith<NeededIndexComponent>;
using ValueNode = NodeWith<NeededValueComponent>;
using Names = All<NodeWith<RankNamesComponent>>;

/// Shows the messages that a PanelStateQuery asks for.
class TemplateMessageSystem : public EntityLookup {
 public:
  using View = All<NodeWith<AskingMessageView>>;

  TemplateMessageSystem() {
    On<&TemplateMessageSystem::HideMessages>();
    OnLate<&TemplateMessageSystem::ShowNameMessage>();
    OnLate<&TemplateMessageSystem::ShowNumberMessage>();
    On<&TemplateMessageSystem::SwitchButton>();
  }

  void HideMessages(AnyOf<RowSelectedEvent, ShownItemChangedEvent>, Node&, View view) { view->Its->HideMessages(); }

  void ShowNameMessage(AnyOf<RowSelectedEvent, ShownItemChangedEvent>, IndexNode& item, View view, Names names) {
    if (AskState(*this, item).ShowNameMessage) view->Its->FillName(item.Its->Index, names->Its->Names);
  }

  // The alternate number counts only when the value is 0 and the query asks for it. Value 0 with
  // alternate 15 shows 15, while value 5 with alternate 15 shows 5.
  void ShowNumberMessage(AnyOf<RowSelectedEvent, ShownItemChangedEvent>, ValueNode& item, View view) {
    const PanelStateQuery state = AskState(*this, item);
    if (state.ShowNumberMessage)
      view->Its->FillNumber(item.Its->Value == 0 && state.UseAlternate ? item.Its->Alternate : item.Its->Value);
  }

  // The button follows the OwnedMarker on the player's own item. For an item without an owned
  // counterpart, the market item itself is tested.
  void SwitchButton(AnyOf<RowSelectedEvent, ShownItemChangedEvent>, Node& item, View view) {
    Offer(*view->Its->ActionButton, OwnOf(*item.Entity).HasComponentOf<OwnedMarker>());
  }
};
INSTALL("MenuFeaturesInstaller.RegisterSystems", 500, TemplateMessageSystem);

/// Shows the buttons for the state of the item.
class TemplateMessagePanelSystem : public EntityLookup {
 public:
  using Mount = All<NodeWith<MountToggleView>>;
  using Buttons = All<NodeWith<ButtonPairView>>;

  TemplateMessagePanelSystem() {
    On<&TemplateMessagePanelSystem::ShowMountState>();
    On<&TemplateMessagePanelSystem::FollowMount>();
    OnLate<&TemplateMessagePanelSystem::HideForLostItem>();
    On<&TemplateMessagePanelSystem::GateByCount>();
    On<&TemplateMessagePanelSystem::GateShownItem>();
  }

  void ShowMountState(AnyOf<RowSelectedEvent, ShownItemChangedEvent>, Node& item, Mount mount) {
    Choose(OwnOf(*item.Entity), *mount->Its);
  }
  void FollowMount(ComponentAddedEvent&, AnyOf<NodeWith<FlaggedMarker>, NodeWith<OwnedMarker>> item, Mount mount,
                   Link link) {
    // The marker was added to this very entity, so its state is read directly and not through
    // OwnOf.
    if (IsAbout(link, item)) Choose(*item.Entity, *mount->Its);
  }
  // Hides the parts directly. Choose would still find the OwnedMarker, because it exists until the
  // event is over.
  void HideForLostItem(ComponentRemovedEvent&, NodeWith<OwnedMarker>& item, Mount mount, Link link) {
    if (IsAbout(link, item)) mount->Its->HideBoth();
  }

  void GateByCount(AnyOf<RowSelectedEvent, ShownItemChangedEvent>, Node& item, Buttons buttons) {
    const auto* stock = OwnOf(*item.Entity).TryGetComponentOf<OwnedQuantityComponent>();
    // An item without a quantity counts as 0, which hides both buttons.
    buttons->Its->Gate(stock ? stock->Quantity : 0);
  }
  void GateShownItem(ItemCountChangedEvent&, NodeWith<OwnedQuantityComponent>& stock, Buttons buttons, Link link) {
    if (IsAbout(link, stock)) buttons->Its->Gate(stock.Its->Quantity);
  }

 private:
  // The order of the tests matters. Items that are not owned, or that are counted by quantity,
  // show nothing. A flagged item then shows the label, even if it is locked or marked. Of the
  // rest, a locked or marked item gets a disabled button and the others an enabled one.
  static void Choose(const IEntity& own, MountToggleView& mount) {
    if (!own.HasComponentOf<OwnedMarker>() || own.HasComponentOf<QuantityMarker>()) return mount.HideBoth();
    if (own.HasComponentOf<FlaggedMarker>()) return mount.SetSecondary(false);
    mount.Choose(own.HasComponentOf<LockedMarkerComponent>() || own.HasComponentOf<MarkedComponent>());
  }
};
INSTALL("MenuFeaturesInstaller.RegisterSystems", 500, TemplateMessagePanelSystem);

class MenuRelaySystem : public EntityLookup {
 public:
  static constexpr int OfferScreenCode = 18;
  using PanelNode = NodeWith<ShownItemLink>;
  using UserNode = NodeWith<CurrentUserComponent>;

  MenuRelaySystem() {
    On<&MenuRelaySystem::Forward>();
    On<&MenuRelaySystem::Announce>();
    On<&MenuRelaySystem::OpenItem>();
    On<&MenuRelaySystem::ClearMessage>();
    On<&MenuRelaySystem::LeavePanel>();
  }

  // ShowNothing hides the buttons that lead here, so a click normally finds an item in the link.
  void Forward(MenuRelayForwardEvent&, PanelNode& panel) {
    EngineAccess::SendEventToBoundEntity<OfferUsedEvent>(panel.Its->Item);
  }

  void Announce(MenuRelayAnnounceEvent&, PanelNode& panel) {
    // This one event has two uses: it goes to the server, and it also triggers OpenItem here.
    EngineAccess::SendEventToBoundEntity<OfferViewedEvent>(panel.Its->Item);
    ScreenStateManager::SendScreenEvent(OfferScreenCode);
  }
  /// Opens the garage at the item one frame later, after the screen code of `Announce`.
  void OpenItem(OfferViewedEvent&, Node& item) {
    // The event is sent after this method has returned, so it is held by a shared pointer and
    // shares ownership of the item.
    auto show = std::make_shared<ShowEntityEvent>();
    show->Entity = item.Entity->Share();
    NewEvent(show).AttachNode(item).ScheduleDelayed(0);
  }

  // Accepts the event on any entity, because the Close button raises it on the panel and
  // LeavePanel sends it to the user. The message goes to the current user in both cases.
  void ClearMessage(MenuRelayClearMessageEvent&, Node&, All<UserNode> user) {
    TextMessage message;
    message.Init("");
    ScheduleEventOnNode(message, *user);
  }
  // The panel is going away at this point, so the event is sent to the user's entity, which does
  // not depend on the panel.
  void LeavePanel(ComponentRemovedEvent&, PanelNode&, All<UserNode> user) {
    ScheduleEventOfTypeOnNode<MenuRelayClearMessageEvent>(*user);
  }
};
INSTALL("MenuFeaturesInstaller.RegisterSystems", 500, MenuRelaySystem);

}  // namespace

Ref<GameObject> OfferPanelPrefab() {
  return Ui::Prefab<AskingMessageView>("AskingMessageView",
                                       [](AskingMessageView& messages, GameObject& panel) {
                                         // The messages are added to the same panel object after
                                         // the other parts. ShowNothing relies on both steps.
                                         BuildOfferPanel(panel);
                                         messages.Build(panel);
                                       })
      ->GetGameObject();
}

}  // namespace game
