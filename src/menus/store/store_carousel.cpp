/*
 * Keeps the cards of the store's carousel in step with the entities behind them, and builds that
 * carousel for the featured page. When the carousel appears, `Fill` reads everything that exists
 * at that moment; later events then change single cards. Cards for new items, packs and offers
 * pass through an event delayed by 0, while removals act at once on the entity they are given. The
 * handlers find the carousel as a joined node, so the entity made by the builder is what connects
 * the two halves. The builder also sets the templates whose components the system later fills.
 */
#include "menus/store/store_carousel.h"

#include "menus/navigation/store_tabs.h"
#include "menus/store/card_frame.h"
#include "menus/store/offers/offer_components.h"
#include "menus/store/paged_item_carousel.h"
#include "menus/store/store_cards.h"
#include "menus/store/store_panels_system.h"
#include "menus/store/store_screen.h"
#include "model/items/item_components.h"
#include "model/user/current_user.h"
#include "ui/looks/ui_surface.h"

namespace game {

namespace {

// `AddItem`, `AddPacks` and `AddBundleItem` all listen for this event. The node type each of them
// takes decides which one handles the entity.
struct CardDueEvent : EcsEvent {};
struct CarouselDueEvent : EcsEvent {};

/// Updates the cards of the first page when special offers and items on sale change.
class StoreCarouselSystem : public StorePanelsSystem {
 public:
  using CarouselNode = NodeWith<PagedItemCarousel>;
  using ItemNode = NodeWith<ItemSaleComponent>;
  using PacksNode = NodeWith<ItemPacksComponent>;
  using KeyNode = NodeWith<StoreExtraComponent>;
  // `AddOffer` reads the price without a check, so `OfferPrice` must stay among these requirements
  // for the offers that handlers pass to it.
  struct OfferNode : Node {
    Has<SpecialOfferMarker> Special;
    Has<OfferPrice> Price;
    Has<OfferDescription> Description;
    Has<OfferEndTime> End;
    Has<OfferBadgeNumber> Order;
    Has<OfferBadges> Badges;
  };

  struct PromotionNode : UserNode {
    Has<OfferQuantity> Promotion;
  };

  StoreCarouselSystem() {
    On<&StoreCarouselSystem::Fill>();
    On<&StoreCarouselSystem::ClearItems>();
    On<&StoreCarouselSystem::Await>();
    On<&StoreCarouselSystem::AwaitGoods>();
    On<&StoreCarouselSystem::AddItem>();
    On<&StoreCarouselSystem::AddPacks>();
    On<&StoreCarouselSystem::RemovePacks>();
    On<&StoreCarouselSystem::AddBundleItem>();
    On<&StoreCarouselSystem::ShowNewPrice>();
    On<&StoreCarouselSystem::AddDiscount>();
    On<&StoreCarouselSystem::ReplaceDiscount>();
    On<&StoreCarouselSystem::RemoveDiscount>();
    On<&StoreCarouselSystem::AwaitLayout>();
    On<&StoreCarouselSystem::LayOut>();
    On<&StoreCarouselSystem::RemoveItem>();
    On<&StoreCarouselSystem::ShowExtra>();
    On<&StoreCarouselSystem::HideExtra>();
  }

  // The promotion is optional here, so that a user without one still gets a filled carousel.
  // Anything that changed before the carousel appeared is picked up by this method, not by the
  // event handlers.
  void Fill(ComponentAddedEvent&, CarouselNode& shown, All<NodeList<ItemNode>> items, All<NodeList<PacksNode>> packs,
            All<NodeList<OfferNode>> offers, All<NodeList<KeyNode>> extras, All<Optional<PromotionNode>> user) {
    PagedItemCarousel& carousel = *shown.Its;
    BindPopup(carousel);
    for (ItemNode& item : items) carousel.AddEntity(*item.Entity);
    for (PacksNode& item : packs) AddLargestPack(item, carousel);
    for (OfferNode& offer : offers) AddOffer(*offer.Entity, carousel);
    // `PriceFactor` is the part of the price that remains: a factor of 0.8 gives 1 - 0.8, a
    // discount of 0.2.
    if (user && user->Promotion->IsReduced()) carousel.AddDiscount(1 - user->Promotion->PriceFactor);
    extras.empty() ? carousel.HideExtraItem() : carousel.ShowExtraItem(extras[0].Its->Key);
  }

  // Undoes `Fill`. The ids are emptied along with the cards, so that the next `Fill` starts from
  // nothing.
  void ClearItems(ComponentRemovedEvent&, CarouselNode& shown) {
    if (!shown.Its->Content) return;  // the menu was destroyed
    shown.Its->ClosePopupUnlessWaiting();
    shown.Its->Clear();
    shown.Its->ClearIds();
  }

