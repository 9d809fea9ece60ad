/*
 * Checks how the carousel spreads cards over columns and pages, and which cards it counts.
 * Entities go in with SetItem, AddEntity, AddOffer or AddData; the panel makes a card from a
 * template, sorts it by its key and lays the columns out again. Column counts and ItemCount can be
 * read at once, while positions, widths and clicks need a few frames for the layout to settle.
 */
#include "menus/store/paged_item_carousel.h"

#include "menus/items/item_fixture.h"
#include "menus/store/offers/offer_components.h"
#include "menus/store/store_cards.h"
#include "ui/building/ui_tree.h"

namespace {

struct Carousel : ItemFixture {
  Ref<PagedItemCarousel> Panel = World.Make({1200, 620}, [](GameObject& object) {
    auto panel = PagedItemCarousel::Build(object);
    // Plain cards share the sort key 100, so the featured and wide cards with keys 1 and 2 sort
    // before them.
    panel->DefaultTemplate = panel->EntityTemplate = Card("Card", 100, false, true);
    panel->EaseSpeed = 20;
    return panel;
  });

  static Ref<GameObject> Card(const char* name, int order, bool featured, bool compact) {
    return Ui::Prefab<EntityBoundView>(name,
                                       [=](EntityBoundView& view, GameObject& object) {
                                         // The values are captured by copy, so the prefab does not
                                         // depend on the arguments of Card once it has returned.
                                         view.SortOrder = order, view.Featured = featured, view.Compact = compact;
                                         Ui::AddButton(object, "Buy");
                                       })
        ->GetGameObject();
  }
  void AddPlain(int count) {
    while (count-- > 0) Panel->SetItem(World.Entity("offer"));
  }
  std::vector<int> CardsPerColumn() const {
    std::vector<int> counts;
    for (auto& column : Panel->Columns) counts.push_back(column->ChildCount());
    return counts;
  }
};

TEST_F(Carousel, WideCardBelowTheFeaturedCardTakesTwoPlaces) {
  AddPlain(4);
  // Without a featured card everything goes into the last column.
  EXPECT_THAT(CardsPerColumn(), ElementsAre(0, 0, 0, 4));
  Panel->SetItem(World.Entity("featured"), Card("Featured", 1, true, false));
  EXPECT_THAT(CardsPerColumn(), ElementsAre(1, 1, 1, 2));
  AddPlain(1);
  IEntity& wide = World.Entity("wide");
  Panel->SetItem(wide, Card("Wide", 2, false, false));
  // The wide card takes two places and leaves no room below the featured card for a plain one, so
  // five cards end up in the last column and paging starts.
  EXPECT_THAT(CardsPerColumn(), ElementsAre(1, 1, 0, 5));
  EXPECT_TRUE(Panel->PagingActive);
  // Setting an entity again replaces its card. The count stays at 7, but the compact card needs
  // less room, so paging stops.
  Panel->SetItem(wide);
  EXPECT_EQ(Panel->ItemCount, 7);
  EXPECT_FALSE(Panel->PagingActive);
}

TEST_F(Carousel, FeaturedCardsAreCentredWithoutOtherCards) {
  Panel->SetItem(World.Entity("featured"), Card("Featured", 1, true, false));
  AddPlain(2);
  World.Frames(2);
  // The content is no wider than the featured part, which means the two plain cards took no column
  // of their own.
  EXPECT_FLOAT_EQ(Panel->Content->Rect().Width, Panel->FeaturedLayout->GetComponent<RectTransform>()->Rect().Width);
}

TEST_F(Carousel, CardsWithTheSameSortKeyKeepTheirOrder) {
  std::vector<std::string> names;
  auto shown = [&] {
    names.clear();
    for (auto& card : Panel->Columns.back()->Children())
      names.push_back(card->GetComponent<EntityBoundView>()->Entity->Name());
    return names;
  };
  std::vector<IEntity*> offers;
  // Equal keys must keep the order of insertion; an unstable sort could shuffle the cards at any
  // new layout.
  for (const char* name : {"a", "b", "c", "d", "e"}) Panel->SetItem(*offers.emplace_back(&World.Entity(name)));
  EXPECT_THAT(shown(), ElementsAre("a", "b", "c", "d", "e"));
  Panel->RemoveEntity(*offers[2]);
  EXPECT_THAT(shown(), ElementsAre("a", "b", "d", "e"));
}

TEST_F(Carousel, CurrentPageStaysWithinThePages) {
  // There is nothing to turn to yet, so the page has to stay at 1.
  Panel->NextPage();
  AddPlain(10);
  IEntity& last = World.Entity("last");
  Panel->SetItem(last);
  EXPECT_EQ(std::pair(Panel->CurrentPage, Panel->PageCount), std::pair(1, 3));
  // One click more than there are pages to turn: from 1 to 3, then no further.
  for (int i = 0; i < 3; ++i) World.ClickOn(Panel->RightArrow);
  EXPECT_EQ(Panel->CurrentPage, 3);
  EXPECT_EQ(Panel->RightArrow->GetComponent<CanvasGroup>()->Alpha, 0);
  MovePointer(0, 0);
  // Ten cards fit on two pages, so without the eleventh, page 3 is gone and the panel must fall
  // back to 2. Its content then rests one page width to the left.
  Panel->RemoveEntity(last);
  World.Run(1);
  EXPECT_EQ(std::pair(Panel->CurrentPage, Panel->PageCount), std::pair(2, 2));
  EXPECT_NEAR(PlaceOf(Panel->Content).X, -Panel->PageWidth, 0.1f);

  Panel->OnBeginDrag(nullptr);
  // Released at -120, the content is nearer to the start of page 1 than to that of page 2, so it
  // settles on page 1.
  Panel->Content->SetAnchoredPosition({-120, 0});
  Panel->OnEndDrag(nullptr);
  EXPECT_EQ(Panel->CurrentPage, 1);
}

TEST_F(Carousel, CarouselReturnsToTheLastPage) {
  AddPlain(12);
  for (int i = 0; i < 2; ++i) Panel->NextPage();
  World.Frames(2);
  // Clearing leaves no pages, yet page 3 is remembered and taken up again once enough cards are
  // back.
  Panel->Clear();
  AddPlain(12);
  World.Frames(2);
  EXPECT_EQ(Panel->CurrentPage, 3);
}

TEST_F(Carousel, WheelTurnsPagesUnlessAWindowIsOpen) {
  IEntity& item = Item("paint")->Market();
  Panel->AddEntity(item);
  AddPlain(10);
  World.Frames(2);
  World.ClickOn(Panel->FindItem(item));  // opens the purchase dialog
  // In the first round the dialog is open and the wheel is ignored; after Close the same movement
  // turns to page 2. The dialog is still found in the second round, where closing it again must do
  // no harm.
  for (int page : {1, 2}) {
    Scroll(-1);
    World.Frames(2);
    EXPECT_EQ(Panel->CurrentPage, page);
    ItemPurchaseDialog::Find()->Close();
  }
}

TEST_F(Carousel, BoughtItemIsNoLongerShown) {
  auto item = Item("paint");
  // The same item is added twice but gets a single card.
  for (int i = 0; i < 2; ++i) Panel->AddEntity(item->Market());
  EXPECT_FALSE(IsShown(Panel->EmptyState));
  World.Frames(2);
  World.ClickOn(Panel->FindItem(item->Market()));
  EXPECT_EQ(ItemPurchaseDialog::Find()->StoredPrice, 30);
  ItemPurchaseDialog::Find()->ConfirmSecondary();
  // Ownership is set by hand after the confirmation; Relayout then drops the card and shows the
  // empty state.
  item->SetOwnedItem(World.Entity("owned").Share());
  Panel->Relayout();
  EXPECT_EQ(Panel->ItemCount, 0);
  EXPECT_TRUE(IsShown(Panel->EmptyState));
}

TEST_F(Carousel, EndedAndEmptyOffersAreHidden) {
  AddPlain(1);
  IEntity& brief = World.Entity("brief");
  // Value holds the end as game time in seconds, here one second from now.
  Panel->SetItem(brief)->Value = GameTime::Now().Seconds + 1;
  Panel->Relayout();
  auto empty = Item("empty");
  // An offer whose contents are an empty list is kept out of the count and hidden, leaving the
  // plain card and the brief one.
  empty->Market().AddComponentOf<OfferContents>();
  Panel->AddEntity(empty->Market());
  EXPECT_EQ(Panel->ItemCount, 2);
  EXPECT_FALSE(IsShown(Panel->FindItem(empty->Market())));
  World.Run(1.5f);
  EXPECT_EQ(Panel->ItemCount, 1);
  EXPECT_FALSE(IsShown(Panel->FindItem(brief)));
  Panel->RemoveEntity(brief);
  EXPECT_FALSE(Panel->FindItem(brief));
}

TEST_F(Carousel, OffersDiscountsAndBundlesHaveCardsToo) {
  Panel->OfferTemplate = Panel->DataTemplate = Card("Card", 100, false, true);
  Panel->DiscountTemplate = DiscountLabel::Prefab()->GetGameObject();
  IEntity &offer = World.Entity("offer"), &source = World.Entity("source");
  source.AddComponentOf<CardBadgeMarker>();
  // The badge is read from the source entity, while the card and its clicks belong to the offer.
  Panel->AddOffer(offer, source);
  World.Frames(2);
  EXPECT_TRUE(Panel->FindItem(offer)->GetComponent<EntityBoundView>()->HasBadge);
  World.ClickOn(Panel->FindItem(offer));
  EXPECT_EQ(World.Count("RowSelectedEvent"), 1);

  Panel->AddDiscount(0.25f);
  EXPECT_EQ(Panel->GetComponentInChildren<DiscountLabel>()->PercentLabel->Content(), "25%");
  auto item = Item("paint");
  // The price passed in wins: the dialog opens with 50, not with the item's own price.
  Panel->AddData({.Item = item->MarketEntity(), .Quantity = 3, .Price = 50});
  EXPECT_EQ(Panel->ItemCount, 3);
  World.Frames(2);
  World.ClickOn(Panel->FindItem(item->Market()));
  EXPECT_EQ(ItemPurchaseDialog::Find()->StoredPrice, 50);
}

}  // namespace
