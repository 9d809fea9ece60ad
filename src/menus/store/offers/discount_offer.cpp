/*
 * Puts one running discount at a time on the home screen, and runs the window for sets of offers.
 * The system reacts to components that come and go, to purchase results and to its own delayed
 * events. Two fields hold the current choice: the panel's Offer and the window's Set. ShowFirst
 * and ShowFirstSet fill them, and the other handlers compare them with the event's entity to
 * ignore offers that are not on display. Ended entries are skipped by passing them as `gone`. The
 * functions after the system build the button and the panel, and fill the panel with prices and
 * pictures.
 */
#include "menus/store/offers/discount_offer.h"

#include "menus/garage/item_slot_screen.h"
#include "menus/items/item_ui.h"
#include "menus/navigation/home_areas.h"
#include "menus/store/offers/home_offer.h"
#include "menus/store/offers/offer_window.h"
#include "menus/store/payment/purchase_popup.h"
#include "menus/store/store_panels_system.h"
#include "menus/upgrades/upgrade_item_summary.h"
#include "model/items/item_components.h"
#include "model/items/item_events.h"
#include "model/items/item_slot_components.h"
#include "model/user/current_user.h"
#include "ui/building/box_layout.h"
#include "ui/building/ui_ext.h"
#include "ui/buttons/send_on_click.h"
#include "ui/input/entity_event_trigger.h"
#include "ui/looks/ui_surface.h"
#include "ui/menu/back_override.h"
#include "ui/menu/menu_scene.h"
#include "ui/numbers/prices.h"

namespace game {

namespace {

// AwaitEnd sends this to an offer with a delay, and Expire answers it by ending the offer or
// waiting again.
struct OfferEndDueEvent : EcsEvent {};
struct OfferSetDueEvent : EcsEvent {};

class DiscountOfferSystem : public StorePanelsSystem {
 public:
  using SlotNode = NodeWith<DiscountOfferSlot>;
  using WindowNode = NodeWith<OfferWindow>;
  using DiscountPanelNode = NodeWith<DiscountOfferPanel>;
  struct EndNode : Node {
    Has<OfferEndTime> End;
  };
  struct PriceNode : Node {
    Has<OfferPrice> Price;
  };
  struct ReducedNode : PriceNode {
    Has<DiscountFraction> Discount;
  };
  // An offer needs all four components to reach the home screen: a price, a discount, a theme and
  // an end time. Without the theme it still gets its reduced price through ReducedNode, but no
  // button.
  struct AnnouncedNode : ReducedNode {
    Has<DiscountThemeComponent> Look;
    Has<OfferEndTime> End;
  };
  struct SetNode : EndNode {
    Has<StoreGroup> Group;
    Has<OfferSetComponent> Set;
  };
  struct SetOfferNode : PriceNode {
    Has<StoreGroup> Group;
  };
  using VehicleNode = NodeWith<ItemDisplayName>;

  DiscountOfferSystem() {
    On<&DiscountOfferSystem::ApplyDiscount>();
    On<&DiscountOfferSystem::EndDiscount>();
    On<&DiscountOfferSystem::TellDiscount>();
    On<&DiscountOfferSystem::ScheduleExpiry>();
    On<&DiscountOfferSystem::Expire>();
    On<&DiscountOfferSystem::ShowMark>();
    On<&DiscountOfferSystem::HideMark>();
    On<&DiscountOfferSystem::ShowDiscount>();
    On<&DiscountOfferSystem::ShowNewTerms>();
    On<&DiscountOfferSystem::OpenPurchase>();
    On<&DiscountOfferSystem::GiveWay>();
    On<&DiscountOfferSystem::ShowWindow>();
    On<&DiscountOfferSystem::AddSet>();
    On<&DiscountOfferSystem::AnnounceSet>();
    On<&DiscountOfferSystem::CloseWindow>();
    On<&DiscountOfferSystem::CloseForPayment>();
    On<&DiscountOfferSystem::RebindButton>();
    On<&DiscountOfferSystem::ShowTripleMark>();
    OnLate<&DiscountOfferSystem::SwitchLevels>();
    OnLate<&DiscountOfferSystem::SwitchRenaming>();
  }

