// Tests offers that are cheaper for a while, using only clicks.

#include <gtest/gtest.h>

#include "account/login/sign_in.h"
#include "app/game_run.h"
#include "menus/store/offer_lists.h"
#include "menus/store/offers/offer_components.h"
#include "model/items/item_components.h"
#include "model/items/purchase_events.h"
#include "model/user/user_components.h"
#include "platform/ui/input_field.h"
#include "practice/practice_items.h"
#include "practice/timeline.h"
#include "support/expected_errors.h"

namespace game {
namespace {

using test::GameRun;

class PracticeDeals : public testing::Test {
 protected:
  // Both parts of the home screen must be visible, and one more second lets windows that open
  // after the sign-in appear before a test clicks.
  PracticeDeals() {
    EXPECT_TRUE(run.Until([] { return GameRun::Shown("Home/Play") && GameRun::Shown("Level/Points"); }));
    run.Run(1);
  }

  PracticePlayer& Player() const { return machine.Server.Player(); }
  std::int64_t Gems() const { return Player().User().GetComponentOf<SecondaryBalanceComponent>().Amount; }
  std::int64_t Coins() const { return Player().User().GetComponentOf<PrimaryBalanceComponent>().Amount; }
  // Moves the start of the practice day by `later` seconds while the player is signed out, so the
  // next sign-in meets the new day. With 0 it is a plain second sign-in on the same day.
  void SignInAgain(double later) {
    Player().SignOut();
    run.Run(1);
    PracticeDay::Start() += later;
    Player().SignIn("player");
    ASSERT_TRUE(run.Until([] { return GameRun::Shown("Home/Play") && GameRun::Shown("Level/Points"); }));
    run.Run(2);
  }
  /// Lets time pass on the server only, which is much faster than running the game.
  void Skip(double seconds) {
    machine.Now += seconds;
    run.Run(0.5f);
  }
  // Counts the payment methods from 0, in the order of the list. The pauses let the window open
  // before the click and react after it.
  void ChoosePayment(int index) {
    run.Run(0.5f);
    Click(GameRun::Shown("Methods/Entries")->GetTransform()->GetChild(index)->GetGameObject());
    run.Run(0.5f);
  }

