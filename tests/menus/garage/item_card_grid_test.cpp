/*
 * Fills a card grid with boosts in different states of sale and ownership, and checks their order,
 * their texts and the action offered for the selected card. The fixture's members put the items on
 * sale, and its constructor adds a level requirement, a grade, an owned copy and a container
 * before it builds and opens the grid. Tests then change entities or send balance and level events
 * and read the cards again. Choose and DoubleClick are the two ways a player acts on a card.
 */
#include "menus/garage/item_card_grid.h"

#include "menus/items/compact_amount_label.h"
#include "menus/items/item_world.h"
#include "menus/navigation/popup_queue.h"
#include "ui/looks/ui_surface.h"
#include "ui/numbers/prices.h"
#include "ui/popups/popup_base.h"
#include "ui/tooltips/tooltip_prefab.h"

using namespace game;

namespace {

using namespace test;

class CardGrid : public ItemTest {
 protected:
  CardGrid()
      : ItemTest({"ItemCardGridSystem", "ContentRowsSystem", "ItemMarkerSystem", "ItemSummarySystem",
                  "BalancePriceLabelSystem", "TwinMarkerSystem"}) {
    Make(&BuildTooltip);
    Require(locked, 4);
    SetGrade(tokens, 2);
    own = &Own(owned);
    // It has no price, no owner and no container that holds it, so no test expects a card for it.
    Sell<BoostMarker>("Unobtainable");
    // The prize has no price of its own. The box that contains it is what gives it a card and a
    // claim action.
    SellContainer("Box", 10, {prize});
    grid = Make([](GameObject& object) {
      BuildItemCardGrid(object);
      return object.GetComponent<ItemCardGrid>();
    });
    Open();
  }

  void Open() {
    grid->GetComponent<PopupBase>()->Show();
    Run(0.5f);
  }
  ItemList Cards() {
    ItemList items;
    for (auto& card : grid->GetComponentsInChildren<ItemCardView>()) items.push_back(Models().Find(card->ItemId));
    return items;
  }
  Ref<ItemCardView> Card(const Item& item) { return grid->Views.At(Id(item)); }
  /// Selects the item's card, and moves the pointer to another card.
  void Choose(const Item& item) {
    ClickOn(Card(item));
    // The pointer has to leave the card, so that what is checked afterwards follows from the click
    // and not from the pointer resting there.
    MoveTo(Card(item == coins ? tokens : coins));
    Run(0.05f);
  }
  void DoubleClick(const Item& item) {
    Click(Card(item), 0, 2);
    Run(0.5f);
  }