  // The event sent here also reaches ShowMark, ShowNewTerms and ScheduleExpiry, so percentage,
  // price and countdown follow the new discount. It must come after the rules were applied.
  void ApplyDiscount(ComponentAddedEvent&, ReducedNode& offer) {
    OfferRules::ApplyDiscount(*offer.Entity);
    ScheduleEventOfTypeOnNode<SaleTermsChangedEvent>(offer);
  }
  void EndDiscount(ComponentRemovedEvent&, ReducedNode& offer) {
    offer.Entity->RemoveComponentIfPresent<PriceValue>();
    // The event is sent later, because the discount still exists now.
    NewEventOfType<SaleTermsChangedEvent>().AttachNode(offer).ScheduleDelayed(0);
  }

  // Answers by writing into the event itself, so the sender reads the fraction from its own query.
  void TellDiscount(DiscountQuery& query, ReducedNode& offer) { query.Discount = offer.Discount->Fraction; }

  // New terms can move the end time, so they start the wait again as well as a new offer does.
  void ScheduleExpiry(AnyOf<ComponentAddedEvent, SaleTermsChangedEvent>, EndNode& offer) { AwaitEnd(offer); }
  /// Ends the offer, unless the server has extended its time.
  void Expire(OfferEndDueEvent&, EndNode& offer) {
    // The end time is read again here, not remembered from when the wait began. If 30 seconds are
    // left, the wait goes on; at 0 or below the offer expires.
    offer.End->SecondsLeft() > 0 ? AwaitEnd(offer) : ScheduleEventOfTypeOnNode<OfferExpiredEvent>(offer);
  }

  // The handler passes on the whole list, not the offer that caused the event, so the first
  // running offer keeps its place when another arrives. Changed terms refresh the percentage and
  // the countdown the same way.
  void ShowMark(AnyOf<When<ComponentAddedEvent, SlotNode>, When<ComponentAddedEvent, AnnouncedNode>,
                      When<SaleTermsChangedEvent, AnnouncedNode>>,
                All<SlotNode> home, All<NodeList<AnnouncedNode>> offers) {
    ShowFirst(*home->Its, offers, nullptr);
  }

  void HideMark(AnyOf<OfferExpiredEvent, ComponentRemovedEvent>, AnnouncedNode& offer, All<SlotNode> home,
                All<NodeList<AnnouncedNode>> offers) {
    // The end of an offer that is not on display changes nothing on the screen.
    if (!home->Its->Panel || home->Its->Panel->Offer.get() != offer.Entity) return;
    HideDiscounts(*home->Its);
    // During a removal the offer can still be in the list, so it is passed as `gone` to keep it
    // from being picked again.
    ShowFirst(*home->Its, offers, offer.Entity);
  }

  using PurchaseResult =
      AnyOf<PurchaseDoneEvent, PurchaseFailedEvent, PhoneRetryEvent, PurchaseClosedEvent, PurchaseCancelledEvent>;
  /// Shows the next discount after a purchase has ended. An offer that was bought is not shown again.
  void GiveWay(PurchaseResult result, UserNode&, All<DiscountPanelNode> shown, All<SlotNode> home,
               All<NodeList<AnnouncedNode>> offers) {
    // The copy keeps the offer alive while ShowFirst puts another one into the panel.
    const std::shared_ptr<IEntity> offer = shown->Its->Offer;
    HideDiscounts(*home->Its);
    // After a failed, closed or cancelled purchase nothing is excluded, so the same offer can come
    // back with its button.
    ShowFirst(*home->Its, offers, result.Is<PurchaseDoneEvent>() ? offer.get() : nullptr);
  }

  // The panel must hold an offer by now. It does, because the button is built hidden and ShowFirst
  // stores the offer before making the button visible.
  void ShowDiscount(DiscountOfferShowDiscountEvent&, SlotNode& home) {
    DiscountOfferPanel& panel = *home.Its->Panel;
    AnnouncedNode& offer = NodeOfEntity<AnnouncedNode>(*panel.Offer);
    // BindPopup has to run before Show, which receives panel.Popup as an argument.
    BindPopup(panel);
    ShowGoods(panel);
    panel.Show(*offer.Price, *offer.Discount, offer.Look->Theme, panel.Popup);
  }