  test::PracticeMachine machine;
  GameRun run{machine};
};

TEST_F(PracticeDeals, HomeScreenLeadsToTheReducedOfferAndToTheCollection) {
  run.Look("deals-home");
  run.Click("DiscountOffer/Mark");
  EXPECT_EQ(GameRun::TextOf("Discount/Prices/Price"), "7.49 EUR");
  run.Look("deals-discount");
  run.Click("Discount/Close");
  run.Click("TimedOffer/Card");
  EXPECT_EQ(GameRun::TextOf("Main/OfferContentRow (copy)/Name"), "Crate");
  run.Look("deals-collection");
  run.Click("OfferContents/Close");
  run.Click("OfferWindow/Open");
  EXPECT_TRUE(GameRun::Shown("OfferSet/Triple"));
  run.Look("deals-set");
}

TEST_F(PracticeDeals, OneWindowTellsOfTheOffersOfANewDayOrWeek) {
  constexpr double day = PracticeDay::Length;
  EXPECT_FALSE(GameRun::Shown("OfferSet/Store")) << "not at the first sign-in";
  SignInAgain(day);
  EXPECT_TRUE(GameRun::Shown("OfferSet/Store"));
  SignInAgain(0);
  EXPECT_FALSE(GameRun::Shown("OfferSet/Store"));
  // Eight days have passed since the first sign-in. A new week also begins a new day, yet only the
  // weekly window may open.
  SignInAgain(7 * day);
  run.Look("deals-week");
  EXPECT_TRUE(GameRun::Shown("Timed/Body"));
  EXPECT_FALSE(GameRun::Shown("OfferSet/Store"));
  run.Click("Body/Look");
  run.Look("deals-week-list");
}

TEST_F(PracticeDeals, NoWindowOpensAtMidnight) {
  SignInAgain(PracticeDay::Length);
  run.Click("OfferSet/Close");
  // Time passes while the player stays signed in, first a day and then a week. The windows are
  // held back until the next sign-in, which shows one even though it moves the time by 0.
  for (int days : {1, 7}) {
    Skip(days * PracticeDay::Length);
    EXPECT_FALSE(GameRun::Shown("OfferSet/Store"));
    EXPECT_FALSE(GameRun::Shown("Timed/Body"));
  }
  EXPECT_TRUE(GameRun::Shown("TimedOffer/Card")) << "the crate with gems is offered each day";
  SignInAgain(0);
  EXPECT_TRUE(GameRun::Shown("OfferSet/Store"));
}

TEST_F(PracticeDeals, PricesInTheStoreFallForAnHour) {
  run.Click("Bar/Store");
  run.Click("Tabs/Money");
  const auto price = [] { return GameRun::TextOf("Offer411/Words/Tag/Price"); };
  run.Look("deals-before-promotion");
  const std::string usual = price();
  // Ten minutes later the promotion runs, and another 3600 seconds bring the total to 70 minutes,
  // when the usual price must be back.
  Skip(600);
  run.Look("deals-promotion");
  EXPECT_NE(price(), usual);
  Skip(3600);
  EXPECT_EQ(price(), usual);
}

TEST_F(PracticeDeals, OffersBringMoreThanGemsForTheSameMoney) {
  // The return type is written out because a lambda would otherwise deduce a value and copy the
  // entity.
  const auto offer = [this](EntityId id) -> const ServerEntity& { return Player().Client.Get(id); };
  const auto priceOf = [=](EntityId id) { return offer(id).GetComponentOf<OfferPrice>().Amount; };
  const auto gemsForOne = [=](EntityId id) { return offer(id).GetComponentOf<OfferAmount>().Total() / priceOf(id); };
  constexpr EntityId usual = 411, collection = 414;
  EXPECT_GT(gemsForOne(collection), gemsForOne(usual));
  const int gemsForCrate = offer(PracticeStock::Crate).GetComponentOf<SecondaryPriceComponent>().Price;
  for (EntityId id : {430, 431, 432}) {  // crates for money
    const int crates = offer(id).GetComponentOf<OfferContent>().Items.begin()->second;
    // Compares both ways to spend the same money, counted in gems. Ten crates at 50 gems are worth
    // 500, which would beat an offer at price 4 with 100 gems for each unit of money, or 400.
    EXPECT_GT(crates * gemsForCrate, priceOf(id) * gemsForOne(usual)) << id;
  }
}

TEST_F(PracticeDeals, FirstPurchaseBringsTwiceTheGemsAfterAnInterruptedPayment) {
  const std::int64_t gems = Gems();
  // The first round signs out before the payment completes and must bring nothing. The second
  // completes it and brings 1100 gems, so the interrupted attempt has not used up the doubling.
  for (bool isInterrupted : {true, false}) {
    Player().Client.OnEvent(*Make<PurchaseStartEvent>(), {Player().Client.Get(PracticeStock::Collection).Share()});
    isInterrupted ? SignInAgain(0) : run.Run(1.1f);
    EXPECT_EQ(Gems(), gems + (isInterrupted ? 0 : 2 * 550));
  }
}

TEST_F(PracticeDeals, PhonePaysSmallAmounts) {
  run.Click("Bar/Store");
  run.Click("Tabs/Money");
  run.Click("Offers/Offer411");
  // Picks the third method, which asks for a phone number.
  ChoosePayment(2);
  run.Look("deals-phone");
  GameRun::Shown("Local/Number")->GetComponentInChildren<InputField>()->SetText("5550100100");
  const std::int64_t gems = Gems();
  run.Click("Phone/Pay");
  run.Run(1.5f);
  EXPECT_EQ(Gems(), gems + 650);
}

TEST_F(PracticeDeals, PriceOfASpecialFallsEachHour) {
  run.Click("Activities/Specials");
  run.Run(0.5f);
  Click(GameRun::Shown("Side/Content")->GetTransform()->GetChild(2)->GetComponentInChildren<Button>()->GetGameObject());
  run.Look("deals-specials");
  const std::int64_t coins = Coins();
  // One second past the fourth full hour, so that the fourth reduction has surely taken place. The
  // coins were read before, and 96 is the price that must then be charged.
  Skip(4 * 3600 + 1);
  run.Click("SlotA");
  run.Look("deals-special-later");
  run.Run(1);
  EXPECT_EQ(Coins(), coins - 96);
}

TEST_F(PracticeDeals, CratesCostWhatTheirPageShows) {
  SignInAgain(23 * 3600);
  run.Click("Bar/Store");
  run.Click("Tabs/Containers");
  run.Look("deals-crates");
  // The space after the number matters, since a price such as 770 would also start with 77.
  EXPECT_TRUE(GameRun::TextOf("Offer/Buy/Price").starts_with("77 "));
  // A large crate has to cost less than ten single ones, which would be 770.
  EXPECT_LT(PracticeItem::Get(PracticeStock::LargeCrate).Price, 10 * 77);
  const std::int64_t coins = Coins();
  run.Click("Offer/Buy");
  run.Click("Confirmation/Primary");
  run.Run(1);
  EXPECT_EQ(Coins(), coins - 77);
}

}  // namespace
}  // namespace game
