/*
 * Puts offers with a price cut into a test world and reads what the store's screen parts then
 * show: the mark with its clock, the confirmation, the offer card and the window for sets. An
 * offer is an entity whose terms are components, so the parts must follow additions, changes and
 * deletions. Offers reach their end as World.Run moves time on. The tests that go on to a purchase
 * call Raise() before they click the mark.
 */
#include "menus/store/offers/discount_offer.h"

#include "menus/garage/item_pager.h"
#include "menus/garage/item_slot_screen.h"
#include "menus/store/offers/offer_contents.h"
#include "menus/store/offers/offer_window.h"
#include "menus/store/store_test.h"
#include "model/items/item_components.h"
#include "model/items/item_events.h"
#include "model/items/item_slot_components.h"
#include "ui/menu/back_override.h"

using namespace game;
using testing::ElementsAre;

namespace {

class Discounts : public test::StoreTest {};

}  // namespace

TEST_F(Discounts, DiscountIsShownAndItsConfirmationKeepsTheBackAction) {
  Add([](GameObject& screen) { return DiscountOfferSlot::Build(screen, screen); });
  Raise();
  Give<SpecialOfferMethodMarker>(Method("bank", "bank"));
  IEntity& offer = Offer(9.99);
  Give<SpecialOfferMarker>(offer);
  Give<DiscountFraction>(offer, 0.25f);
  // 3661.9 seconds make 1 hour, 1 minute and 1.9 seconds. The clock drops the fraction, hence
  // 1:01:01 below.
  Give<OfferEndTime>(offer, In(3661.9f));
  Give<DiscountThemeComponent>(offer, 3);
  EXPECT_EQ(TextOf("Mark") + " " + TextOf("Clock/Time"), "Discount 25% 1:01:01");
  DiscountQuery query;
  World.Engine().ScheduleEvent(query, offer);
  EXPECT_EQ(query.Discount, 0.25f);
  Click("Mark");
  // 9.99 less a quarter is 7.4925, shown as 7.49. The full price is kept apart as the old one.
  EXPECT_EQ(Listed("Discount"), "Discount|Title|7.49 EUR|Buy|Close");
  EXPECT_EQ(TextOf("Prices/OldPrice"), "9.99");
  Click("Discount/Buy");
  ClickChild("Entries", 0);
  Send<PurchaseDoneEvent>(User, "OK");
  EXPECT_EQ(TextOf("Price/Text"), "7.49 EUR");
  EXPECT_FALSE(Shown("Discount") || Shown("Mark"));
  // The confirmation has gone by now while the purchase is still open. Back must therefore reach
  // the purchase, which fails if the closing confirmation takes the back action away with it.
  Back();
  EXPECT_FALSE(Shown("Purchase"));
}

TEST_F(Discounts, EndedDiscountDoesNotHideTheNext) {
  Add([](GameObject& screen) { return DiscountOfferSlot::Build(screen, screen); });
  // The first offer ended a second before it is given, the second has a minute left. Running the
  // world inside the loop lets the ended one be handled before the other arrives.
  for (auto [fraction, seconds] : {std::pair(0.5f, -1.0f), {0.1f, 60}}) {
    IEntity& offer = Offer(10);
    Give<DiscountFraction>(offer, fraction);
    Give<OfferEndTime>(offer, In(seconds));
    Give<DiscountThemeComponent>(offer);
    World.Run(0.1f);
  }
  EXPECT_EQ(TextOf("Mark"), "Discount 10%");
}

TEST_F(Discounts, NextOfferIsShownWhenAnOfferEnds) {
  Add([](GameObject& screen) { return DiscountOfferSlot::Build(screen, screen); });
  Add(&OfferTimerSlot::Build);
  Add([](GameObject& screen) { return OfferWindow::Build(screen, screen); });
  for (auto [title, fraction, seconds] : {std::tuple("First", 0.5f, 3.0f), {"Second", 0.1f, 60.0f}}) {
    IEntity &offer = Offer(10), &set = World.Entity("set");
    offer.GetComponentOf<OfferDescription>().Title = title;
    Give<DiscountFraction>(offer, fraction);
    Give<OfferEndTime>(offer, In(seconds));
    Give<DiscountThemeComponent>(offer);
    Give<OfferMainItemComponent>(offer);
    set.AddOwnGroup<StoreGroup>();
    Give<OfferEndTime>(set, In(seconds));
    Give<OfferSetComponent>(set, true);
  }
  const auto shown = [] {
    return TextOf("Mark") + ", " + TextOf("TimedOffer/Card") + ", " + (Shown("OfferWindow/Open") ? "set" : "no set");
  };
  EXPECT_EQ(shown(), "Discount 50%, First, set");
  World.Run(3.5f);
  EXPECT_EQ(shown(), "Discount 10%, Second, set");
}