  // Updates goods and price in place, without Show, so a hidden panel stays hidden and the back
  // action is not taken again.
  void ShowNewTerms(AnyOf<SaleTermsChangedEvent, OfferMultipliersChangedEvent>, AnnouncedNode& offer,
                    All<DiscountPanelNode> shown) {
    if (shown->Its->Offer.get() != offer.Entity) return;
    ShowGoods(*shown->Its);
    shown->Its->ShowPrice(*offer.Price, *offer.Discount);
  }

  void OpenPurchase(DiscountOfferOpenPurchaseEvent&, DiscountPanelNode& shown) {
    // Popup is the sign that the panel is ready to sell; without it the click is ignored.
    if (shown.Its->Popup) shown.Its->OpenPurchase(*shown.Its->Offer);
  }

  // Covers sets that exist before the window does. AddSet covers those that arrive later.
  void ShowWindow(ComponentAddedEvent&, WindowNode& holder, All<NodeList<SetNode>> sets) {
    ShowFirstSet(*holder.Its, sets, nullptr);
  }
  void AddSet(AnyOf<ComponentAddedEvent, SaleTermsChangedEvent>, SetNode& set, All<WindowNode> holder,
              All<NodeList<SetNode>> sets) {
    OfferWindow& window = *holder->Its;
    // An empty window takes the first running set, which need not be the one that has just
    // arrived.
    if (!window.Set) return ShowFirstSet(window, sets, nullptr);
    // For the set on display only the countdown restarts, as its end may have moved. Other sets
    // wait until CloseWindow makes room.
    if (window.Set.get() == set.Entity) window.Countdown->Start(set.End->SecondsLeft());
  }

  void CloseWindow(AnyOf<OfferExpiredEvent, ComponentRemovedEvent>, SetNode& set, All<WindowNode> holder,
                   All<NodeList<SetNode>> sets) {
    OfferWindow& window = *holder->Its;
    if (window.Set.get() != set.Entity) return;
    window.Countdown->Stop();
    window.Close();
    window.HideButton();
    // Set is cleared before the search for a successor. If none is running, it stays null, and
    // AddSet can then fill the window with the next set.
    window.Set = nullptr;
    ShowFirstSet(window, sets, set.Entity);
  }

  /// Opens the window once for each set of offers, after any running purchase.
  void AnnounceSet(OfferSetDueEvent&, SetNode& set, All<WindowNode> holder, All<UserNode> user) {
    // A delayed event can arrive after the window has moved on to another set, so the set is
    // compared again on each try.
    if (holder->Its->Set.get() != set.Entity || set.Set->WasShown) return;
    if (BackOverride::IsTaken() || PurchasePopup::IsUnderWay()) {
      // The same event is sent again after a pause, so the announcement is put off and not lost.
      // It repeats until the back action is free and no purchase is under way.
      NewEventOfType<OfferSetDueEvent>().AttachNode(set).ScheduleDelayed(PurchasePopup::Pause);
      return;
    }
    set.Set->WasShown = true;
    holder->Its->Open();
    // Sends one event per offer with a price in the set's StoreGroup, each carrying the user, the
    // set and that offer. A set with two such offers gives two events.
    for (PriceNode& offer : GroupNodesOfType<StoreGroup, PriceNode>(*set.Entity)) {
      NewEventOfType<OfferLinkEvent>().AttachNode(*user).AttachNode(set).AttachNode(offer).Schedule();
    }
  }

  /// Makes the button open the window, not the details, when an offer of another set arrives.
  void RebindButton(ComponentAddedEvent&, SetOfferNode& offer, All<WindowNode> holder) {
    const std::shared_ptr<IEntity>& set = holder->Its->Set;
    // Without a set, or with a set that has no group, there is nothing to compare and the button
    // keeps its action.
    const auto* group = set ? set->TryGetComponentOf<StoreGroup>() : nullptr;
    if (group && offer.Group->Key != group->Key) holder->Its->BindOpenButton();
  }

  void CloseForPayment(StoreActionEvent& event, UserNode& user, All<WindowNode> holder) {
    // An inactive window is left alone, and then no refresh is requested either.
    if (event.Action != StoreAction::PaymentStarted || !holder->Its->Panel->ActiveSelf()) return;
    holder->Its->Close();
    ScheduleEventOfTypeOnNode<RefreshStoreEvent>(user);
  }

