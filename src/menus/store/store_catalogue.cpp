/*
 * Lists the store's offers in a popup window and starts the payment when a row is clicked. The
 * lists are not edited row by row: a change to an offer's components or terms schedules a refill,
 * and `Fill` then empties both lists and builds them again from the entities that exist. Selection
 * and scroll position are read before the clearing and put back afterwards. The same system turns
 * the duration of a limited offer into a deadline and requests the amount for a chosen offer. The
 * window places the list beside the payment forms, and leaving the money page closes it unless a
 * payment is waiting.
 */
#include "menus/store/store_catalogue.h"

#include "account/login/steam_session.h"
#include "framework/entities/entity_checks.h"
#include "framework/system.h"
#include "menus/items/item_text_format.h"
#include "menus/navigation/leave_hook.h"
#include "menus/navigation/store_tabs.h"
#include "menus/store/colored_amount_label.h"
#include "menus/store/offers/offer_countdown.h"
#include "menus/store/payment/payment_screens.h"
#include "menus/store/payment/purchase_popup.h"
#include "menus/store/store_cards.h"
#include "menus/store/store_options.h"
#include "menus/store/store_screen.h"
#include "model/items/item_components.h"
#include "model/user/current_user.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/linear_layout_group.h"
#include "platform/ui/scroll_rect.h"
#include "ui/building/box_layout.h"
#include "ui/building/ui_ext.h"
#include "ui/building/widget_tree.h"
#include "ui/input/entity_event_trigger.h"
#include "ui/lists/auto_scroll.h"
#include "ui/lists/selection_events.h"
#include "ui/looks/ui_surface.h"
#include "ui/popups/popup_window.h"

namespace game {

namespace {

class CatalogueRow : public ListEntityContent {
 public:
  Ref<Text> Line;
  FIELDS(ListEntityContent, Line)

 private:
  void OnEntityChanged(const std::shared_ptr<IEntity>& offer) override {
    if (offer) Line->SetContent(PurchasePopup::DescribeOffer(*offer));
  }
};

// Several changes at once may each schedule a refill. That costs time but does no harm, because
// `Fill` clears the lists before it adds anything.
struct CatalogueRefillEvent : EcsEvent {};

class StoreCatalogueSystem : public EntityLookup {
 public:
  struct ViewNode : Node {
    Has<StoreCatalogueView> View;
  };
  struct UserNode : Node {
    Has<CurrentUserComponent> User;
  };
  struct OfferNode : Node {
    Has<OfferPrice> Price;
  };
  // Lacks exactly the component that `BundleNode` requires, so no offer matches both. It is
  // therefore never listed twice, and a click starts one kind of purchase.
  struct SingleNode : OfferNode {
    Lacks<OfferContents> Plain;
    // Either component is enough, which a list of required components cannot express. `Fill` skips
    // an offer that has neither, and `StartPurchase` ignores it.
    bool IsForSale() const { return Entity->HasComponentOf<OfferAmount>() || Entity->HasComponentOf<OfferItem>(); }
  };
  // An offer with contents but without a sort order matches neither this node nor `SingleNode`, so
  // it is not listed until the order arrives.
  struct BundleNode : OfferNode {
    Has<OfferContents> Contents;
    Has<SortOrderComponent> Order;
  };
  struct LabelNode : Node {
    Has<ColoredAmountLabel> Label;
  };
  struct TimerNode : Node {
    Has<OfferTimerComponent> Timer;
  };
  struct ChosenNode : OfferNode {
    Has<OfferChosenComponent> Chosen;
  };
  struct CardNode : Node {
    Has<OfferCardView> Card;
  };