  /// Adds the card later, when all components of the item or offer have arrived.
  void Await(ComponentAddedEvent&, AnyOf<ItemNode, PacksNode, OfferNode> subject, All<CarouselNode>) {
    NewEventOfType<CardDueEvent>().AttachNode(subject).ScheduleDelayed(0);
  }
  // The goods or the bundle mark may come or go after the card was made, and `AddOffer` then has
  // to choose the template and the lines again. The delay matters for a removal too: during that
  // event the component can still be found on the offer.
  void AwaitGoods(AnyOf<ComponentAddedEvent, ComponentRemovedEvent>,
                  AnyOf<NodeWith<BundleComponent>, NodeWith<OfferItemCounts>> offer, All<CarouselNode>) {
    NewEventOfType<CardDueEvent>().AttachNode(offer).ScheduleDelayed(0);
  }
  void AddItem(CardDueEvent&, ItemNode& item, All<CarouselNode> shown) { shown->Its->AddEntity(*item.Entity); }
  void AddPacks(CardDueEvent&, PacksNode& item, All<CarouselNode> shown) {
    // `AddLargestPack` adds a card without looking for an earlier one, so the old card goes first.
    // Otherwise a second event for the same item would leave two cards. If the item has no prices
    // left, it ends up with no card.
    shown->Its->RemoveData(*item.Entity);
    AddLargestPack(item, *shown->Its);
  }
  void RemovePacks(ComponentRemovedEvent&, PacksNode& item, All<CarouselNode> shown) {
    shown->Its->RemoveData(*item.Entity);
  }
  // Changed terms need no delay, because the components are already in place. `AddOffer` writes
  // the price of a bundle as plain text, so it must run again to show a new one.
  void AddBundleItem(AnyOf<CardDueEvent, SaleTermsChangedEvent>, OfferNode& offer, All<CarouselNode> shown) {
    AddOffer(*offer.Entity, *shown->Its);
  }
  void ShowNewPrice(SaleTermsChangedEvent&, ItemNode& item, All<CarouselNode> shown) {
    shown->Its->Redraw(*item.Entity);
  }

  void AddDiscount(ComponentAddedEvent&, PromotionNode& user, All<CarouselNode> shown) {
    if (user.Promotion->IsReduced()) shown->Its->AddDiscount(1 - user.Promotion->PriceFactor);
  }
  // The old discount is removed first in either case. If the changed promotion no longer reduces
  // the price, the carousel is left without a discount.
  void ReplaceDiscount(PromotionChangedEvent&, PromotionNode& user, All<CarouselNode> shown) {
    shown->Its->RemoveDiscount();
    if (user.Promotion->IsReduced()) shown->Its->AddDiscount(1 - user.Promotion->PriceFactor);
  }
  void RemoveDiscount(ComponentRemovedEvent&, PromotionNode&, All<CarouselNode> shown) { shown->Its->RemoveDiscount(); }

  /// Updates the cards when the player's items change, because owned items are no longer for sale.
  void AwaitLayout(AnyOf<ComponentAddedEvent, ComponentRemovedEvent>, NodeWith<OwnedMarker>&, All<CarouselNode> shown) {
    NewEventOfType<CarouselDueEvent>().AttachNode(*shown).ScheduleDelayed(0);
  }
  void LayOut(CarouselDueEvent&, CarouselNode& shown) { shown.Its->Relayout(); }

  // Packs are not handled here: they were added as data and not as entities, so `RemovePacks`
  // takes them out by another call.
  void RemoveItem(ComponentRemovedEvent&, AnyOf<ItemNode, OfferNode> goods, All<CarouselNode> shown) {
    shown->Its->RemoveEntity(*goods.Entity);
  }

  void ShowExtra(ComponentAddedEvent&, KeyNode& extra, All<CarouselNode> shown) {
    shown->Its->ShowExtraItem(extra.Its->Key);
  }
  void HideExtra(ComponentRemovedEvent&, KeyNode& gone, All<CarouselNode> shown, All<NodeList<KeyNode>> extras) {
    shown->Its->HideExtraItem();
    for (KeyNode& extra : extras) {
      // The extra that is going away is still in the list during its removal event. Without this
      // comparison its card would be shown again at once.
      if (extra.Entity != gone.Entity) shown->Its->ShowExtraItem(extra.Its->Key);
    }
  }

 private:
  PanelList Panels() const override { return ShownPanels<PagedItemCarousel>(); }

