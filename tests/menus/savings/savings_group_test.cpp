/*
 * Checks the panel on which members of a group save towards goals, give each other their surplus
 * and buy what is missing. The fixture spawns the panel with short texts, and helpers create
 * members and record gifts. A member with a PoolRangeComponent is the viewer, from whose side
 * balance, surplus and offers are shown. After amounts are edited in place the tests send
 * EntryValueEvent and run two frames before they read the texts.
 */
#include "menus/savings/savings_group.h"

#include "menus/navigation/navigation_world.h"
#include "menus/savings/savings_views.h"
#include "model/items/item_events.h"
#include "ui/gauges/radial_progress_view.h"
#include "ui/lists/entry_value_event.h"

namespace game {
namespace {

class Savings : public testing::Test, protected NavigationWorld {
 protected:
  Savings() : NavigationWorld({"ContributionProgressSystem", "PendingPurchaseSystem"}) {
    for (auto [key, text] : {std::pair{"savingsToGive", "Give {0}"},
                             {"savingsToBuy", "Buy {0}"},
                             {"savingsGive", "Give"},
                             {"savingsShowPrice", "Show price"},
                             {"savingsPrice", "for {0}"},
                             {"savingsUnit", "{0}"},
                             {"savingsUnits", "{0}"},
                             {"savingsFrom", "from"},
                             {"savingsProgress", "{0} of {1}"},
                             {"savingsAllDone", "All"},
                             {"savingsBuyFor", "{0} for {1}"},
                             {"savingsNoRoom", "No room for {0}"}})
      SetText(key, text);
    panel = Spawn(SavingsPanelPrefab())->GetComponent<SavingsPanel>();
  }

  // Gives the member its components first and then a group of its own, which other members may
  // join.
  IEntity& Member(const char* name, int own, int goal) {
    IEntity& member = Named(name, PoolMemberComponent(), Of<OwnAmountComponent>(own), Of<GoalComponent>(goal),
                            Of<PoolRateComponent>(4, 10));
    member.AddOwnGroup<PoolGroupComponent>();
    Frames(2);
    return member;
  }
  // The goal is fixed at 20 and the range ends at 50, so the viewer's surplus is whatever own
  // exceeds 20 by.
  IEntity& Viewer(int own) {
    IEntity& viewer = Member("Me", own, 20);
    Give(viewer, Of<PoolRangeComponent>(0, 50));
    return viewer;
  }
  // Sets the whole amount given to this receiver and does not add to it, so an amount of 0 takes a
  // gift back. The event is needed because the map is changed in place.
  void Hand(IEntity& giver, const IEntity& receiver, int amount) {
    giver.GetComponentOf<PoolMemberComponent>().Given[receiver.Id()] = amount;
    Send(EntryValueEvent(), giver);
    Frames(2);
  }