  StoreCatalogueSystem() {
    On<&StoreCatalogueSystem::Fill>();
    On<&StoreCatalogueSystem::RefillSoon>();
    On<&StoreCatalogueSystem::RefillSoonForNewTerms>();
    On<&StoreCatalogueSystem::Blink>();
    On<&StoreCatalogueSystem::ClearLists>();
    On<&StoreCatalogueSystem::DescribeOption>();
    On<&StoreCatalogueSystem::NameItems>();
    On<&StoreCatalogueSystem::ShowAmount>();
    On<&StoreCatalogueSystem::StartPurchase>();
    On<&StoreCatalogueSystem::StartBundlePurchase>();
    On<&StoreCatalogueSystem::StartTimer>();
    On<&StoreCatalogueSystem::CopyDeadline>();
    On<&StoreCatalogueSystem::RequestAmount>();
    On<&StoreCatalogueSystem::AskAgain>();
    // Late, so that `StartPurchase` and `StartBundlePurchase` have handled the click before the
    // selection is removed.
    OnLate<&StoreCatalogueSystem::KeepUnselected>();
  }

  using FillRequest =
      AnyOf<When<ComponentAddedEvent, ViewNode>, When<RefreshStoreEvent, Node>, When<CatalogueRefillEvent, ViewNode>>;
  // Runs when the catalogue appears, when the store is refreshed and after a delayed refill.
  // Reading the old state, clearing, adding and restoring must stay in this order.
  void Fill(FillRequest request, All<ViewNode> catalogue, All<NodeList<SingleNode>> offers,
            All<NodeList<BundleNode>> bundles) {
    Boxed chosen = catalogue->View->FirstList->Selected();  // selected again below for the payment screens
    if (!chosen) chosen = catalogue->View->SecondList->Selected();
    const Ref<StoreListLayout> layout = catalogue->View->FirstList->GetComponent<StoreListLayout>();
    // Must be read before `Clear`, because the position is lost once the lists are empty.
    const float offset = layout->ScrollOffset();
    Clear(*catalogue->View);
    // Cheapest first: amounts of 500, 100 and 250 are listed as 100, 250, 500.
    for (SingleNode* offer : Sorted<SingleNode>(offers, [](auto& node) { return node.Price->Amount; })) {
      if (offer->IsForSale()) catalogue->View->FirstList->Add(offer->Entity->Share());
    }
    // Bundles are not added here but by `DescribeOption`, which needs the user to write the
    // caption. It appends to the list, so the order of these events becomes the order of the rows.
    for (BundleNode* bundle : Sorted<BundleNode>(bundles, [](auto& node) { return node.Order->Order; }))
      ScheduleEventOfTypeOnNode<DescribeOptionEvent>(*bundle);
    for (const Ref<OptionListModel>& list :
         {catalogue->View->FirstList, Ref<OptionListModel>(catalogue->View->SecondList)}) {
      // The chosen offer may have disappeared in the meantime. It is selected again only in a list
      // that still contains it.
      if (list->IndexOf(chosen) >= 0) list->SetSelected(chosen);
    }
    // A catalogue that has just appeared has no earlier position to return to.
    if (!request.Is<ComponentAddedEvent>()) layout->ScrollTo(offset);
  }

  /// Fills the lists later, because a removed component still exists during this event.
  void RefillSoon(AnyOf<ComponentAddedEvent, ComponentRemovedEvent>,
                  AnyOf<NodeWith<OfferPrice>, NodeWith<OfferAmount>, NodeWith<OfferItem>, NodeWith<OfferContents>>,
                  All<ViewNode> catalogue) {
    NewEventOfType<CatalogueRefillEvent>().AttachNode(*catalogue).ScheduleDelayed(0);
  }
  // A row writes its text when it receives its offer, so new terms become visible through a
  // refill.
  void RefillSoonForNewTerms(AnyOf<OfferMultipliersChangedEvent, SaleTermsChangedEvent>, OfferNode&,
                             All<ViewNode> catalogue) {
    NewEventOfType<CatalogueRefillEvent>().AttachNode(*catalogue).ScheduleDelayed(0);
  }

