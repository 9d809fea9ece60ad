/*
 * Offers a selected item for money in a side panel and takes the offer away when it no longer
 * applies. Selecting an item stores the item and its offer in the view and attaches a store panel
 * component to the stats object; later handlers compare against these before they act. After a
 * purchase the received item is shown first, and the panel disappears when the player closes it.
 * `Hide` also closes the purchase popup unless it is waiting, whereas `Withdraw` leaves it open. A
 * second system serves store panels that have their own entities.
 */
#include "menus/store/store_details.h"

#include "framework/entities/entity_checks.h"
#include "framework/nodes/part_of.h"
#include "menus/items/item_collections.h"
#include "menus/items/item_model_provider.h"
#include "menus/items/item_text_format.h"
#include "menus/navigation/leave_hook.h"
#include "menus/store/offers/offer_panel.h"
#include "menus/store/payment/payment_screens.h"
#include "menus/store/store_cards.h"
#include "menus/store/store_panels_system.h"
#include "model/items/item_components.h"
#include "model/items/item_events.h"
#include "model/user/current_user.h"
#include "ui/building/box_layout.h"
#include "ui/building/component_util.h"
#include "ui/input/entity_event_trigger.h"
#include "ui/lists/selection_events.h"
#include "ui/looks/ui_surface.h"
#include "ui/menu/menu_scene.h"
#include "ui/menu/screen_events.h"
#include "ui/menu/screen_state.h"
#include "ui/popups/popup_window.h"

namespace game {

namespace {

class StorePanelSystem : public StorePanelsSystem {
 public:
  using DetailsNode = NodeWith<StoreDetailsView>;
  // The counterpart of the node in `ShowOfferContents`: a selected item either shows its offer or,
  // if it has no reference, hides the panel through `DetachPanel`.
  struct PlainItemNode : Node {
    Lacks<OfferReference> NotForMoney;
  };

  StorePanelSystem() {
    On<&StorePanelSystem::ShowOfferContents>();
    On<&StorePanelSystem::ShowNewTerms>();
    On<&StorePanelSystem::OpenPurchase>();
    On<&StorePanelSystem::ShowGrantedItem>();
    On<&StorePanelSystem::LoseOffer>();
    On<&StorePanelSystem::LoseReference>();
    OnLate<&StorePanelSystem::LoseToOwner>();  // late, so that the item's model is up to date
    OnLate<&StorePanelSystem::EndPayment>();   // after `ShowGrantedItem`
    On<&StorePanelSystem::DetachPanel>();
  }

  void ShowOfferContents(AnyOf<RowSelectedEvent, ItemSelectedEvent>, NodeWith<OfferReference>& item,
                         All<DetailsNode> details) {
    if (!NodesOfType<NodeWith<ShownItemLink>>().empty()) return;  // another panel in front already sells the item
    // The reference is only an id, so the offer's entity may be absent and has to be checked
    // before it is fetched.
    if (!HasEntity(item.Its->Offer))
      return Logger->Format(LogLevel::Warn, "The selected item has the unknown offer {0}", item.Its->Offer);
    // The panel may still show the item selected before, so it is hidden and not just left alone.
    if (IsSettled(*item.Entity)) return details->Its->Hide();
    IEntity& offer = GetEntityById(item.Its->Offer);
    // `Fill` reads the price without a check, so an offer without one must not get that far.
    if (!offer.HasComponentOf<OfferPrice>())
      return Logger->Format(LogLevel::Warn, "Offer {0} is not shown: it has no price", offer.Id());
    // Also brings back the button and the caption, which `ShowGrantedItem` may have hidden.
    details->Its->SetShown(true);
    ItemStatsPanel& stats = *details->Its->Stats;
    Fill(stats, offer);
    stats.PlayTrigger();
    details->Its->Item = item.Entity->Share();
    details->Its->Offer = offer.Share();
    // Going straight from one item to another finds the component of the first still attached, so
    // it is reused and not added twice.
    BindPopup(*ComponentUtil::GetOrAdd<PlainStorePanel>(stats.GetGameObject()));
  }

  void ShowNewTerms(AnyOf<SaleTermsChangedEvent, OfferMultipliersChangedEvent>, NodeWith<OfferPrice>& offer,
                    All<DetailsNode> details) {
    // The button is hidden while a received item is on display. Filling the panel then would
    // replace that item with the offer.
    if (details->Its->Offer.get() == offer.Entity && details->Its->BuyButton->ActiveSelf())
      Fill(*details->Its->Stats, *offer.Entity);
  }

  // A panel component is attached after `Offer` is set and destroyed whenever `Offer` is cleared,
  // so finding one means that there is an offer to buy.
  void OpenPurchase(StorePanelOpenPurchaseEvent&, DetailsNode& details) {
    if (const auto panel = PanelOf(details)) panel->OpenPurchase(*details.Its->Offer);
  }