  Ref<SavingsPanel> panel;
};

TEST_F(Savings, RowsShowTheMembersAndTheirGifts) {
  EXPECT_TRUE(Shown("Savings/Back")) << "the user is not a member";
  IEntity &me = Viewer(30), &bob = Member("Bob", 1, 10), &eve = Member("<i>Eve", 9, 10);
  Hand(me, bob, 5);
  // A gift to oneself must neither show up as a contribution nor change the balance: 30 - 5 leaves
  // 25.
  Hand(me, me, 7);
  Hand(eve, bob, 5);
  // Bob has 1 + 5 + 5 = 11, but progress stops at his goal of 10.
  EXPECT_THAT(Texts("Progress"), ElementsAre("20 / 20", "10 / 10", "9 / 10"));
  // The brackets in Eve's name are replaced by similar characters, so a name cannot change the
  // style of the text.
  EXPECT_THAT(Texts("Contributors"), ElementsAre("", "<b>10</b> from Me, ‹i›Eve", ""));
  EXPECT_EQ(TextOf("Balance/Value"), "25 / 50");
  // The viewer and Bob have reached their goals and Eve is one short.
  EXPECT_EQ(TextOf("Completed"), "2 of 3");
  EXPECT_EQ(panel->Ring->Target1, 1);
  EXPECT_EQ(AllShown("Separator").size(), 2u);
  for (const auto& row : panel->List->Rows)
    EXPECT_EQ(row->GetComponent<RectTransform>()->Rect().Height, row == panel->List->Rows[0] ? 70 : 150);

  Hand(eve, bob, 0);
  Engine().DeleteEntity(bob);
  // With Bob gone, this gift brings Eve from 9 to 10, and the two members left are both done.
  Hand(me, eve, 1);
  EXPECT_EQ(TextOf("Completed"), "All");
}

TEST_F(Savings, PlayerCanGiveNoMoreThanTheSurplus) {
  Viewer(25);
  Member("Bob", 0, 12);
  IEntity& eve = Member("Eve", 7, 10);
  Push("Select", 1);
  // The surplus is 25 - 20 = 5. Bob needs 12, so all 5 are offered and the balance is previewed as
  // 20.
  EXPECT_EQ(TextOf("Info") + ", " + TextOf("Balance/Value"), "Give <b>5</b>, 20 / 50");
  Push("Select", 2);
  // Eve needs 10 - 7 = 3, which is less than the surplus, so 3 are offered and 22 remain.
  EXPECT_EQ(TextOf("Info") + ", " + TextOf("Balance/Value"), "Give <b>3</b>, 22 / 50");
  EXPECT_FALSE(panel->List->Rows[1]->IsSelected());
  // The share is measured against the viewer's goal of 20, not against Eve's goal of 10.
  EXPECT_FLOAT_EQ(panel->Ring->Target2, 3 / 20.0f);
  // The bar moves over time, so it needs a while to reach 22 / 50 = 0.44 in front and 25 / 50 =
  // 0.5 behind.
  Pass(1);
  EXPECT_FLOAT_EQ(panel->Bar->FrontSlider->Value(), 0.44f);
  EXPECT_FLOAT_EQ(panel->Bar->BackSlider->Value(), 0.5f);

  Push("Cancel", 0);
  EXPECT_TRUE(Texts("Info").empty());
  EXPECT_EQ(TextOf("Balance/Value"), "25 / 50");
  EXPECT_EQ(panel->Ring->Target2, 0);
  EXPECT_TRUE(AllShown("Give").empty()) << "no transfer is shown";
  Push("Select", 2);
  EntityId receiver = 0;
  Watch<PoolGiveEvent>([&](auto& give, IEntity&) { receiver = give.Member; });
  Push("Give", 0);
  EXPECT_EQ(receiver, eve.Id());
  Push("Select", 0);
  EXPECT_FALSE(panel->List->Rows[0]->IsSelected()) << "this member needs nothing";
}

TEST_F(Savings, TwoMembersMayShareAGroup) {
  Viewer(25);
  const IEntity& bob = Member("Bob", 7, 10);
  IEntity& eve = Named("Eve", PoolMemberComponent(), Of<OwnAmountComponent>(9), Of<GoalComponent>(10));
  // Eve gets no group of her own, so the group does not tell her from Bob. Her row must still
  // offer 10 - 9 = 1 and not the 3 that Bob lacks.
  eve.JoinGroup<PoolGroupComponent>(bob);
  Frames(2);
  Push("Select", 2);
  EXPECT_EQ(TextOf("Info"), "Give <b>1</b>");
  Engine().DeleteEntity(eve);
  Frames(2);
  EXPECT_THAT(Texts("Progress"), ElementsAre("20 / 20", "7 / 10"));
}

TEST_F(Savings, MissingAmountMustBeBoughtWithoutASurplus) {
  IEntity& viewer = Viewer(10);
  Member("Bob", 7, 10);
  Push("Select", 1);
  // With 10 of 20 the viewer has nothing to spare, so Bob's missing 3 are to be bought, and the
  // preview adds them: 10 + 3 = 13.
  EXPECT_EQ(TextOf("Info") + ", " + TextOf("Balance/Value"), "Buy <b>3</b>, 13 / 50");
  EXPECT_EQ(TextOf("Actions/Give"), "Show price");
  Push("Give", 0);
  // At the rate of (4, 10), 3 units come to 3 * 10 / 4 = 7.5, which is shown as 8.
  EXPECT_EQ(TextOf("Price/Value"), "for 8");
  EXPECT_EQ(TextOf("Balance/Value"), "10 / 50") << "nothing was bought yet";
  EXPECT_EQ(Count("PoolGiveEvent"), 0);
  // Choosing the row again drops the price, so it has to be asked for anew.
  Push("Select", 1);
  EXPECT_EQ(TextOf("Price/Value"), "(not shown)");
  viewer.GetComponentOf<OwnAmountComponent>().Amount = 48;
  Send(EntryValueEvent(), viewer);
  Frames(2);
  // Now 48 - 20 = 28 can be spared, so the 3 are given and 45 remain.
  EXPECT_EQ(TextOf("Info") + ", " + TextOf("Balance/Value"), "Give <b>3</b>, 45 / 50")
      << "the player now has a surplus";
  EXPECT_EQ(TextOf("Actions/Give"), "Give");
  Give(viewer, Of<PoolOfferComponent>(5, 20));
  // 48 + 5 = 53 would go beyond the range of 50.
  EXPECT_EQ(TextOf("Savings/Buy"), "No room for 5");
}

TEST_F(Savings, BuyButtonShowsAndBuysTheLatestOffer) {
  EXPECT_FALSE(Shown("Savings/Buy"));
  IEntity& viewer = Viewer(10);
  Give(viewer, Of<PoolOfferComponent>(20, 1500));
  EXPECT_EQ(TextOf("Savings/Buy"), "20 for 1,500");
  // Both purchases in this test happen while the offer of 10 for 100 is the latest, so one
  // expectation fits them both.
  Watch<PurchaseItemSecondaryEvent>([&](auto& purchase, IEntity&) {
    EXPECT_EQ(FormatText("{0} for {1}", purchase.Quantity, purchase.Price), "10 for 100");
  });
  IEntity& other = Named("offer", Of<PoolOfferComponent>(10, 100));
  EXPECT_EQ(TextOf("Savings/Buy"), "10 for 100");
  // After the first click the button waits for an answer, so the other two clicks must not buy
  // again.
  for (int clicks = 0; clicks < 3; ++clicks) Push("Buy", 0);
  EXPECT_EQ(Count("PurchaseItemSecondaryEvent"), 1);
  Send(BalanceChangedEvent(), User);
  Pass(0.3f);
  Push("Buy", 0);
  EXPECT_EQ(Count("PurchaseItemSecondaryEvent"), 2) << "the server has answered";
  Engine().DeleteEntity(other);
  // When the latest offer goes away, the earlier one that still exists takes its place.
  EXPECT_EQ(TextOf("Savings/Buy"), "20 for 1,500");
  viewer.RemoveComponentOf<PoolOfferComponent>();
  EXPECT_FALSE(Shown("Savings/Buy"));
}

TEST_F(Savings, OnlyMembersOfAnOpenGroupCanBuyAndGive) {
  IEntity& viewer = Viewer(25);
  Member("Bob", 0, 12);
  Give(viewer, Of<PoolOfferComponent>(5, 20));
  EXPECT_TRUE(panel->BuyButton->Interactable());
  // Closing the group blocks buying while the offer itself stays in place.
  Give(viewer, PoolClosedMarker());
  EXPECT_FALSE(panel->BuyButton->Interactable());
  viewer.RemoveComponentOf<PoolClosedMarker>();
  EXPECT_TRUE(panel->BuyButton->Interactable());
  Push("Select", 1);
  EXPECT_FALSE(AllShown("Give").empty());
  // The viewer leaves while a row is selected, so the open transfer has to disappear along with
  // the right to buy.
  viewer.RemoveComponentOf<PoolMemberComponent>();
  Frames(2);
  EXPECT_TRUE(AllShown("Give").empty());
  EXPECT_FALSE(panel->BuyButton->Interactable());
}

TEST_F(Savings, BarMovesAtItsSpeedAndAcceptsATotalOfZero) {
  Viewer(10);
  Frame();
  // A total of 0 gives no usable fraction. The bar must still hold a normal value afterwards, or
  // the next move could not start from 0.
  panel->Bar->Init(0, 0);
  Frame();
  panel->Bar->Init(1, 2);
  Frame(0.25f);
  // The target is 1 / 2 = 0.5. After a quarter of a second the bar has covered 0.25, which is a
  // speed of one full bar per second.
  EXPECT_FLOAT_EQ(panel->Bar->FrontSlider->Value(), 0.25f);
}

}  // namespace
}  // namespace game