  using SetChange = AnyOf<When<ComponentAddedEvent, WindowNode>, When<ComponentAddedEvent, SetNode>,
                          When<ComponentAddedEvent, SetOfferNode>, When<ComponentRemovedEvent, SetNode>,
                          When<ComponentRemovedEvent, SetOfferNode>>;
  void ShowTripleMark(SetChange change, All<WindowNode> holder, All<NodeList<SetNode>> sets) {
    // On a removal the node is still listed, so it has to be discounted by hand. For the added
    // events this is false for each node.
    const auto isGone = [&](const Node& node) {
      return change.Is<ComponentRemovedEvent>() && node.Entity == change.Entity;
    };
    std::ptrdiff_t most = 0;
    for (SetNode& set : sets) {
      const auto offers = GroupNodesOfType<StoreGroup, PriceNode>(*set.Entity);
      // Finds the largest number of priced offers in one set. If an offer leaves a set of four,
      // the count is 4 - 1 = 3; a set that is itself being removed is not counted.
      if (!isGone(set)) most = std::max(most, std::ssize(offers) - std::count_if(offers.begin(), offers.end(), isGone));
    }
    // The mark needs exactly three as the largest count. Sets with three and four offers give 4,
    // which hides it.
    if (holder->Its->TripleMark) holder->Its->TripleMark->SetActive(most == 3);
  }

  // While a vehicle is on offer, its levels are hidden and the player cannot rename it.
  void SwitchLevels(ItemSelectedEvent&, VehicleNode& vehicle, Each<All<NodeWith<UpgradeItemSummary>>> summary) {
    IsOnOffer(vehicle) ? summary->Its->HideMarker() : summary->Its->ShowMarker();
  }
  void SwitchRenaming(ItemSelectedEvent&, VehicleNode& vehicle, All<NodeWith<ItemRenameField>> name) {
    IsOnOffer(vehicle) ? name->Its->DisableInput() : name->Its->EnableInput();
  }

 private:
  /// Checks the end once a second. A single delayed event would be late, because game time stops while the computer
  /// sleeps.
  void AwaitEnd(const EndNode& offer) {
    // With 90 seconds left the pause is 1, with 0.4 left it is 0.4, and for an end in the past it
    // is 0, so Expire runs without further waiting.
    const float pause = std::clamp(offer.End->SecondsLeft(), 0.0f, 1.0f);
    NewEventOfType<OfferEndDueEvent>().AttachNode(offer).ScheduleDelayed(pause);
  }

  static void ShowGoods(const DiscountOfferPanel& panel) {
    const auto* texts = panel.Offer->TryGetComponentOf<OfferDescription>();
    const std::string goods = PurchasePopup::DescribeGoods(*panel.Offer);
    // The title from the offer's description stands in only if the goods give no text. With
    // neither, the text is empty.
    panel.GoodsText->SetContent(goods.empty() && texts ? texts->Title : goods);
  }

  static bool IsOnOffer(const Node& vehicle) { return vehicle.Entity->HasComponentOf<OfferReference>(); }

  PanelList Panels() const override { return ShownPanels<DiscountOfferPanel>(); }

  /// Returns the first offer or set that has not ended and is not `gone`. Returns null if there is none.
  template <class N>
  static N* FirstRunning(const NodeList<N>& nodes, const IEntity* gone) {
    // The order of the list decides, not the time left: of two running offers the earlier entry
    // wins even if it ends later.
    for (N& node : nodes) {
      if (node.Entity != gone && node.End->SecondsLeft() > 0) return &node;
    }
    return nullptr;
  }

  static void ShowFirst(const DiscountOfferSlot& slot, const NodeList<AnnouncedNode>& offers, const IEntity* gone) {
    const AnnouncedNode* offer = FirstRunning(offers, gone);
    // Nothing is hidden here when no offer is left, so callers that end an offer call
    // HideDiscounts first.
    if (!offer) return;
    slot.Panel->Offer = offer->Entity->Share();
    // The fraction becomes a whole percentage: 0.25 shows as 25, and 0.333 as 33.
    slot.Percent->SetNumber(Mathf::RoundToInt(offer->Discount->Fraction * 100));
    slot.Countdown->Start(offer->End->SecondsLeft());
    slot.Mark->SetActive(true);
  }

