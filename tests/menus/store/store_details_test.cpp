/*
 * Checks the panel that sells the offer belonging to the selected item. RowSelectedEvent brings up
 * the details, OfferReference on the item leads to the offer, and purchase events decide whether
 * the received item is shown. The tests then take away the reference, the price or the need to
 * buy, and expect the details to go.
 */
#include "menus/store/store_details.h"

#include "menus/store/store_test.h"
#include "model/items/item_components.h"
#include "ui/lists/selection_events.h"

using namespace game;

namespace {

class StoreDetails : public test::StoreTest {};

}  // namespace

TEST_F(StoreDetails, DetailsSellTheOfferOfTheSelectedItem) {
  const auto details = Add(&StoreDetailsView::Build);
  Raise();
  Method("bank", "bank");
  IEntity &item = Item("Otto"), &offer = Offer(2);
  Give<OfferItemCounts>(offer, Counts{{item.Id(), 4}});
  Give<OfferReference>(item, offer.Id());
  Send<RowSelectedEvent>(item);
  // Selecting the same item again must not list it twice.
  Send<RowSelectedEvent>(item);
  EXPECT_EQ(Listed("Stats/List"), "Otto");
  Change<OfferPrice>(offer, "EUR", 7);
  EXPECT_EQ(TextOf("Stats/Chart"), "7.00 EUR");
  Click("Details/Buy");
  EXPECT_EQ(Listed("Entries"), "bank bank");
  Back();
  Send<PurchaseDoneEvent>(User, "OK");
  EXPECT_FALSE(Shown("Stats/Entry")) << "something else was paid";
  Click("Details/Buy");
  // A payment method is chosen this time, so the same PurchaseDoneEvent now brings up the received
  // item.
  ClickChild("Entries", 0);
  Send<PurchaseDoneEvent>(User, "OK");
  EXPECT_EQ(TextOf("Code/Text"), "OK");
  EXPECT_EQ(std::pair(details->Stats->EntityPanel->Id, details->Stats->EntityPanel->Count), std::pair(item.Id(), 4));
  Back();
  EXPECT_FALSE(Shown("Details/Buy")) << "the panel shows the received item";
  item.RemoveComponentOf<OfferReference>();
  // This has to be a copy, because the component is removed on the next line and the same 7 EUR
  // are put back later.
  const OfferPrice price = offer.GetComponentOf<OfferPrice>();
  offer.RemoveComponentOf<OfferPrice>();
  Click("Entry/Seen");
  EXPECT_FALSE(Shown("ItemOffer/Details")) << "the offer was just paid for";
  Give<OfferReference>(item, offer.Id());
  offer.AddComponent(std::make_shared<OfferPrice>(price));
  Send<RowSelectedEvent>(item);
  EXPECT_EQ(TextOf("Stats/Chart"), "7.00 EUR");
  EXPECT_TRUE(Shown("Details/Buy"));
  Send<RowSelectedEvent>(Item("Wagon"));
  EXPECT_FALSE(Shown("ItemOffer/Details")) << "the button would sell the previous item";
  details->Stats->Open();
  Change<OfferPrice>(offer, "EUR", 8);
  EXPECT_EQ(TextOf("Stats/Chart"), "7.00 EUR") << "the panel can show something else now";
  EXPECT_FALSE(Shown("Details/Caption")) << "rewards are not for sale";
}

TEST_F(StoreDetails, DetailsDisappearWhenTheItemIsOwnedOrNoLongerForSale) {
  Add(&StoreDetailsView::Build);
  IEntity &item = Item("Otto"), &offer = Offer(2);
  // Gives the item its offer back if needed, selects it and returns whether the details came up.
  const auto show = [&] {
    if (!item.HasComponentOf<OfferReference>()) Give<OfferReference>(item, offer.Id());
    Send<RowSelectedEvent>(item);
    return Shown("ItemOffer/Details") != nullptr;
  };
  EXPECT_TRUE(show());
  item.RemoveComponentOf<OfferReference>();
  EXPECT_FALSE(Shown("ItemOffer/Details"));

  EXPECT_TRUE(show());
  IEntity& owned = World.Entity("owned");
  // The item is already selected, so the details must go without another RowSelectedEvent once the
  // owned entity is complete.
  ItemTextFormat::ViewModelSource->GetOrCreateFor(item)->OwnedItem = owned.Share();
  Give<ItemLinkComponent>(owned, item.Id());
  Give<ItemHolder>(owned, User.Id());
  Give<OwnedMarker>(owned);
  EXPECT_FALSE(Shown("ItemOffer/Details"));
  EXPECT_FALSE(show());
  Give<CountableMarker>(owned);
  EXPECT_TRUE(show()) << "the player can buy more";
  // The item now counts as owned for good, and the cancelled payment must not bring the details
  // back.
  owned.RemoveComponentOf<CountableMarker>();
  Send<PurchaseCancelledEvent>(User);
  EXPECT_FALSE(Shown("ItemOffer/Details")) << "the player has got the item during the payment";
}
