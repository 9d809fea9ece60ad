#include "menus/store/store_carousel.h"

#include "account/current_user.h"
#include "menus/store/purchase_results.h"
#include "menus/store/store_cards.h"
#include "menus/store/store_screen.h"
#include "ui/widgets/paged_item_carousel.h"

namespace game {

namespace {

/// Keeps the cards of the first page in step with the special offers and the items on sale.
class StoreCarouselSystem : public PurchaseResultSystem {
 public:
  using CarouselNode = PanelNode<PagedItemCarousel>;
  using ItemNode = PanelNode<ItemSaleComponent>;
  using KeyNode = PanelNode<StoreExtraComponent>;
  struct OfferNode : Node {
    Has<SpecialOfferMarker> Special;
    Has<OfferPrice> Price;
    Has<OfferDescription> Description;
    Has<OfferEndTime> End;
    Has<OfferBadgeNumber> Order;
    Has<OfferBadges> Badges;
  };

  StoreCarouselSystem() {
    On<&StoreCarouselSystem::Fill>();
    On<&StoreCarouselSystem::ClearItems>();
    On<&StoreCarouselSystem::AddItem>();
    On<&StoreCarouselSystem::AddBundleItem>();
    On<&StoreCarouselSystem::RemoveItem<ItemNode>>();
    On<&StoreCarouselSystem::RemoveItem<OfferNode>>();
    On<&StoreCarouselSystem::ShowExtra>();
    On<&StoreCarouselSystem::HideExtra>();
  }

  void Fill(ComponentAddedEvent&, CarouselNode& shown, All<NodeList<ItemNode>> items, All<NodeList<OfferNode>> offers,
            All<Optional<KeyNode>> extra) {
    PagedItemCarousel& carousel = *shown.Panel;
    BindPopup(carousel);
    for (ItemNode& item : items) carousel.AddEntity(*item.Entity);
    for (OfferNode& offer : offers) AddOffer(*offer.Entity, carousel);
    extra ? carousel.ShowExtraItem(extra->Panel->Key) : carousel.HideExtraItem();
  }

  void ClearItems(ComponentRemovedEvent&, CarouselNode& shown) {
    if (!shown.Panel->Content) return;  // the menu is gone
    shown.Panel->ClosePopupUnlessWaiting();
    shown.Panel->Clear();
    shown.Panel->ClearIds();
  }

  void AddItem(ComponentAddedEvent&, ItemNode& item, All<CarouselNode> shown) { shown->Panel->AddEntity(*item.Entity); }
  void AddBundleItem(ComponentAddedEvent&, OfferNode& offer, All<CarouselNode> shown) {
    AddOffer(*offer.Entity, *shown->Panel);
  }

  template <class N>
  void RemoveItem(ComponentRemovedEvent&, N& goods, All<CarouselNode> shown) {
    shown->Panel->RemoveEntity(*goods.Entity);
  }

  void ShowExtra(ComponentAddedEvent&, KeyNode& extra, All<CarouselNode> shown) {
    shown->Panel->ShowExtraItem(extra.Panel->Key);
  }
  void HideExtra(ComponentRemovedEvent&, KeyNode&, All<CarouselNode> shown) { shown->Panel->HideExtraItem(); }

 private:
  PanelList Panels() const override { return ShownPanels<PagedItemCarousel>(); }

  static void AddOffer(IEntity& offer, PagedItemCarousel& carousel) {
    const auto* bundle = offer.TryGetComponentOf<BundleComponent>();
    const Ref<EntityBoundView> card = carousel.SetItem(offer, bundle ? carousel.BundleTemplate : nullptr);
    if (bundle)
      card->GetComponent<CaptionedStatList>()->Fill(CaptionedStatList::LinesOf(offer.GetComponentOf<OfferItemCounts>()),
                                                    bundle->Count);
  }
};
INSTALL("StoreInstaller.Install", 12, StoreCarouselSystem);

void BuildFeatured(MenuScene& scene) { BuildStoreCarousel(StoreScreen::Page(scene, StoreTab::Featured)); }
MENU_PART(610, BuildFeatured);

}  // namespace

Ref<PagedItemCarousel> BuildStoreCarousel(GameObject& parent) {
  const Ref<GameObject> page = Ui::Child(parent, "Carousel", [](GameObject& object) {
    Ui::OwnEntity(object);
    const Ref<PagedItemCarousel> carousel = PagedItemCarousel::Build(object);
    carousel->DefaultTemplate = carousel->OfferTemplate = StoreOfferCard::Prefab()->GetGameObject();
    carousel->EntityTemplate = ItemCountView::Prefab()->GetGameObject();
    carousel->DataTemplate = ItemTableView::Prefab()->GetGameObject();
    carousel->DiscountTemplate = DiscountLabel::Prefab()->GetGameObject();
    carousel->BundleTemplate = CaptionedStatList::Prefab()->GetGameObject();
  });
  return page->GetComponent<PagedItemCarousel>();
}

REGISTER(BundleComponent);
REGISTER(StoreExtraComponent);

}  // namespace game