  // Hiding the panel keeps its Offer, which stays set until ShowFirst replaces it.
  static void HideDiscounts(const DiscountOfferSlot& slot) {
    slot.Panel->Hide();
    slot.Mark->SetActive(false);
  }

  void ShowFirstSet(OfferWindow& window, const NodeList<SetNode>& sets, const IEntity* gone) {
    SetNode* set = FirstRunning(sets, gone);
    if (!set) return;
    window.Set = set->Entity->Share();
    UiExt::SetActive(*window.Button, true);
    // When time runs out the window only closes and loses its button. Set stays until CloseWindow
    // handles the expiry, since that method recognises the set by it.
    window.Countdown->OnFinished = [self = Ref(&window)] {
      self->Close();
      self->HideButton();
    };
    window.Countdown->Start(set->End->SecondsLeft());
    window.Details->SetActive(false);
    window.BindOpenButton();
    // Sent each time a set takes the window. AnnounceSet drops the event if the set was already
    // shown, so the window does not open by itself twice.
    ScheduleEventOfTypeOnNode<OfferSetDueEvent>(*set);
  }
};
INSTALL("StoreInstaller.Install", 16, DiscountOfferSystem);

/// Returns themes that each have a single colour.
std::vector<DiscountTheme> ColouredThemes() {
  std::vector<DiscountTheme> themes;
  // The order gives the theme numbers: 0 is Main, 1 is Gems and 2 is Friend. The panel reads
  // Themes[0] while it is built, so the list must not be empty.
  for (const Color& color : {UiSurface::Main, UiSurface::Gems, UiSurface::Friend})
    themes.push_back({ItemUi::Plain(color), ItemUi::Plain(color), {}});
  return themes;
}

Ref<Image> AddStrip(GameObject& window, RectTransform::Edge edge, const Ref<Sprite>& theme) {
  const Ref<Image> strip = Ui::Picture(window, "Strip");
  strip->SetSprite(theme);
  // The strip lies along the window's edge, so the layout that stacks the other children must not
  // give it a place of its own.
  strip->GetGameObject()->AddComponent<LayoutElement>()->SetIgnoreLayout(true);
  strip->GetRectTransform()->SetInsetAndSizeFromParentEdge(edge, 0, Gap::Small);
  return strip;
}

Ref<DiscountOfferPanel> BuildDiscountPanel(GameObject& parent) {
  const Ref<GameObject> window = HomeOffer::AddWindow(parent, "Discount", "store.discount", [](GameObject& object) {
    // The panel needs its own entity, because the Buy button sends its event there and
    // OpenPurchase finds the panel through it.
    Ui::OwnEntity(object);
    const Ref<DiscountOfferPanel> panel = object.AddComponent<DiscountOfferPanel>();
    panel->GoodsText = Ui::Heading(object, "Goods");
    panel->Themes = ColouredThemes();
    panel->HeaderImage = AddStrip(object, RectTransform::Edge::Top, panel->Themes[0].Header);
    panel->SecondImage = AddStrip(object, RectTransform::Edge::Bottom, panel->Themes[0].Second);
    Ui::Row(object, "Prices", [&](GameObject& prices) {
      BoxLayout::Line(prices)->SetSpacing(Gap::Inside);
      panel->NewPriceText = Ui::Title(prices, "Price");
      panel->OldPriceText = Ui::Heading(prices, "OldPrice");
      panel->OldPriceText->SetColor(UiSurface::QuietText);
      panel->StrikeLine = Ui::Add<Image>(*panel->OldPriceText->GetGameObject(), "Line")->GetGameObject();
      panel->StrikeLine->GetComponent<Image>()->SetColor(UiSurface::QuietText);
      // The anchors stretch the line across the old price at half its height. A size delta of 0 by
      // 2 adds no width and makes it 2 high, so the line follows the text when the price changes
      // length.
      panel->StrikeLine->GetComponent<RectTransform>()->SetAnchorMin({0, 0.5f});
      panel->StrikeLine->GetComponent<RectTransform>()->SetAnchorMax({1, 0.5f});
      panel->StrikeLine->GetComponent<RectTransform>()->SetSizeDelta({0, 2});
      // The percentage sits in a row of its own, which SetStrikeVisible switches through the
      // text's parent.
      panel->PercentText = Ui::Heading(*Ui::Row(prices, "Percent"), "Text");
      panel->PercentText->SetColor(UiSurface::Main);
    });
    Ui::MakeMain(EntityEvents::AddButton<DiscountOfferOpenPurchaseEvent>(object, "Buy", "store.buy"));
    Ui::AddButton(object, "Close", "store.close")->OnClick.Wire(panel, &DiscountOfferPanel::Hide);
  });
  return window->GetComponent<DiscountOfferPanel>();
}

void BuildDiscounts(MenuScene& scene) {
  DiscountOfferSlot::Build(HomeScreen::Offers(scene), *scene.Popups);
  OfferWindow::Build(HomeScreen::Offers(scene), *scene.Popups);
}
MENU_PART(590, BuildDiscounts);  // behind the purchase popup

}  // namespace

void DiscountOfferPanel::Show(const OfferPrice& price, const DiscountFraction& discount, int theme,
                              const Ref<PurchasePopup>& popup) {
  GetGameObject()->SetActive(true);
  Popup = popup;
  ShowPrice(price, discount);
  ApplyTheme(theme);
}

void DiscountOfferPanel::ShowPrice(const OfferPrice& price, const DiscountFraction& discount) const {
  if (discount.Fraction > 0) {
    const auto reduced = static_cast<float>(OfferRules::DiscountedPrice(price.Amount, discount.Fraction));
    NewPriceText->SetContent(FormatText(Culture::Current(), "{0} {1}", reduced, price.Currency));
    OldPriceText->SetContent(FormatNumber(price.Amount, {}, Culture::Current()));
    PercentText->SetContent(DiscountText(discount.Fraction));
  } else {
    // Without a discount the full price takes the place of the reduced one. The other two texts
    // keep old content, which SetStrikeVisible hides.
    NewPriceText->SetContent(FormatText(Culture::Current(), "{0} {1}", price.Amount, price.Currency));
  }
  SetStrikeVisible(discount.Fraction > 0);
}

void DiscountOfferPanel::SetStrikeVisible(bool on) const {
  UiExt::SetActive(*OldPriceText, on);
  UiExt::SetActive(*PercentText->GetTransform()->Parent(), on);
  StrikeLine->SetActive(on);
}

void DiscountOfferPanel::ApplyTheme(int theme) {
  // This comes before the range check, so a panel with an unknown theme can still be closed with
  // the back action and the menu still learns that an offer is visible.
  BackOverride::Take(this, &DiscountOfferPanel::Hide);
  HomeOffer::TellShown();
  if (theme < 0 || theme >= std::ssize(Themes)) return;
  HeaderImage->SetSprite(Themes[theme].Header);
  SecondImage->SetSprite(Themes[theme].Second);
  for (int i = 0; i < std::ssize(ThemedImages); ++i) ThemedImages[i]->SetSprite(At(Themes[theme].Others, i));
}

// Each way of closing ends here, whether by the Close button, the back action or a parent that is
// switched off, so the menu is told in one place.
void DiscountOfferPanel::OnDisable() { HomeOffer::TellHidden(); }

Ref<DiscountOfferSlot> DiscountOfferSlot::Build(GameObject& parent, GameObject& popups) {
  return Ui::Add<DiscountOfferSlot>(parent, "DiscountOffer", [&](DiscountOfferSlot& slot) {
    GameObject& object = *slot.GetGameObject();
    // The click on Mark is sent as an entity event, and ShowDiscount finds the slot by this
    // entity.
    Ui::OwnEntity(object);
    const HomeOffer card = HomeOffer::Add(object, "Mark", "special");
    slot.Mark = card.Frame;
    SendOnClick<DiscountOfferShowDiscountEvent>(*slot.Mark);
    slot.Percent = slot.Mark->AddComponent<LocalizedNumberLabel>();
    slot.Percent->Text = card.Title;
    slot.Percent->Caption = {"store.discount"};
    slot.Countdown = slot.Mark->AddComponent<OfferCountdown>();
    slot.Countdown->Text = card.Time;
    slot.Panel = BuildDiscountPanel(popups);
  });
}

void DiscountOfferSlot::OnDisable() {
  // Either object may already be gone when the slot is switched off, hence the checks.
  if (Panel) Panel->Hide();
  if (Mark) Mark->SetActive(false);
}

REGISTER(DiscountThemeComponent);

}  // namespace game