TEST_F(Discounts, OfferThatEndsOnAnotherScreenIsNotShownAgain) {
  const Ref<GameObject> home = Ui::Child(*World.Canvas, "Home", [](GameObject& screen) {
    DiscountOfferSlot::Build(screen, screen);
    OfferTimerSlot::Build(screen);
    OfferWindow::Build(screen, screen);
  });
  const auto shown = [] {
    return std::vector{Shown("Mark") != nullptr, Shown("TimedOffer/Card") != nullptr,
                       Shown("OfferWindow/Open") != nullptr};
  };
  // One entity plays discount, main offer and set at once, so deleting it must empty the three
  // parts together.
  const auto offer = [&]() -> IEntity& {
    IEntity& offer = Offer(10);
    Give<DiscountFraction>(offer, 0.5f);
    Give<DiscountThemeComponent>(offer);
    Give<OfferMainItemComponent>(offer);
    Give<OfferSetComponent>(offer, true);
    offer.AddOwnGroup<StoreGroup>();
    Give<OfferEndTime>(offer, In(100));
    return offer;
  };
  IEntity& first = offer();
  EXPECT_THAT(shown(), ElementsAre(true, true, true));
  home->SetActive(false);
  // The deletion happens while the parts are inactive, so they have to look at the world again
  // when they are switched on.
  World.Engine().DeleteEntity(first);
  home->SetActive(true);
  EXPECT_THAT(shown(), ElementsAre(false, false, false));
  offer();
  EXPECT_THAT(shown(), ElementsAre(true, true, true));
  home->SetActive(false);
  home->SetActive(true);
  EXPECT_THAT(shown(), ElementsAre(true, true, true));
}

TEST_F(Discounts, MarkFollowsTheTermsAndStaysAfterACancelledPayment) {
  Add([](GameObject& screen) { return DiscountOfferSlot::Build(screen, screen); });
  Raise();
  IEntity& offer = Offer(10);
  Give<DiscountFraction>(offer, 0.5f);
  Give<OfferEndTime>(offer, In(3));
  Give<DiscountThemeComponent>(offer);
  Click("Mark");
  Change<DiscountFraction>(offer, 0.25f);
  Change<OfferPrice>(offer, "EUR", 20.0);
  Change<OfferEndTime>(offer, In(3600));
  // 20 less a quarter is 15. The open confirmation takes the new terms, not the 5 EUR it started
  // with.
  EXPECT_EQ(TextOf("Prices/Price"), "15 EUR");
  Click("Discount/Buy");
  EXPECT_EQ(TextOf("Methods/Offer"), "for 15 EUR");
  Change<OfferPrice>(offer, "EUR", 10.0);
  EXPECT_EQ(TextOf("Methods/Offer"), "for 7.50 EUR");
  // Four seconds go past the first end at 3, so the mark stays only if the later end has replaced
  // it.
  World.Run(4);
  Send<PurchaseCancelledEvent>(User);
  EXPECT_FALSE(Shown("Discount"));
  EXPECT_EQ(TextOf("Mark"), "Discount 25%");
}

TEST_F(Discounts, AVehicleOnOfferCannotBeRenamed) {
  const auto field = Add(&BuildItemSlotScreen)->GetComponentInChildren<ItemRenameField>(true);
  IEntity &trial = World.Entity("trial"), &own = World.Entity("own");
  // The reference to an offer is the one difference between the two vehicles, and it alone locks
  // the name field.
  Give<OfferReference>(trial);
  for (IEntity* vehicle : {&trial, &own}) {
    Give<ItemDisplayName>(*vehicle);
    Send<ItemSelectedEvent>(*vehicle);
    EXPECT_EQ(field->Input->Interactable(), vehicle == &own);
  }
}