  // Acts only if the panel is open and the payment was for the offer it shows. A purchase made
  // elsewhere leaves the panel unchanged.
  void ShowGrantedItem(PurchaseDoneEvent&, UserNode&, All<DetailsNode> details) {
    const std::shared_ptr<IEntity> offer = details->Its->Offer;
    if (!PanelOf(*details) || !offer || offer->Id() != PaymentScreens::PaidOffer()) return;
    const auto* goods = offer->TryGetComponentOf<OfferItemCounts>();
    if (!goods || goods->Counts.empty()) return;
    // Shows just the first entry, even if the offer contains several items.
    const auto& [id, count] = *goods->Counts.begin();
    if (EntityChecks::HasAll<ItemTextComponent>(id)) {
      details->Its->SetForSale(false);  // until the player has seen the item
      // The callback runs after this handler has returned, so it keeps its own `Ref` to the view
      // and not the node.
      details->Its->Stats->ShowEntity(id, static_cast<std::int32_t>(count),
                                      [view = Ref<StoreDetailsView>(&*details->Its)] { CloseReceived(*view); });
    }
  }

  // Any offer can lose its price, so the entity is compared with the one on display.
  void LoseOffer(ComponentRemovedEvent&, NodeWith<OfferPrice>& offer, All<DetailsNode> details) {
    if (details->Its->Offer.get() == offer.Entity) Withdraw(*details->Its);
  }
  void LoseReference(ComponentRemovedEvent&, NodeWith<OfferReference>& item, All<DetailsNode> details) {
    if (details->Its->Offer && details->Its->Item.get() == item.Entity) Withdraw(*details->Its);
  }
  /// Hides the offer when the player gets its item. During a payment for the offer, `EndPayment` does so.
  void LoseToOwner(ComponentAddedEvent&, OwnedItemNode&, All<DetailsNode> details) {
    if (details->Its->Offer && details->Its->Offer->Id() != PaymentScreens::PaidOffer()) WithdrawIfOwned(*details->Its);
  }
  // If `ShowGrantedItem` has put the item on display, `Withdraw` does nothing and the player
  // closes the panel. Otherwise an offer for an item that is now owned disappears here.
  void EndPayment(PaymentEnd, UserNode&, All<DetailsNode> details) { WithdrawIfOwned(*details->Its); }

  void DetachPanel(AnyOf<When<ComponentRemovedEvent, DetailsNode>, When<ScreenEvent, Node>,
                         When<RowSelectedEvent, PlainItemNode>, When<ItemSelectedEvent, PlainItemNode>>,
                   All<DetailsNode> details) {
    details->Its->Hide();
  }

 private:
  /// Whether the player owns the item and cannot buy more of it.
  static bool IsSettled(const IEntity& item) {
    const auto model = ItemTextFormat::ViewModelSource ? ItemTextFormat::ViewModelSource->Find(item.Id()) : nullptr;
    return model && model->OwnedItem && !model->IsCountable();
  }

  /// Hides the offer, but leaves the purchase popup open: a running payment must show its result. Does nothing while
  /// the panel shows a purchased item, which the player closes.
  static void Withdraw(StoreDetailsView& view) {
    const bool showsPurchasedItem = view.Stats && view.Stats->EntityPanel->IsActiveAndEnabled();
    if (showsPurchasedItem) return;
    view.Offer = nullptr;
    if (!view.Stats) return;  // the scene was destroyed
    // Destroyed immediately, so that `PanelOf` no longer finds it in handlers that run right after
    // this.
    if (const auto panel = view.Stats->GetComponent<StorePanelBase>()) Object::DestroyImmediate(panel);
    view.SetShown(false);
  }
  static void WithdrawIfOwned(StoreDetailsView& view) {
    if (view.Offer && view.Item && IsSettled(*view.Item)) Withdraw(view);
  }

  /// Hides the panel after the player has seen what a purchase has brought.
  static void CloseReceived(StoreDetailsView& view) {
    // Must come first: `Withdraw` returns without effect as long as the panel of the received item
    // is active.
    view.Stats->HideAll();
    Withdraw(view);
  }

  // Just the price is required. Missing texts become empty, missing goods an empty list and a
  // missing level 0, so no values of the previous offer remain.
  static void Fill(ItemStatsPanel& stats, const IEntity& offer) {
    const auto* texts = offer.TryGetComponentOf<OfferDescription>();
    const auto* goods = offer.TryGetComponentOf<OfferItemCounts>();
    const auto* level = offer.TryGetComponentOf<LevelComponent>();
    const auto& price = PartOf<OfferPrice>(offer);
    stats.ShowList(texts ? texts->Title : "", texts ? texts->Text : "",
                   CaptionedStatList::LinesOf(goods ? *goods : OfferItemCounts()));
    stats.ShowChart(0, price.Amount, level ? level->Level : 0, price.Currency);
  }

  // Returns null while nothing is offered or after the scene was destroyed, so callers must test
  // the result.
  static Ref<StorePanelBase> PanelOf(const DetailsNode& details) {
    return details.Its->Stats ? details.Its->Stats->GetComponent<StorePanelBase>() : nullptr;
  }

