/*
 * Follows the store's offer list while offers, promotion terms and gifts are added and taken away.
 * Cells are found by the offer's id, and changes made to components show after the world has run.
 * The tests also watch an open purchase: new prices close it, whereas a late gift leaves it open.
 */
#include "menus/store/offers/offer_list.h"

#include "menus/store/store_test.h"

using namespace game;

namespace {

class OfferList : public test::StoreTest {};

}  // namespace

TEST_F(OfferList, TheListIsSortedAndFollowsThePromotion) {
  // This offer exists before the panel and the small one comes later, so both ways into the list
  // are covered.
  Offer(10, 600, 50);
  Add(&OfferListPanel::Build);
  Raise();
  IEntity& small = Offer(0.5, 5);
  EXPECT_EQ(Listed("Offers"), "5 ◆|650 ◆");
  const std::string count = FormatText("Offer{0}/Words/Count", small.Id());
  EXPECT_EQ(TextOf(count), "5 ◆");
  Method("own", "direct");
  ClickChild("Offers", 1);
  EXPECT_EQ(Listed("Entries"), "own direct");

  Give<OfferQuantity>(User, In(60), 0.25f, 1.5f, true);
  World.Run(0.3f);
  EXPECT_FALSE(Shown("Purchase")) << "the popup showed the old price";
  // The promotion multiplies the amount but not the extra: 5 * 1.5 is 7.5, shown as 8, and 600 *
  // 1.5 + 50 is 950.
  EXPECT_EQ(Listed("Offers"), "8 instead of 5 ◆|950 instead of 650 ◆");
  // 0.5 * 0.25 is 0.125, shown as 0.12.
  EXPECT_EQ(TextOf(FormatText("Offer{0}/Words/Tag/Price", small.Id())), "0.12 instead of 0.50 EUR");
  EXPECT_EQ(FactorsOf(Offer(1)).PriceFactor, 0.25) << "a later offer has the promotion, too";
  User.RemoveComponentOf<OfferQuantity>();
  World.Engine().DeleteEntity(small);
  World.Frame();
  EXPECT_EQ(Listed("Offers"), "650 ◆");
}

TEST_F(OfferList, ItemOfferHasACellButSpecialOfferHasNone) {
  IEntity &offer = Offer(3), &item = Item("Otto");
  Add(&OfferListPanel::Build);
  const std::string cell = FormatText("Offer{0}", offer.Id());
  Give<OfferItem>(offer, item.Id());
  World.Run(0.1f);
  EXPECT_EQ(TextOf(cell + "/Words/Amount"), "Otto");
  EXPECT_TRUE(Shown(cell + "/Field/Item"));
  offer.RemoveComponentOf<OfferItem>();
  World.Run(0.1f);
  EXPECT_FALSE(Shown(cell + "/Field/Item"));
  Give<SpecialOfferMarker>(offer);
  World.Run(0.1f);
  EXPECT_FALSE(Shown(cell));
  offer.RemoveComponentOf<SpecialOfferMarker>();
  World.Run(0.1f);
  EXPECT_TRUE(Shown(cell));
}

TEST_F(OfferList, LateGiftAppearsInItsCellAndKeepsTheConfirmationOpen) {
  IEntity& offer = Offer(1, 10);
  Add(&OfferListPanel::Build);
  Raise();
  Method("bank", "bank");
  ClickChild("Offers", 0);
  ClickChild("Entries", 0);
  Send<PurchaseDoneEvent>(User, "OK");
  const std::string gift = FormatText("Offer{0}/Field/Item", offer.Id());
  IEntity& item = Item("Otto");
  // The map leads from the offer's id to the id of the gift item.
  Give<OfferGiftsComponent>(User, OrderedMap<EntityId, EntityId>{{offer.Id(), item.Id()}});
  World.Run(0.3f);
  EXPECT_TRUE(Shown(gift) && Shown("Purchase/Done"));
  User.RemoveComponentOf<OfferGiftsComponent>();
  World.Run(0.1f);
  EXPECT_FALSE(Shown(gift));
}
