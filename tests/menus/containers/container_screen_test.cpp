/*
 * Drives a container screen with clicks, server events and entity deletions, and checks what it
 * lists, which buttons it shows and which requests it sends. The fixture puts one box with three
 * contents on sale before each test. Show then builds the screen and lets half a second pass, so
 * stock or ownership that must be there at opening is set up before that call. Later changes are
 * made on the entities themselves, usually followed by a Run that gives the screen time to catch
 * up. The last two tests need no screen and check the links and rows behind it.
 */
#include "menus/containers/container_screen.h"

#include "menus/containers/container_contents.h"
#include "menus/containers/container_rows.h"
#include "menus/items/item_tile_view.h"
#include "menus/items/item_use.h"
#include "menus/items/item_world.h"
#include "menus/items/snap_item_selector.h"
#include "ui/menu/back_override.h"
#include "ui/numbers/prices.h"

using namespace game;

namespace {

using namespace test;

class Containers : public ItemTest {
 protected:
  Containers() : ItemTest({"ContentRowsSystem", "ContainerScreenSystem", "UnitRecordSenderSystem"}) {
    // The members are initialised before this body runs, so the skin exists here. Its grade of 2
    // puts it last in the contents, although the box names it first.
    SetGrade(skin, 2);
  }

  void Show() {
    screen = Make([](GameObject& object) { return BuildContainerScreen(object, false); });
    Run(0.5f);
  }
  std::vector<std::string> Contents() {
    std::vector<std::string> names;
    for (auto& card : screen->GetComponentsInChildren<ContentItemCard>()) names.push_back(card->NameText->Content());
    return names;
  }