  void Blink(StoreFlagsForwardEvent&, Node&, All<ViewNode> catalogue) { catalogue->View->Blink(); }

  void ClearLists(ComponentRemovedEvent&, ViewNode& catalogue) {
    // When the scene is destroyed, the component is removed after its lists are gone, and nothing
    // is left to clear.
    if (catalogue.View->FirstList) Clear(*catalogue.View);
  }

  // The caption has up to two parts: the names of the contents after "+ ", and a line about the
  // first purchase. The line break is added only between two parts, so a bundle without contents
  // doesn't start with an empty line.
  void DescribeOption(DescribeOptionEvent&, BundleNode& bundle, All<UserNode> user, All<ViewNode> catalogue) {
    const StoreCatalogueView& view = *catalogue->View;
    const std::vector<EntityId>& ids = bundle.Contents->Ids;
    std::string caption = ids.empty() ? "" : "+ " + KeyedTable::ListNames(*bundle.Entity, ids, view.NoNameText.Text());
    // Both must carry the marker: the bundle because it has the reward, the user because no
    // purchase has been made yet.
    if (bundle.Entity->HasComponentOf<FirstPurchaseMarker>() && user->Entity->HasComponentOf<FirstPurchaseMarker>()) {
      caption += (caption.empty() ? "" : "\n") + view.ExtraCaptionText.Text();
    }
    view.SecondList->AddWithLabel(bundle.Entity->Share(), caption);
  }

  // An id without an item text is left out of `Names` and gets no empty entry.
  void NameItems(KeyedTable& table) {
    for (EntityId id : table.Ids) {
      if (EntityChecks::HasAll<ItemTextComponent>(id)) table.Names[id] = ItemTextFormat::FullName(GetEntityById(id));
    }
  }

  // Ends the waiting state that `AskForAmount` has set on the label.
  void ShowAmount(OfferAmountEvent& event, UserNode&, All<LabelNode> label) { label->Label->SetValue(event.Amount); }

  // Without Steam the payment forms open. With Steam the server is told that the player pays in
  // the client, which requires a ticket. The choice is reported on the user afterwards, but not
  // for an offer that isn't for sale.
  void StartPurchase(RowSelectedEvent&, SingleNode& offer, All<ViewNode> catalogue, All<UserNode> user) {
    if (!offer.IsForSale()) return;
    if (!SteamManager::Initialized()) {
      OpenPayment(offer);
    } else if (!SteamTicketBehaviour::TicketText().empty()) {
      ScheduleEventOfTypeOnNode<ClientPurchaseEvent>(offer);
    }
    ScheduleEvent(StoreActionEvent(StoreAction::OfferChosen, offer.Entity->Id(), 0, catalogue->View->Name()),
                  *user->Entity);
  }

  // Bundles go through the payment forms even when Steam is running.
  void StartBundlePurchase(RowSelectedEvent&, BundleNode& offer, All<ViewNode> catalogue, All<UserNode> user) {
    OpenPayment(offer);
    ScheduleEvent(StoreActionEvent(StoreAction::OtherOfferChosen, offer.Entity->Id(), 0, catalogue->View->Name()),
                  *user->Entity);
  }

  // Stores a point in time and not the remaining seconds, so the offer can be shown at any later
  // moment. With a duration of 3600, an offer that arrives at 12:00 ends at 13:00. A deadline left
  // from before is removed first, so that the time starts anew.
  void StartTimer(ComponentAddedEvent&, TimerNode& offer) {
    offer.Entity->RemoveComponentIfPresent<Deadline>();
    offer.Entity->AddComponentOf<Deadline>(
        [&](Deadline& end) { end.Time = GameTime::Now().AddSeconds(offer.Timer->Duration); });
  }

