/*
 * Checks the cards the store draws for offers, bundles, items on sale, packs and gifts. The tests
 * put components on entities and read the resulting texts back from the canvas. Changes and
 * removals are checked at once, while cards added to the carousel are counted after the world has
 * run for a moment.
 */
#include "menus/store/store_cards.h"

#include "menus/store/paged_item_carousel.h"
#include "menus/store/store_carousel.h"
#include "menus/store/store_test.h"

using namespace game;
using testing::ElementsAre;

namespace {

class StoreCards : public test::StoreTest {
 protected:
  // Offer() gets no count here, so a special offer has a price and a description but no
  // OfferAmount.
  IEntity& Special(double price, int percent) {
    IEntity& offer = Offer(price);
    Give<OfferEndTime>(offer, In(100));
    Give<OfferBadgeNumber>(offer);
    Give<OfferBadges>(offer, percent);
    return offer;
  }
};

}  // namespace

TEST_F(StoreCards, TheCarouselHasACardForEachSpecialOfferAndSale) {
  IEntity &plain = Special(0.125, 0), &bundle = Special(10, 20), &hull = Item("Otto");
  Give<SpecialOfferMarker>(plain);
  const auto carousel = Add(&BuildStoreCarousel);
  // The carousel was added after the popup and would lie in front of it.
  Raise();
  Give<SpecialOfferMarker>(bundle);
  Give<BundleComponent>(bundle, 2);
  Give<OfferItemCounts>(bundle, Counts{{hull.Id(), 2}});
  Give<ItemSaleComponent>(hull, 500, 300);
  World.Run(0.1f);
  EXPECT_EQ(carousel->ItemCount, 3);
  // 0.125 is an exact tie between 0.12 and 0.13, and the expected text takes the even digit.
  EXPECT_EQ(TextOf("OfferCard (copy)/Words/Tag/RegularPrice"), "0.12 EUR");
  EXPECT_EQ(TextOf("BundleCard (copy)/Words/Title") + ": " + Listed("BundleCard (copy)/Field/Rows"),
            "A bundle of 2: Otto");
  EXPECT_EQ(TextOf("StoreItemCard (copy)/Words/Tag/Price"), "300 instead of 500 ◆");
  Change<ItemSaleComponent>(hull, 500, 400);
  EXPECT_EQ(TextOf("StoreItemCard (copy)/Words/Tag/Price"), "400 instead of 500 ◆");
  Click("OfferCard (copy)");
  EXPECT_EQ(Popup->Offer.get(), &plain);
  // Of the three cards, the bundle's goes with its entity and the hull's with its sale, which
  // leaves the plain offer.
  World.Engine().DeleteEntity(bundle);
  hull.RemoveComponentOf<ItemSaleComponent>();
  EXPECT_EQ(carousel->ItemCount, 1);
  Give<ItemSaleComponent>(hull, 500, 200);
  World.Run(0.1f);
  EXPECT_EQ(carousel->ItemCount, 2) << "the item is on sale again";
}

TEST_F(StoreCards, CardIsRedrawnOnlyWhenThePriceChanges) {
  const auto card = platform::Object::Instantiate(StoreOfferCard::Prefab(), World.Canvas->GetTransform());
  IEntity& offer = Special(10, 20);
  offer.GetComponentOf<OfferBadges>().ShowContents = true;
  // No item is made for the id 999, and the card is expected to call it a surprise.
  Give<OfferContents>(offer, std::vector<EntityId>{999});
  card->Show(offer);
  EXPECT_EQ(TextOf("Percent") + TextOf("RegularPrice") + TextOf("Contents"), "-20%(not shown)+ a surprise");
  // Only the title changes here, so the next Show() leaves the old text. The price of 11 further
  // down is what makes the card take up "Other".
  offer.GetComponentOf<OfferDescription>().Title = "Other";
  card->Show(offer);
  EXPECT_EQ(card->TitleText->Content(), "Title");
  offer.GetComponentOf<OfferPrice>().Amount = 11;
  card->Show(offer);
  EXPECT_EQ(card->TitleText->Content(), "Other");
}

TEST_F(StoreCards, SmallCardsShowDiscountsPacksAndGifts) {
  const Ref<Transform> canvas = World.Canvas->GetTransform();
  const auto tile = platform::Object::Instantiate(DiscountLabel::Prefab(), canvas);
  // 12.5 and 37.5 are exact ties that go to the even neighbour. Rounding half up would give 13%
  // for the first.
  for (auto [fraction, text] : {std::pair(0.125f, "12%"), std::pair(0.375f, "38%")}) {
    tile->SetDiscount(fraction);
    EXPECT_EQ(tile->PercentLabel->Content(), text);
  }

  IEntity& item = Item("Crate");
  const auto pack = platform::Object::Instantiate(ItemTableView::Prefab(), canvas);
  auto& packs = Give<ItemPacksComponent>(item);
  pack->Show(item);
  EXPECT_EQ(pack->TitleText->Content(), "") << "the item has no prices yet";
  // Of these two packs the view is expected to show the second, 5 pieces for 40.
  packs.Prices = {{1, 10}, {5, 40}};
  pack->Show(item);
  EXPECT_EQ(pack->TitleText->Content() + ", " + Plain(pack->DetailText->Content()), "5 pieces, 40 ◆");

  const auto gift = platform::Object::Instantiate(ClaimableOfferCell::Prefab(), canvas);
  Give<GiftCountsComponent>(item, 1, 2);
  gift->Bind(item);
  Click("Claim");
  EXPECT_THAT(TakeNames(), ElementsAre("ClaimOfferEvent"));
  Give<ClaimedMarker>(item, 7);
  EXPECT_EQ(std::tuple(gift->Group->Alpha, CanPress("Claim"), TextOf("Claimed")), std::tuple(0.2f, false, "7"));
  item.RemoveComponentOf<ClaimedMarker>();
  EXPECT_EQ(gift->Group->Alpha, 1);
}

TEST_F(StoreCards, WithdrawnGiftLosesItsCell) {
  Add(&GiftRow::Build);
  // The second visit shows that the row can be filled again after it has been emptied.
  for (int visit = 0; visit < 2; ++visit) {
    IEntity& gift = World.Entity("gift");
    Give<GiftCountsComponent>(gift, 50);
    EXPECT_EQ(Listed("Gifts"), "A gift for you");
    World.Engine().DeleteEntity(gift);
    World.Frame();
    EXPECT_EQ(Listed("Gifts"), "");
  }
}
