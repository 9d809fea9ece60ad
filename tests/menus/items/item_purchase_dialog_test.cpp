/*
 * Runs the purchase dialog through simulated clicks and time steps and compares the texts shown
 * and the requests sent. The dialog asks for confirmation, reports a shortfall or tells of a
 * payment under way, depending on price, balance and earlier purchases. A buy button ignores
 * clicks just after opening, hence the Run(0.3f) before them. Requests hands over what was sent
 * since it was last asked. The shortfalls follow from a balance of 1000 coins and 100 gems.
 */
#include "menus/items/item_world.h"
#include "menus/items/pending_purchase.h"
#include "ui/menu/back_override.h"

using namespace game;

namespace {

using namespace test;

struct PurchaseDialog : ItemTest {
  PurchaseDialog() : ItemTest({"PurchaseBalanceSystem", "PendingPurchaseSystem"}) {}
};

TEST_F(PurchaseDialog, DoubleClickBuysOnceAndClosesTheDialog) {
  const Item skin = SellFor(SellHull("Hull"), "Rusty", 1000);
  Dialog()->Show(skin, {});
  EXPECT_THAT(ShownTexts(Dialog()),
              ElementsAre("Buy Hull Rusty Skin?", "Buy", testing::MatchesRegex("1.*000"), "Cancel"));
  Run(0.3f);
  Click(Dialog()->PrimaryConfirmButton, 0, 2);
  // Closing takes about a second after the click: the dialog is there after 0.9 s and gone after
  // 1.1 s.
  Run(0.9f);
  EXPECT_TRUE(IsActive(Dialog())) << "a click where the button was would reach the screen below";
  Run(0.2f);
  EXPECT_THAT(Requests(), ElementsAre("PurchaseItemEvent, User, Rusty, 1 for 1000"));
  EXPECT_TRUE(skin->PurchasePending);
  EXPECT_FALSE(IsActive(Dialog()));
  EXPECT_FALSE(BackOverride::IsTaken());
}

TEST_F(PurchaseDialog, ItemCanBeBoughtAgainOnlyAfterTheServerAnswers) {
  const Item crate = Sell("Crate", 100);
  // Returns the number of requests made by this one attempt, 0 when the dialog refuses.
  const auto buy = [&] {
    Dialog()->Show(crate, {});
    Run(0.3f);
    ClickInDialog("Confirmation/Primary");
    return Requests().size();
  };
  EXPECT_EQ(buy(), 1u);
  EXPECT_EQ(buy(), 0u);
  EXPECT_THAT(ShownTexts(Dialog()), testing::Contains("Your last payment is still under way."));
  // A change of balance counts as the server's answer and ends the wait; without one, the Patience
  // time does.
  Engine().ScheduleEventOfType<BalanceChangedEvent>(user);
  Run(0.4f);
  EXPECT_FALSE(Shows("Confirmation/StillBuying"));
  EXPECT_EQ(buy(), 1u);
  Run(PendingPurchaseComponent::Patience);
  EXPECT_EQ(buy(), 1u) << "the server has refused without an answer";
}

TEST_F(PurchaseDialog, ItemIsBoughtAtTheShownPrice) {
  const Item hull = SellHull("Hull", 1000);
  hull->DiscountPercent = 15;
  Dialog()->Show(hull, {});
  EXPECT_THAT(ShownTexts(Dialog()), testing::Contains("850"));
  hull->DiscountPercent = 0;
  // Opened at 15 percent off, so at 850, the dialog must follow the price while open, as the
  // request carries the shown amount.
  Run(0.3f);
  EXPECT_THAT(ShownTexts(Dialog()), testing::Contains("1,000")) << "the server would charge the new price";
  ClickInDialog("Confirmation/Primary");
  EXPECT_THAT(Requests(), ElementsAre("PurchaseItemEvent, User, Hull, 1 for 1000"));
}

TEST_F(PurchaseDialog, SeveralItemsAreBoughtWithTokens) {
  // The given price of 100 is for all 3 together and replaces the item's own 40; it just equals
  // the balance.
  Dialog()->ShowWithPrice(Sell<BoostMarker>("Boosts", 0, 40), {}, 100, 3);
  EXPECT_THAT(ShownTexts(Dialog()), ElementsAre("Buy 3 Boosts?", "Buy", "100", "Cancel"));
  ClickInDialog("Confirmation/Secondary");
  EXPECT_THAT(Requests(), IsEmpty()) << "the second half of a double click on \"Buy\"";
  Run(0.3f);
  ClickInDialog("Confirmation/Secondary");
  EXPECT_THAT(Requests(), ElementsAre("PurchaseItemSecondaryEvent, User, Boosts, 3 for 100"));
}

TEST_F(PurchaseDialog, DialogShowsTheMissingAmountAndOffersMore) {
  Dialog()->Show(SellHull("Hull", 1001), {});
  EXPECT_THAT(ShownTexts(Dialog()), ElementsAre("Not enough coins: you lack 1.", "Get more", "Cancel"));
  ClickInDialog("PrimaryShortfall/GetMore");
  EXPECT_EQ(Count("CurrencyShortfallEvent"), 1);

  // Without an item the dialog can still report a shortfall: 130 against 100 gems leaves 30
  // missing.
  Dialog()->ShowWithPrice(nullptr, {}, 130);
  EXPECT_THAT(ShownTexts(Dialog()), ElementsAre("Not enough gems: you lack 30.", "Get more", "Cancel"));
  ClickInDialog("SecondaryShortfall/GetMore");
  EXPECT_EQ(Count("PurchaseDialogBackEvent"), 1);
  EXPECT_THAT(Requests(), IsEmpty());
}

TEST_F(PurchaseDialog, ReopenedDialogKeepsNothingFromThePreviousUse) {
  const Item hull = SellHull("Hull", 10);
  int closed = 0;
  Dialog()->Show(hull, {}, {}, [&] { ++closed; });
  Run(0.3f);
  Menu->Back();
  Run(0.1f);  // the dialog is still closing
  // This use passes no closing callback, so one left over from the first would raise closed to 2.
  Dialog()->ShowShortfall(1500);
  Run(0.5f);
  EXPECT_THAT(ShownTexts(Dialog()), testing::Contains("Not enough coins: you lack 500."));
  Menu->Back();
  EXPECT_EQ(closed, 1);
}

TEST_F(PurchaseDialog, DialogClosesWhenThePlayerGetsTheItemInAnotherWay) {
  const Item hull = SellHull("Hull", 10);
  Dialog()->Show(hull, {});
  Own(hull);
  Run(0.5f);
  // A dialog that closes by itself must also give up the back override, as it does after a
  // purchase.
  EXPECT_FALSE(IsActive(Dialog()) || BackOverride::IsTaken());
}

TEST_F(PurchaseDialog, DialogClosesWhenTheItemLosesItsPrice) {
  const Item hull = SellHull("Hull", 10);
  Dialog()->Show(hull, {});
  hull->MarketEntity()->RemoveComponentOf<PrimaryPriceComponent>();
  Run(0.1f);
  EXPECT_FALSE(IsActive(Dialog())) << "nothing is sold for 0 coins";
}

TEST_F(PurchaseDialog, DialogFollowsTheBalanceUntilThePlayerConfirms) {
  const auto pay = [&](std::int64_t left) {
    user.GetComponentOf<PrimaryBalanceComponent>().Amount = left;
    Engine().ScheduleEventOfType<BalanceChangedEvent>(user);
    Run(0.05f);
  };
  Dialog()->Show(SellHull("Hull", 1000), {});
  pay(999);
  EXPECT_THAT(ShownTexts(Dialog()), testing::Contains("Not enough coins: you lack 1."));
  pay(1000);
  ClickInDialog("Confirmation/Primary");
  Dialog()->Show(SellHull("Other", 1000), {});
  Run(0.3f);
  Click(Dialog()->PrimaryConfirmButton);
  // Too short for the dialog to close, so it is still shown when the balance drops to 0 and must
  // not turn into a shortfall.
  Run(0.02f);
  pay(0);
  EXPECT_THAT(ShownTexts(Dialog()), testing::Contains("Buy Other?")) << "the player has already paid";
}

}  // namespace