  // The countdown gets what is left now: if the deadline is 13:00 and the card appears at 12:20,
  // it runs for 40 minutes. Without a deadline the text is hidden and the countdown stopped, so
  // that no earlier one keeps running on the card.
  void CopyDeadline(ComponentAddedEvent&, CardNode& card, All<ChosenNode> offer) {
    const auto* end = offer->Entity->TryGetComponentOf<Deadline>();
    OfferCountdown& countdown = *card.Card->GetComponent<OfferCountdown>();
    UiExt::SetActive(*countdown.Text, end != nullptr);
    end ? countdown.Start(end->Time - GameTime::Now()) : countdown.Stop();
  }

  /// Tells the server that the player sees the offer. The server then sends the amount.
  void RequestAmount(ComponentAddedEvent&, LabelNode& label, All<UserNode> user, All<ChosenNode> offer) {
    AskForAmount(label, *user, *offer);
  }
  // The amount on the label belongs to the old terms, so it has to be requested again. Changes to
  // offers that aren't chosen don't matter here.
  void AskAgain(AnyOf<SaleTermsChangedEvent, OfferMultipliersChangedEvent>, ChosenNode& offer, All<LabelNode> label,
                All<UserNode> user) {
    AskForAmount(*label, *user, offer);
  }

  /// Clears the selection of a row, because a click opens the payment at once.
  void KeepUnselected(RowSelectedEvent&, OfferNode& offer, All<ViewNode>) {
    offer.Entity->RemoveComponentIfPresent<ListSelectedComponent>();
  }

 private:
  void AskForAmount(const LabelNode& label, const UserNode& user, const ChosenNode& offer) {
    // Set before the event is scheduled. In the reverse order the waiting state could cover an
    // amount that has already come.
    label.Label->SetWaiting();
    NewEventOfType<OfferNoticeShownEvent>().AttachNode(user).AttachNode(offer).Schedule();
  }

  static void Clear(const StoreCatalogueView& view) {
    // Detaches the rows before the lists are emptied. A row that later gets the same offer then
    // sees a new entity and describes it again, with its current terms.
    for (const Ref<CatalogueRow>& row : view.GetComponentsInChildren<CatalogueRow>(true)) row->Entity = nullptr;
    view.SecondList->Clear();
    view.FirstList->Clear();
  }

  // Sorts pointers into `nodes`, so the result must not be used after that list is gone.
  template <class N, class Key>
  static std::vector<N*> Sorted(const NodeList<N>& nodes, Key keyOf) {
    std::vector<N*> sorted;
    for (N& node : nodes) sorted.push_back(&node);
    SafeSort(sorted, [&](N* a, N* b) { return keyOf(*a) < keyOf(*b); });
    return sorted;
  }