  const Item skin = SellFor(SellHull("Hull"), "Rusty"), spray = Sell<ExtraKindMarker>("Skull"),
             paint = Sell<CategoryMarker3>("Green");
  // Declared after the three items because members are initialised in this order and the box takes
  // them as its contents.
  const std::shared_ptr<ContainerItemViewModel> box = SellContainer("Box", 50, {skin, spray, paint});
  Ref<ItemGridScreen> screen;
};

TEST_F(Containers, OnlyAvailableContainersAreListed) {
  // A price of 0 means not for sale, so the owned quantity decides for these three: none, 0 left
  // and 1 left. Of them, the gift alone is expected in the list.
  SellContainer("Not for sale", 0, {});
  Own(SellContainer("Used up", 0, {}), 0);
  Own(SellContainer("Gift", 0, {}), 1);
  SellContainer<VariantMarker>("Variant", 10, {});
  for (EntityId season : {1, 2}) {
    SellContainer<BoundItemMarker>(FormatText("Season {0}", season), 10, {})
        ->Market()
        .AddComponentOf<ItemBindingComponent>()
        .Value = season;
  }
  user.AddComponentOf<ActiveBindingMarker>();
  // With the active binding at 2, Season 1 drops out and Season 2 stays. The owned gift is
  // expected ahead of the containers on sale.
  user.AddComponentOf<ActiveBindingComponent>().Value = 2;
  Show();
  EXPECT_THAT(Names(screen->Items), ElementsAre("Gift", "Box", "Season 2"));
  EXPECT_TRUE(screen->DescriptionPanel->ActiveSelf()) << "the gift has no contents to show";
}

TEST_F(Containers, ContainersAreBoughtInABundleAndOpened) {
  box->Market().AddComponentOf<BundleOfferMarker>();
  // Each offer is an amount and a total price. Bundle1 is the second offer, 3 for 27, and with two
  // offers there is no Bundle2.
  box->Market().AddComponentOf<BundleOfferComponent>().Offers = {{10, 80}, {3, 27}};
  Show();
  EXPECT_FALSE(Shows("Owned/Open") || Shows("Bundles/Bundle2"));
  screen->OpenSelected();
  EXPECT_THAT(Requests(), IsEmpty()) << "the button is hidden one frame later";
  EXPECT_GT(ScreenPointOf(Find("Bundle1")).Y, ScreenPointOf(Find("Bundle0")).Y) << "the cheaper bundle is above";
  // The price is written in place without an event, so the buy button has to pick it up by itself
  // within the next 0.1 s.
  box->Market().GetComponentOf<PrimaryPriceComponent>().Price = 45;
  Run(0.1f);
  EXPECT_THAT(ShownTexts(Find("Offer/Buy")), testing::Contains("45"));
  ClickOn("Bundle1");
  ClickInDialog("Confirmation/Secondary");
  EXPECT_THAT(Requests(), ElementsAre("PurchaseItemSecondaryEvent, User, Box, 3 for 27"));
  Own(box, 3);
  Run(1);
  EXPECT_EQ(screen->CountText->Content(), "3 crates");

  ClickOn("OpenOne");
  EXPECT_THAT(Requests(), ElementsAre("UnitRecord, own Box"));
  // The component marks an opening that waits for its answer; the rewards event below gets it
  // removed.
  EXPECT_TRUE(box->Owned().HasComponentOf<UseOneRequestComponent>());
  SetQuantity(box, 2);
  Engine().ScheduleEventOfType<RewardsReceivedEvent>(user);
  Run(0.5f);
  EXPECT_FALSE(box->Owned().HasComponentOf<UseOneRequestComponent>());
  ClickOn("Owned/Open");
  EXPECT_THAT(Requests(), testing::Contains("OpenContainerEvent, own Box"));
  // Hiding and showing the screen must not forget the pending opening, or the player could ask for
  // a second one before the rewards arrive.
  screen->GetGameObject()->SetActive(false);
  screen->GetGameObject()->SetActive(true);
  Run(0.5f);
  EXPECT_FALSE(Shows("Owned/Open")) << "until the server has answered";
  Own(spray);
  SetQuantity(box, 1);
  Engine().ScheduleEventOfType<RewardsReceivedEvent>(user);
  Run(0.5f);
  EXPECT_TRUE(Shows("Owned/Open"));
  EXPECT_THAT(ShownTexts(screen), testing::IsSupersetOf({"1 crate", "Owned"}));
}

TEST_F(Containers, RewardIsNotMarkedAsOwnedBeforeThePlayerSeesIt) {
  Own(box, 1);
  Show();
  const auto marks = [&] { return std::ranges::count(ShownTexts(screen), "Owned"); };
  EXPECT_EQ(marks(), 0);
  // No opening is pending yet, so the mark appears at once, without a Run.
  Own(paint);
  EXPECT_EQ(marks(), 1);
  ClickOn("Owned/Open");
  // This item arrives while the opening is pending. Its mark is held back, so the count stays at 1
  // until the rewards event raises it to 2.
  Own(spray);
  Run(0.5f);
  EXPECT_EQ(marks(), 1);
  Engine().ScheduleEventOfType<RewardsReceivedEvent>(user);
  Run(0.5f);
  EXPECT_EQ(marks(), 2);
}

TEST_F(Containers, ContentsAreSortedByGradeAndCloseWithTheBackAction) {
  Show();
  EXPECT_THAT(Contents(), ElementsAre("Paint: Green", "Skull", "Skin: Hull Rusty"));
  // Counts the back actions that reach the handler below the screen. While the contents are open,
  // going back closes them and must not get this far.
  int outer = 0;
  BackOverride::Take(Menu, [&] { ++outer; });
  ClickOn("Offer/Look");
  EXPECT_TRUE(paint->HasMarkerEither() && Shows("Contents/Hint"));
  EXPECT_FALSE(screen->BuyPanel->ActiveSelf());
  ClickOn("Selected/Back");
  EXPECT_TRUE(screen->BuyPanel->ActiveSelf());
  EXPECT_EQ(outer, 0);

  ClickOn("Offer/Look");
  // Hiding the screen with its contents open must give up its own back action; otherwise the next
  // Back would end there and the outer handler would miss it.
  screen->GetGameObject()->SetActive(false);
  Menu->Back();
  EXPECT_EQ(outer, 1);
}

TEST_F(Containers, WithdrawnItemsAreNotListed) {
  Engine().DeleteEntity(SellContainer("Seasonal", 10, {paint})->Market());
  // The parent is fetched before the skin is deleted, because the last check is that the skin has
  // also left the hull's children.
  const auto hull = Cast<LinkedItemViewModel>(*skin).Parent();
  Engine().DeleteEntity(skin->Market());
  Show();
  EXPECT_THAT(Names(screen->Items), ElementsAre("Box"));
  EXPECT_THAT(Contents(), ElementsAre("Paint: Green", "Skull"));
  EXPECT_THAT(Cast<ItemModelAccessors>(*hull).Children, IsEmpty());
}

TEST_F(Containers, RewardsGlowUntilThePlayerSelectsAnItem) {
  // A second container screen, as in the store.
  Make([](GameObject& object) { return BuildContainerScreen(object, true); });
  Show();
  const auto glow = screen->GetComponentInChildren<ContainerOpenEffect>()->GetComponent<CanvasGroup>();
  EXPECT_EQ(glow->Alpha, 0);
  Engine().ScheduleEventOfType<RewardsReceivedEvent>(user);
  Run(0.4f);
  EXPECT_EQ(glow->Alpha, 1);
  // This call counts as the player's selection of an item and ends the glow within 0.4 s, well
  // before it would fade by itself.
  paint->QueryServiceForItem();
  Run(0.4f);
  EXPECT_EQ(glow->Alpha, 0);
  Engine().ScheduleEventOfType<RewardsReceivedEvent>(user);
  Run(4);
  EXPECT_EQ(glow->Alpha, 0) << "the glow also ends without a selection";
}

TEST_F(Containers, TileIsRemovedWithItsContainer) {
  IEntity& gift = Own(SellContainer("Gift", 0, {paint}), 1);
  Show();
  EXPECT_EQ(screen->NameText->Content(), "Gift");
  // The gift has no price and is listed through this owned entity alone, so its tile must go and
  // the selection must move to the box.
  Engine().DeleteEntity(gift);
  Run(0.5f);
  EXPECT_EQ(screen->Selector->Count, 1);
  EXPECT_EQ(screen->NameText->Content(), "Box");

  Engine().DeleteEntity(Own(box, 1));
  Run(0.1f);
  EXPECT_TRUE(Shows("Offer/Buy")) << "the last crate was used up, but crates are still sold";
  ClickOn("Offer/Look");
  // The contents are on view at this moment, so the card of the deleted item has to disappear from
  // an open list.
  Engine().DeleteEntity(skin->Market());
  Run(0.5f);
  EXPECT_THAT(Contents(), ElementsAre("Paint: Green", "Skull"));
  Engine().DeleteEntity(box->Market());
  Run(0.1f);
  EXPECT_EQ(screen->Selector->Count, 0);
  EXPECT_FALSE(Shows("Offer")) << "without a container, its buttons would do nothing";
}

TEST_F(Containers, BundlesWithoutARowAreLeftOut) {
  box->Market().AddComponentOf<BundleOfferMarker>();
  // The last row ends up with the third offer, for 4. The offers for 5 and 6 must be dropped, not
  // written over an earlier row.
  box->Market().AddComponentOf<BundleOfferComponent>().Offers = {{2, 1}, {3, 2}, {4, 3}, {5, 4}, {6, 5}};
  Show();
  EXPECT_EQ(screen->BundleRows.back()->StoredAmount, 4);
}

TEST_F(Containers, ItemMayArriveAfterItsContainer) {
  IEntity& late = Entity("Late");
  const auto first = SellContainer("First", 10, {}), smaller = SellContainer("Smaller", 10, {});
  for (auto& container : {first, smaller}) {
    // The contents are put again so that both containers name an entity that has no item
    // components yet. First lists two groups, Smaller one.
    container->Market().RemoveComponentOf<ContainerContentsComponent>();
    Put<ContainerContentsComponent>(container->Market(), [&](auto& contents) {
      contents.Main = {{{{late.Id()}}, ""}};
      if (container == first) contents.Main.push_back({{{Id(paint)}}, ""});
    });
  }
  late.AddComponentOf<ItemIconComponent>();
  late.AddComponentOf<ItemTextComponent>();
  late.AddComponentOf<CategoryMarker3>();
  EXPECT_EQ(ContainerLinks::SourceOf(late), &first->Market());
  // The marker changes the choice of container: without it the link goes to First, with it to
  // Smaller, which has one entry against two.
  late.AddComponentOf<AlwaysListedMarker>();
  EXPECT_EQ(ContainerLinks::SourceOf(late), &smaller->Market());
}

TEST_F(Containers, EachGroupOfContentsHasARow) {
  auto rows = [] {
    std::vector<int> orders;
    for (auto& row : IEngine::NodesOfType<NodeWith<ContentRowOrder>>()) orders.push_back(row.Its->Order);
    return orders;
  };
  EXPECT_THAT(rows(), testing::UnorderedElementsAre(1, 2, 3));
  EXPECT_EQ(ContainerLinks::SourceOf(spray->Market()), &box->Market());
  box->Market().RemoveComponentOf<ContainerContentsComponent>();
  EXPECT_EQ(ContainerLinks::SourceOf(spray->Market()), nullptr);
  // Main and Extra get one group each, with two items in it. A group makes one row whatever its
  // size, and the order of an extra row starts from 100, hence 1 and 101.
  Put<ContainerContentsComponent>(
      box->Market(), [&](auto& contents) { contents.Main = contents.Extra = {{{{Id(paint)}, {Id(skin)}}, ""}}; });
  EXPECT_THAT(rows(), testing::UnorderedElementsAre(1, 101));
}

}  // namespace