  PanelList Panels() const override {
    PanelList panels;
    for (DetailsNode& details : NodesOfType<DetailsNode>()) {
      if (const auto panel = PanelOf(details)) panels.push_back(panel);
    }
    return panels;
  }
};
INSTALL("StoreInstaller.Install", 17, StorePanelSystem);

/// Gives the store panels of other screens the popup and the payment methods. These panels have their own entities.
class StorePanelsBroadcastSystem : public StorePanelsSystem {
 public:
  StorePanelsBroadcastSystem() {
    On<&StorePanelsBroadcastSystem::AddMethods>();
    On<&StorePanelsBroadcastSystem::Reset>();
    On<&StorePanelsBroadcastSystem::OpenPurchase>();
  }

  void AddMethods(ComponentAddedEvent&, AnyOf<NodeWith<OfferStorePanel>, NodeWith<PlainStorePanel>> shown) {
    shown.Visit([](auto& panel) { BindPopup(*panel.Its); });
  }
  void Reset(ComponentRemovedEvent&, AnyOf<NodeWith<OfferStorePanel>, NodeWith<PlainStorePanel>> shown) {
    shown.Visit([](auto& panel) { panel.Its->Reset(); });
  }
  // An `OfferStorePanel` holds its own offer. For the details panel, `StorePanelSystem` passes the
  // offer from the view.
  void OpenPurchase(StorePanelOpenPurchaseEvent&, NodeWith<OfferStorePanel>& shown) {
    if (!shown.Its->Offer) ThrowNullReference("offer");
    shown.Its->OpenPurchase(*shown.Its->Offer);
  }

 private:
  PanelList Panels() const override { return ShownPanels<OfferStorePanel, PlainStorePanel>(); }
};
INSTALL("StoreInstaller.Install", 15, StorePanelsBroadcastSystem);

void BuildDetails(MenuScene& scene) {
  const Ref<StoreDetailsView> view = StoreDetailsView::Build(*scene.Panels);
  // The panel lies outside these screens, so it would stay visible after the player leaves one of
  // them. The hooks hide it.
  for (ScreenState garage : {ScreenState::VehicleOverview, ScreenState::ItemCarousel, ScreenState::ItemTabs})
    scene.Screen(garage).AddComponent<LeaveHook>()->Left.Wire(view, &StoreDetailsView::Hide);
}
MENU_PART(600, BuildDetails);

}  // namespace

void StoreDetailsView::SetShown(bool shown) const {
  Frame->SetActive(shown);
  SetForSale(shown);
}

// Switches the button and caption alone. The frame stays visible, so a received item can be shown
// in it without being offered for sale.
void StoreDetailsView::SetForSale(bool forSale) const {
  for (const Ref<GameObject>& part : {BuyButton, Caption}) part->SetActive(forSale);
}

void StoreDetailsView::Hide() {
  // Cleared even if the scene is gone. `Item` may keep its old value, because the handlers that
  // use it test `Offer` first.
  Offer = nullptr;
  if (!Frame) return;  // the scene was destroyed
  SetShown(false);
  const Ref<StorePanelBase> panel = Stats->GetComponent<StorePanelBase>();
  if (!panel) return;
  // The popup is closed through the panel component, so this must happen before the component is
  // destroyed.
  panel->ClosePopupUnlessWaiting();
  Object::DestroyImmediate(panel);
}

Ref<StoreDetailsView> StoreDetailsView::Build(GameObject& parent) {
  return Ui::Add<StoreDetailsView>(parent, "ItemOffer", [](StoreDetailsView& view) {
    constexpr float width = 320, belowTabs = 144;
    view.GetComponent<RectTransform>()->SetPivot({0, 1});
    // Anchored at the top left, 144 below the upper edge. The height of 0 is no limit: the frame
    // inside fits its own content and, with its pivot at the top, grows downwards.
    Ui::Place(*view.GetGameObject(), {0, 1}, {Gap::Edge, -belowTabs}, {width, 0});
    Ui::OwnEntity(*view.GetGameObject());
    // Only this inner frame is hidden. The view's object keeps its entity, so the handlers can
    // find the view before anything is shown.
    view.Frame = Ui::Hidden(*view.GetGameObject(), "Details", [&](GameObject& frame) {
      frame.GetComponent<RectTransform>()->SetPivot({0.5f, 1});
      UiSurface::Window(frame);
      BoxLayout::Stack(frame);
      FitHeight(frame);
      view.Caption = Ui::Heading(frame, "Caption", "store.alsoForMoney")->GetGameObject();
      view.Stats = ItemStatsPanel::Build(*Ui::Child(frame, "Stats"));
      view.Stats->Frame = Ref<GameObject>(&frame);
      view.BuyButton = EntityEvents::AddButton<StorePanelOpenPurchaseEvent>(frame, "Buy", "store.buy")->GetGameObject();
      // Needs `Caption` and `BuyButton`, so it comes after both are set. It gives them the same
      // state as the hidden frame.
      view.SetForSale(false);
    });
  });
}

}  // namespace game