  void OpenPayment(const Node& offer) {
    OpenPaymentEvent open;
    open.Bind(offer.Entity->Share(), false);
    ScheduleEventOnNode(open, offer);
  }
};
INSTALL("StoreInstaller.Install", 2, StoreCatalogueSystem);

class CatalogueWindow : public PopupBase {
 public:
  FIELDS(PopupBase)
  /// Keeps the window open during a payment, to show the result.
  void CloseUnlessWaiting() {
    const auto payment = GetComponentInChildren<PaymentScreens>();
    if (payment && !payment->IsWaiting()) Close();
  }
};

void BuildCatalogueWindow(MenuScene& scene) {
  const auto popup =
      AddPopupWindow<CatalogueWindow>(*scene.Popups, "AllOffers", {1240, 680}, [](auto& frame, GameObject& window) {
        BoxLayout::KeepHeight(*Ui::Title(window, "Title", "store.allOffers")->GetGameObject(), 40);
        Ui::Row(window, "Halves", [](GameObject& halves) {
          halves.GetComponent<HorizontalLayoutGroup>()->SetSpacing(Gap::Groups);
          StoreCatalogueView::Build(*Ui::Child(halves, "List"));
          PaymentScreens::Build(*Ui::Child(halves, "Forms"));
        });
        Ui::Row(window, "Footer", [&](GameObject& footer) {
          BoxLayout::Line(footer);
          BoxLayout::KeepHeight(footer, 48);
          Ui::Label(footer, "RegionCaption", "store.region");
          const Ref<RegionNameLabel> region = RegionNameLabel::Build(footer);
          // The two buttons keep a width of 200 each, and the name of the region takes what
          // remains of the line.
          BoxLayout::TakeRest(*region->GetGameObject());
          for (const Ref<Button>& button :
               {EntityEvents::AddButton<StoreFlagsForwardEvent>(footer, "Refresh", "store.refresh"),
                Ui::Action(footer, "Close", "store.close", Ref<PopupBase>(&frame), &PopupBase::Close)})
            BoxLayout::KeepWidth(*button->GetGameObject(), 200);
        });
      });
  const Ref<Button> open = Ui::Action(StoreScreen::Page(scene, StoreTab::Money), "OpenCatalogue", "store.allOffers",
                                      popup, &PopupBase::Show, std::vector<Ref<Animator>>());
  // The window belongs to the scene's popups and not to the page, so leaving the page would not
  // hide it. The hook sits on the button because the button is part of the page.
  open->GetGameObject()->AddComponent<LeaveHook>()->Left.Wire(popup, &CatalogueWindow::CloseUnlessWaiting);
  MoneyPage().CatalogueButton.Place(*open->GetGameObject());
}
MENU_PART(615, BuildCatalogueWindow);

}  // namespace

Ref<StoreCatalogueView> StoreCatalogueView::Build(GameObject& parent) {
  return Ui::Add<StoreCatalogueView>(parent, "Catalogue", [](StoreCatalogueView& view) {
    GameObject& object = *view.GetGameObject();
    Ui::OwnEntity(object);
    // Both lists, the layout and the canvas group belong on this one object: `Fill` finds the
    // layout, and `Blink` the group, through `FirstList`. Moving one of them elsewhere breaks
    // those lookups.
    GameObject& content = *WidgetTree::BuildScrollView(object)->Content->GetGameObject();
    object.AddComponent<ScrollToTop>();
    content.AddComponent<CanvasGroup>();
    view.FirstList = content.AddComponent<OptionListModel>();
    view.SecondList = content.AddComponent<LabeledOptionListModel>();
    const Ref<Transform> row = Ui::Prefab<CatalogueRow>("CatalogueRow", [](CatalogueRow& line, GameObject& root) {
                                 line.Line = Ui::Label(root, "Line");
                                 Ui::Inset(*line.Line->GetGameObject(), Gap::Inside, Gap::Inside);
                               })->GetTransform();
    const Ref<StoreListLayout> layout = content.AddComponent<StoreListLayout>();
    // The caption ignores the pointer, so that it doesn't intercept input meant for what lies
    // beneath it.
    layout->CaptionPrefab =
        Ui::Prefab<Text>("CatalogueCaption", [](Text& caption, GameObject&) { caption.RaycastTarget = false; });
    layout->RowPrefab = VirtualListRow::Prefab();
    // Both kinds share one row prefab and the height 64; they differ in the list that supplies
    // them.
    layout->Kinds = {{row, 64, view.FirstList}, {row, 64, view.SecondList}};
    layout->Viewport = object.GetComponent<RectTransform>();
  });
}

void StoreCatalogueView::Blink() {
  // Makes the lists transparent for 0.2 seconds without deactivating them, so rows and scroll
  // position stay as they are.
  FirstList->GetComponent<CanvasGroup>()->Alpha = 0;
  InvokeAfter(0.2f, &StoreCatalogueView::ShowLists);
}
void StoreCatalogueView::ShowLists() { FirstList->GetComponent<CanvasGroup>()->Alpha = 1; }

REGISTER(FirstPurchaseMarker);
REGISTER(OfferTimerComponent);
REGISTER(ClientPurchaseEvent);

}  // namespace game
