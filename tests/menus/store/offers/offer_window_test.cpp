/*
 * Tests the window for a set of offers and the expiry of their end times. A set is an entity with
 * its own StoreGroup, an end time and OfferSetComponent; offers belong to it by joining that
 * group. The window opens by itself when the set arrives, takes the back action while open, and
 * can be reopened by its button until the offers end.
 */
#include "menus/store/offers/offer_window.h"

#include "menus/store/store_test.h"
#include "ui/menu/back_override.h"

using namespace game;

namespace {

class OfferSets : public test::StoreTest {};

}  // namespace

TEST_F(OfferSets, WindowOpensOnceAndClosesWhenTheOffersEnd) {
  Add([](GameObject& screen) { return OfferWindow::Build(screen, screen); });
  IEntity& set = World.Entity("set");
  set.AddOwnGroup<StoreGroup>();
  Offer(1).JoinGroup<StoreGroup>(set);
  Give<OfferEndTime>(set, In(3));
  Give<OfferSetComponent>(set);
  EXPECT_THAT(TakeNames(), testing::ElementsAre("OfferLinkEvent"));
  Back();
  EXPECT_FALSE(Shown("OfferSet"));
  Click("OfferWindow/Open");
  Click("OfferWindow/Open");
  EXPECT_TRUE(Shown("OfferSet/Details"));
  World.Run(2);
  EXPECT_FALSE(Shown("OfferSet") || Shown("OfferWindow/Open"));
  EXPECT_EQ(World.Count("OfferExpiredEvent"), 1);
}

TEST_F(OfferSets, OfferEndsEvenIfTheComputerSleeps) {
  Give<OfferEndTime>(World.Entity("offer"), In(3600));
  World.Run(2);
  EXPECT_EQ(World.Count("OfferExpiredEvent"), 0);
  Clocks().Real += 3600;  // game time stops while the computer sleeps
  // The world has run for about three seconds in total, so the end is reached through the real
  // clock.
  World.Run(1.1f);
  EXPECT_EQ(World.Count("OfferExpiredEvent"), 1);
}

TEST_F(OfferSets, WindowMarksASetOfThreeAndClosesForAPayment) {
  Add([](GameObject& screen) { return OfferWindow::Build(screen, screen); });
  IEntity& set = World.Entity("set");
  set.AddOwnGroup<StoreGroup>();
  Give<OfferEndTime>(set, In(100));
  Give<OfferSetComponent>(set);
  // The mark belongs to sets of exactly three: it comes with the third offer and goes with the
  // fourth.
  for (bool isMarked : {false, false, true, false}) {
    Offer(1).JoinGroup<StoreGroup>(set);
    EXPECT_EQ(Shown("OfferSet/Triple") != nullptr, isMarked);
  }
  // Deleting one of the four brings the set back to three, and the mark with it.
  World.Engine().DeleteEntity(*EntityLookup::GroupNodesOfType<StoreGroup, NodeWith<OfferPrice>>(set)[0].Entity);
  EXPECT_TRUE(Shown("OfferSet/Triple"));
  // This offer has a group of its own, so it does not count towards the set.
  Offer(1).AddOwnGroup<StoreGroup>();
  Click("OfferWindow/Open");
  EXPECT_FALSE(Shown("OfferSet/Details"));
  Change<OfferEndTime>(set, In(3600.5f));
  EXPECT_EQ(TextOf("OfferSet/Clock/Time"), "1:00:00") << "the end of the offers was moved";
  Send<StoreActionEvent>(User, StoreAction::MethodChosen);
  EXPECT_TRUE(Shown("OfferSet"));
  Send<StoreActionEvent>(User, StoreAction::PaymentStarted);
  EXPECT_FALSE(Shown("OfferSet"));
}

TEST_F(OfferSets, WindowClosesWithItsScreen) {
  const auto window = Add([](GameObject& screen) { return OfferWindow::Build(screen, screen); });
  IEntity& set = World.Entity("set");
  set.AddOwnGroup<StoreGroup>();
  Give<OfferEndTime>(set, In(100));
  Give<OfferSetComponent>(set);
  EXPECT_TRUE(Shown("OfferSet") && BackOverride::IsTaken());
  window->GetGameObject()->SetActive(false);
  EXPECT_FALSE(BackOverride::IsTaken()) << "the next back action would have no visible effect";
  // Opening the screen again does not bring the window back by itself.
  window->GetGameObject()->SetActive(true);
  EXPECT_FALSE(Shown("OfferSet"));
}
