/*
 * Checks the time format of offers and the way from an offer's card to its contents and back. A
 * click on the card changes the menu state, and the contents read their rows and price from
 * components on the offer. They are left when the offer ends or with the back action.
 */
#include "menus/store/offers/offer_contents.h"

#include "menus/store/store_test.h"
#include "ui/menu/back_override.h"
#include "ui/menu/screen_state.h"

using namespace game;

namespace {

class OfferContentsWindow : public test::StoreTest {};

}  // namespace

TEST(OfferCountdown, WritesWholeHoursMinutesAndSeconds) {
  EXPECT_EQ(OfferCountdown::FormatTime(3661.9), "1:01:01");
  EXPECT_EQ(OfferCountdown::FormatTime(59.99), "0:00:59");
  // Hours do not wrap at a day: 100000 is 27 * 3600 + 46 * 60 + 40.
  EXPECT_EQ(OfferCountdown::FormatTime(100000), "27:46:40");
}

TEST_F(OfferContentsWindow, CardOpensTheContentsUntilTheOfferEnds) {
  Add(&OfferTimerSlot::Build);
  Add(&OfferContentsPanel::Build);
  IEntity &offer = Offer(4.5, 100, 20), &main = Item("Otto");
  Give<OfferLabels>(offer);
  Give<OfferContents>(offer, std::vector{Item("Wagon").Id(), User.Id()});  // the user is not an item
  Give<OfferItemCounts>(offer, Counts{{main.Id(), 1}, {Item("Tower").Id(), 3}});
  Give<OfferExtraAmount>(offer, 0, 0);
  Give<OfferEndTime>(offer, In(3));
  Give<OfferMainItemComponent>(offer, main.Id(), "The Otto", "Fast", 1);
  // A price factor of 2 would give 9 EUR, yet the contents keep the offer's own 4.5.
  FactorsOf(offer).PriceFactor = 2;
  Click("TimedOffer/Card");
  // BattleResult is the state the menu has while the contents are open.
  EXPECT_EQ(World.Menu->State(), ScreenState::BattleResult);
  EXPECT_EQ(Listed("OfferContents/Main") + "|" + TextOf("Buy/Price"), "The Otto|Fast|4.5 EUR");
  EXPECT_THAT(Listed("Rows/Content"), testing::MatchesRegex(".*Tower.*\\|.*Wagon.*\\|Gems"));
  World.Run(3);
  EXPECT_EQ(World.Menu->State(), ScreenState::Home);
  EXPECT_FALSE(Shown("TimedOffer/Card"));
}

TEST_F(OfferContentsWindow, ContentsStayOpenWhenTheOfferIsExtended) {
  Add(&OfferTimerSlot::Build);
  Add(&OfferContentsPanel::Build);
  IEntity& offer = Offer(4.5, 100);
  Give<OfferEndTime>(offer, In(3));
  Give<OfferMainItemComponent>(offer, Item("Otto").Id(), "The Otto");
  Click("TimedOffer/Card");
  Change<OfferEndTime>(offer, In(3600));
  Change<OfferPrice>(offer, "EUR", 6.0);
  // Four seconds go past the old end at 3.
  World.Run(4);
  EXPECT_EQ(World.Menu->State(), ScreenState::BattleResult);
  EXPECT_EQ(TextOf("Buy/Price"), "6 EUR");
  World.Menu->GoHome();
  World.Run(0.5f);
  // 3600 less the 4 and 0.5 seconds run leaves 3595.5, written as 0:59:55.
  EXPECT_EQ(TextOf("TimedOffer/Card/Words/Clock/Time"), "0:59:55");
}

TEST_F(OfferContentsWindow, BackKeyLeavesTheContents) {
  Add(&OfferTimerSlot::Build);
  Add(&OfferContentsPanel::Build);
  IEntity& offer = Offer(4.5, 100);
  Give<OfferEndTime>(offer, In(3600));
  Give<OfferMainItemComponent>(offer, Item("Otto").Id(), "The Otto");
  Click("TimedOffer/Card");
  EXPECT_TRUE(BackOverride::Run());
  EXPECT_EQ(World.Menu->State(), ScreenState::Home);
}