  static void AddLargestPack(const PacksNode& item, PagedItemCarousel& carousel) {
    const OrderedMap<std::int32_t, std::int32_t>& prices = item.Its->Prices;
    if (prices.empty()) return;
    // The keys are pack sizes in rising order, so the last one is the largest. Prices of {1: 10,
    // 5: 45, 20: 160} give a card with quantity 20 and price 160.
    const std::int32_t size = prices.Keys().back();
    carousel.AddData({.Item = item.Entity->Share(), .Quantity = size, .Price = prices.At(size)});
  }

  // Creates or updates the card of an offer. Just the card of a bundle is filled by hand here; for
  // other offers the work ends with `SetItem`. A bundle whose `OfferItemCounts` has not arrived
  // gets an empty list under its title, and `AwaitGoods` brings it back here when the counts come.
  static void AddOffer(IEntity& offer, PagedItemCarousel& carousel) {
    const auto* bundle = offer.TryGetComponentOf<BundleComponent>();
    const Ref<EntityBoundView> card = carousel.SetItem(offer, bundle ? carousel.BundleTemplate : nullptr);
    const auto* goods = offer.TryGetComponentOf<OfferItemCounts>();
    if (!bundle) return;
    card->GetComponent<CaptionedStatList>()->Fill(CaptionedStatList::LinesOf(goods ? *goods : OfferItemCounts()),
                                                  bundle->Count);
    card->GetComponent<ItemInfoView>()->DetailText->SetContent(
        OfferRules::PriceText(OfferRules::ShownPrice(offer), offer.GetComponentOf<OfferPrice>().Currency));
  }
};
INSTALL("StoreInstaller.Install", 12, StoreCarouselSystem);

/// Builds a card that opens another page of the store.
Ref<GameObject> PageCard(StoreTab tab, std::string_view icon) {
  // One name feeds the object name and both text keys: "Money" gives "MoneyCard", "store.tabMoney"
  // and "store.aboutMoney". Renaming a page therefore changes its texts and its key in `PageCards`
  // as well.
  const std::string name = ToText(tab);
  return Ui::Prefab<EntityBoundView>(
             name + "Card",
             [&](EntityBoundView&, GameObject& root) {
               CardFrame::Add(root);
               CardFrame::ShowPicture(*CardFrame::AddPicture(CardFrame::AddField(root)), icon);
               GameObject& words = CardFrame::AddWords(root);
               Ui::Heading(words, "Title", "store.tab" + name);
               Ui::Label(words, "Text", "store.about" + name)->SetColor(UiSurface::QuietText);
               // The place of the price holds a fixed caption, since a page has no price.
               CardFrame::AddPrice(CardFrame::AddTag(words), "Look")->GetGameObject()->AddComponent<Caption>()->Key = {
                   "offerLook"};
               root.AddComponent<StoreTabButton>()->Tab = tab;
             })
      ->GetGameObject();
}

/// Returns a card for each page. The server's keys for the cards are the names of the pages.
std::vector<KeyedPrefab> PageCards() {
  std::vector<KeyedPrefab> cards;
  for (auto [tab, icon] : {std::pair{StoreTab::VariantContainers, "crate"},
                           {StoreTab::Containers, "crate"},
                           {StoreTab::Money, "gem"},
                           {StoreTab::Exchange, "coin"}})
    cards.push_back({ToText(tab), PageCard(tab, icon)});
  return cards;
}

void BuildFeatured(MenuScene& scene) { BuildStoreCarousel(StoreScreen::Page(scene, StoreTab::Featured)); }
MENU_PART(610, BuildFeatured);

}  // namespace

Ref<PagedItemCarousel> BuildStoreCarousel(GameObject& parent) {
  const Ref<GameObject> page = Ui::Child(parent, "Carousel", [](GameObject& object) {
    // `CarouselNode` is matched on this entity and `CarouselDueEvent` is attached to it, so the
    // page needs one of its own.
    Ui::OwnEntity(object);
    FeaturedPage().Cards.Place(object);
    const Ref<PagedItemCarousel> carousel = PagedItemCarousel::Build(object);
    carousel->EaseSpeed = 10;
    carousel->DefaultTemplate = carousel->OfferTemplate = StoreOfferCard::Prefab()->GetGameObject();
    carousel->EntityTemplate = ItemCountView::Prefab()->GetGameObject();
    carousel->DataTemplate = ItemTableView::Prefab()->GetGameObject();
    carousel->DiscountTemplate = DiscountLabel::Prefab()->GetGameObject();
    carousel->ExtraPrefabs = PageCards();
    // `AddOffer` looks for both a `CaptionedStatList` and an `ItemInfoView` on a card made from
    // this template, so a replacement must have both.
    carousel->BundleTemplate = CaptionedStatList::Prefab()->GetGameObject();
  });
  return page->GetComponent<PagedItemCarousel>();
}

REGISTER(BundleComponent);
REGISTER(StoreExtraComponent);

}  // namespace game
