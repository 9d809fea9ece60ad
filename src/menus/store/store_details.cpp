#include "menus/store/store_details.h"

#include "account/current_user.h"
#include "app/menu_scene.h"
#include "framework/extras/entity_checks.h"
#include "menus/items/item_components.h"
#include "menus/items/item_events.h"
#include "menus/panels/entity_event_trigger.h"
#include "menus/store/purchase_popup.h"
#include "menus/store/purchase_results.h"
#include "menus/store/store_cards.h"
#include "platform/ui/image.h"
#include "ui/core/component_util.h"
#include "ui/core/screen_events.h"
#include "ui/widgets/selection_events.h"

namespace game {

namespace {

/// Sells from the details of an item.
class StorePanelSystem : public PurchaseResultSystem {
 public:
  using DetailsNode = PanelNode<StoreDetailsView>;
  struct PlainItemNode : Node {
    Lacks<OfferReference> NotForMoney;
  };

  StorePanelSystem() {
    On<&StorePanelSystem::ShowOfferContents<RowSelectedEvent>>();
    On<&StorePanelSystem::ShowOfferContents<ItemSelectedEvent>>();
    On<&StorePanelSystem::OpenPurchase>();
    On<&StorePanelSystem::ShowGrantedItem>();
    On<&StorePanelSystem::DetachPanel<ComponentRemovedEvent, DetailsNode>>();
    On<&StorePanelSystem::DetachPanel<ScreenEvent, Node>>();
    On<&StorePanelSystem::DetachPanel<RowSelectedEvent, PlainItemNode>>();
    On<&StorePanelSystem::DetachPanel<ItemSelectedEvent, PlainItemNode>>();
  }

  template <class E>
  void ShowOfferContents(E&, PanelNode<OfferReference>& item, All<DetailsNode> details) {
    IEntity& offer = GetEntityById(item.Panel->Offer);
    const auto& texts = offer.GetComponentOf<OfferDescription>();
    const auto& price = offer.GetComponentOf<OfferPrice>();
    const auto* level = offer.TryGetComponentOf<LevelComponent>();
    details->Panel->Frame->SetActive(true);
    details->Panel->BuyButton->SetActive(true);
    ItemStatsPanel& stats = *details->Panel->Stats;
    stats.ShowList(texts.Title, texts.Text, CaptionedStatList::LinesOf(offer.GetComponentOf<OfferItemCounts>()));
    stats.ShowChart(0, price.Amount, level ? level->Level : 0, price.Currency);
    stats.PlayTrigger();
    details->Panel->Offer = offer.Share();
    BindPopup(*ComponentUtil::GetOrAdd<PlainStorePanel>(stats.GetGameObject()));
  }

  void OpenPurchase(StorePanelOpenPurchaseEvent&, DetailsNode& details) {
    if (const auto panel = PanelOf(details)) panel->OpenPurchase(*details.Panel->Offer);
  }

  void ShowGrantedItem(PurchaseDoneEvent&, UserNode&, All<DetailsNode> details) {
    const Ref<StorePanelBase> panel = PanelOf(*details);
    if (!panel || !panel->Popup || panel->Popup->Offer != details->Panel->Offer) return;
    const auto& counts = details->Panel->Offer->GetComponentOf<OfferItemCounts>().Counts;
    if (counts.empty()) return;
    const auto& [id, count] = *counts.begin();
    const Ref<ItemStatsPanel> stats = details->Panel->Stats;
    if (EntityChecks::HasAll<ItemTextComponent>(id))
      stats->ShowEntity(id, static_cast<std::int32_t>(count), [stats] { stats->HideAll(); });
  }

  template <class E, class N>
  void DetachPanel(E&, N&, All<DetailsNode> details) {
    if (!details->Panel->Frame) return;  // its scene is gone
    details->Panel->Frame->SetActive(false);
    details->Panel->BuyButton->SetActive(false);
    const Ref<StorePanelBase> panel = PanelOf(*details);
    if (!panel) return;
    panel->ClosePopup();
    Object::DestroyImmediate(panel);
  }

 private:
  static Ref<StorePanelBase> PanelOf(const DetailsNode& details) {
    return details.Panel->Stats ? details.Panel->Stats->GetComponent<StorePanelBase>() : nullptr;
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

/// Looks after the panels that other screens bring along, with an entity of their own.
class StorePanelsBroadcastSystem : public PurchaseResultSystem {
 public:
  StorePanelsBroadcastSystem() {
    On<&StorePanelsBroadcastSystem::AddMethods<OfferStorePanel>>();
    On<&StorePanelsBroadcastSystem::AddMethods<PlainStorePanel>>();
    On<&StorePanelsBroadcastSystem::Reset<OfferStorePanel>>();
    On<&StorePanelsBroadcastSystem::Reset<PlainStorePanel>>();
    On<&StorePanelsBroadcastSystem::OpenPurchase>();
  }

  template <class P>
  void AddMethods(ComponentAddedEvent&, PanelNode<P>& shown) {
    BindPopup(*shown.Panel);
  }
  template <class P>
  void Reset(ComponentRemovedEvent&, PanelNode<P>& shown) {
    shown.Panel->Reset();
  }
  void OpenPurchase(StorePanelOpenPurchaseEvent&, PanelNode<OfferStorePanel>& shown) {
    if (!shown.Panel->Offer) ThrowNullReference("offer");
    shown.Panel->OpenPurchase(*shown.Panel->Offer);
  }

 private:
  PanelList Panels() const override { return ShownPanels<OfferStorePanel, PlainStorePanel>(); }
};
INSTALL("StoreInstaller.Install", 15, StorePanelsBroadcastSystem);

void BuildDetails(MenuScene& scene) { StoreDetailsView::Build(*scene.Panels); }
MENU_PART(600, BuildDetails);

}  // namespace

Ref<StoreDetailsView> StoreDetailsView::Build(GameObject& parent) {
  return Ui::Add<StoreDetailsView>(parent, "ItemOffer", [](StoreDetailsView& view) {
    Ui::Place(*view.GetGameObject(), {1, 0.5f}, {-220, -60}, {400, 500});
    Ui::OwnEntity(*view.GetGameObject());
    view.Frame = Ui::Column(*view.GetGameObject(), "Details", [&](GameObject& frame) {
      frame.SetActive(false);
      frame.AddComponent<Image>();
      view.Stats = ItemStatsPanel::Build(*Ui::Child(frame, "Stats"));
      view.Stats->Frame = Ref<GameObject>(&frame);
      view.BuyButton = EntityEvents::AddButton<StorePanelOpenPurchaseEvent>(frame, "Buy", "store.buy")->GetGameObject();
      view.BuyButton->SetActive(false);
    });
  });
}

}  // namespace game