  // The numbers are the primary and the secondary price. Tokens has both and is offered for the
  // secondary one; Owned and Prize have none.
  const Item coins = Sell<BoostMarker>("Coins", 10), tokens = Sell<BoostMarker>("Tokens", 10, 5),
             locked = Sell<BoostMarker>("Locked", 10), owned = Sell<BoostMarker>("Owned"),
             prize = Sell<BoostMarker, AlwaysListedMarker>("Prize");
  Ref<ItemCardGrid> grid;
  IEntity* own = nullptr;
};

TEST_F(CardGrid, CardsAreSortedAndFollowTheServer) {
  EXPECT_THAT(Names(Cards()), ElementsAre("Owned", "Tokens", "Locked", "Coins", "Prize"));
  Own(prize);
  Choose(coins);
  // The selected card disappears while the pointer rests on Tokens, and the selection has to end
  // up on a card that still exists.
  Engine().DeleteEntity(coins->Market());
  Sell<BoostMarker>("New", 1);
  Run(0.1f);
  EXPECT_THAT(Names(Cards()), ElementsAre("Owned", "Prize", "Tokens", "Locked", "New"));
  EXPECT_EQ(grid->SelectedId, Id(tokens));

  grid->GetComponent<PopupBase>()->Close();
  // Clearing during the fade leaves the buttons clickable without a selected item, so each handler
  // has to cope with that.
  grid->Clear();
  for (auto& button : {grid->BuyPrimaryButton, grid->BuySecondaryButton, grid->UseButton, grid->ClaimButton})
    EXPECT_NO_THROW(button->OnClick.Invoke()) << "while it fades";
  Run(0.5f);
  Open();
  EXPECT_EQ(Cards().size(), 5u);
}

TEST_F(CardGrid, TheGridShowsOneActionForTheSelectedCard) {
  const std::pair<Item, std::string> cases[] = {
      {owned, "Use"}, {tokens, "BuySecondary"}, {coins, "BuyPrimary"}, {prize, "Claim"}, {locked, "Requirement"}};
  for (auto& [item, action] : cases) {
    Choose(item);
    // For each chosen card the actions of the other four must be hidden, so that two are not
    // offered at once.
    for (auto& [other, each] : cases) EXPECT_EQ(Shows("Side/" + each), each == action) << item->Name() << ": " << each;
  }
  // Level 4 is what Locked requires. It was chosen last, so the side panel has to switch from the
  // requirement to buying as soon as the event arrives.
  user.GetComponentOf<LevelComponent>().Level = 4;
  Engine().ScheduleEventOfType<LevelChangedEvent>(user);
  EXPECT_TRUE(Shows("Side/BuyPrimary"));
  EXPECT_FALSE(Card(locked)->LockedOverlay->ActiveSelf());
}

TEST_F(CardGrid, CardsShowThePriceUnlessThePlayerOwnsTheItem) {
  auto texts = [&](const Item& item) {
    auto shown = ShownTexts(Card(item));
    return std::vector(shown.begin() + 1, shown.end());  // without the name
  };
  EXPECT_THAT(texts(coins), ElementsAre("10"));
  EXPECT_THAT(texts(tokens), ElementsAre("5"));
  EXPECT_EQ(Card(tokens)->IconImage->GetComponent<Image>()->Color().A, 1) << "what is for sale can be seen";
  // A balance of 9 does not cover the 10 for Coins. Tokens is priced in the other currency and
  // keeps its normal colour.
  user.GetComponentOf<PrimaryBalanceComponent>().Amount = 9;
  Engine().ScheduleEventOfType<BalanceChangedEvent>(user);
  EXPECT_EQ(Card(coins)->Price->GetComponent<Graphic>()->Color(), Color::Red);
  EXPECT_EQ(Card(tokens)->Price->GetComponent<Graphic>()->Color(), UiSurface::Text);

  user.AddComponentOf<AccountReadyMarker>();
  IEntity& own = Own(coins, 1);
  Run(0.05f);
  EXPECT_THAT(texts(coins), ElementsAre("New", "Owned"));
  // Another card is chosen first, so that choosing Coins again is a real change of selection;
  // after it the new mark is gone.
  Choose(tokens);
  Choose(coins);
  EXPECT_THAT(texts(coins), ElementsAre("Owned"));
  Engine().DeleteEntity(own);
  Run(0.05f);
  EXPECT_THAT(texts(coins), ElementsAre("10"));
}

TEST_F(CardGrid, AnOwnedItemShowsWhetherItIsInUseUntilItIsRemoved) {
  Choose(owned);
  EXPECT_EQ(TextOf("Side/UseNote"), "Yours. It works once you press \"Use it\".");
  // The note and the button follow the marker at once, with no frame in between.
  own->AddComponentOf<FlaggedMarker>();
  EXPECT_EQ(TextOf("Side/UseNote"), "It is in use.");
  EXPECT_FALSE(grid->UseButton->Interactable());
  own->AddComponentOf<OwnedQuantityComponent>();
  SetQuantity(owned, 3);
  EXPECT_EQ(TextOf("Side/UseNote"), "It is in use. You have 3.");
  Engine().DeleteEntity(*own);
  EXPECT_THAT(Names(Cards()), ElementsAre("Tokens", "Locked", "Coins", "Prize")) << "it is not for sale";
  EXPECT_FALSE(Shows("Side/UseNote"));
  // Owning it again must bring the card back, although the item was never for sale.
  Own(owned);
  EXPECT_THAT(Names(Cards()), testing::Contains("Owned"));
}

TEST_F(CardGrid, ADoubleClickRunsTheActionOfACard) {
  for (auto& item : {locked, owned, prize}) DoubleClick(item);
  // Locked sends nothing, Owned is mounted, and the claim of the prize leads to its box.
  EXPECT_THAT(Requests(), ElementsAre("MountItemEvent, own Owned", "Link 7, Box"));
  DoubleClick(tokens);
  EXPECT_FALSE(IsActive(grid));
  EXPECT_THAT(ShownTexts(Dialog()), ElementsAre("Buy the boost Tokens?", "Buy", "5", "Cancel"));
  Menu->Back();
  Run(0.5f);
  EXPECT_FALSE(IsActive(Dialog()));
}

TEST_F(CardGrid, PricesFollowTheServerAndTheFirstClickSendsAnEvent) {
  ClickOn(Card(coins));
  EXPECT_EQ(Count("ItemCardSelectedEvent"), 1) << "the pointer had selected it already";
  MoveTo(Card(tokens));
  Run(0.05f);
  // The new prices are written without an event. The card shows the reduced price beside the full
  // one, and the side panel follows because Coins is still selected.
  coins->Market().GetComponentOf<PrimaryPriceComponent>().Price = 3;
  coins->Market().GetComponentOf<PrimaryPriceComponent>().FullPrice = 10;
  Run(0.05f);
  EXPECT_THAT(ShownTexts(Card(coins)), testing::IsSupersetOf({"3", "10"}));
  EXPECT_EQ(grid->PrimaryPriceLabel->Amount, 3);
}

TEST_F(CardGrid, ManyCardsCanBeScrolled) {
  for (int i = 0; i < 20; ++i) Sell<BoostMarker>(FormatText("Boost{0}", i), 10);
  Run(0.1f);
  const auto body = Find("Body")->GetComponent<RectTransform>();
  EXPECT_LT(body->Rect().Height, 1000);
  // The content has to outgrow the body, which keeps its height; otherwise there would be nothing
  // to scroll or the cards would run off the screen.
  EXPECT_GT(grid->CardContainer->GetComponent<RectTransform>()->Rect().Height, 1500);
}

}  // namespace
