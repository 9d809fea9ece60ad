/*
 * Drives the item carousel, the tab screen and the upgrade screen together in a simulated item
 * world. Opening a screen changes the menu's state; a test then calls Step, which activates the
 * screen of that state and lets time pass, so checks on a newly opened screen come after it.
 * Clicks give rise to requests, which are compared as text, and the tests play the server's part
 * by changing or deleting entities directly.
 */
#include "menus/garage/item_screen_navigator.h"

#include "menus/containers/container_rows.h"
#include "menus/garage/item_carousel_screen.h"
#include "menus/garage/item_details_panel.h"
#include "menus/garage/item_tab_screen.h"
#include "menus/items/item_tile_view.h"
#include "menus/items/item_world.h"
#include "menus/items/snap_item_selector.h"
#include "menus/navigation/tab_bar.h"
#include "menus/upgrades/screen/upgrade_screen.h"
#include "ui/dropdowns/option_list.h"
#include "ui/menu/back_override.h"
#include "ui/menu/screen_state.h"

using namespace game;

namespace {

using namespace test;

/// The player has mounted the hull "Light" and the weapon "Gun". The hull "Heavy" needs level 5.
class ItemScreens : public ItemTest {
 protected:
  // The items are member initialisers and exist before this body runs, so their order and level
  // requirement can be set here. The carousel gets its navigator before the first Step.
  ItemScreens() : ItemTest({"NavigatorItemsSystem", "ContentRowsSystem"}) {
    SetOrder(medium, 1);
    SetOrder(heavy, 2);
    Require(heavy, 5);
    navigator = Make(&BuildItemScreenNavigator);
    carousel = Make(&BuildItemCarousel);
    carousel->Navigator = navigator;
    tabs = navigator->ListScreen;
    Mounted(light);
    Mounted(gun);
    Step();
  }

  /// Shows the screen of the menu's current state, as the menu's animator does.
  void Step() {
    carousel->GetGameObject()->SetActive(Menu->State() == ScreenState::ItemCarousel);
    navigator->GetGameObject()->SetActive(Menu->State() == ScreenState::ItemTabs);
    Run(0.5f);
  }
  void Turn(const Item& item) {
    carousel->Selector()->SelectEntity(item, false);
    Run(0.5f);
  }
  std::vector<std::string> Actions() { return ShownTexts(carousel->StateAnimator); }
  std::vector<std::string> Rows() {
    std::vector<std::string> names;
    for (auto& row : tabs->GetComponentsInChildren<ItemDetailsPanel>()) names.push_back(row->NameText->Content());
    return names;
  }
  // Throws instead of returning null, so a test stops at the missing row and not at a later click
  // on nothing.
  Ref<ItemDetailsPanel> Row(const Item& item) {
    for (auto& row : tabs->GetComponentsInChildren<ItemDetailsPanel>()) {
      if (row->Current == item) return row;
    }
    throw KeyNotFoundError(item->Name());
  }

  // The hulls are created as heavy, medium, light; SetOrder is what makes them appear as light,
  // medium, heavy. The second number is the secondary price, as the request for Heavy at 50 shows.
  const Item heavy = SellHull("Heavy", 900, 50), medium = SellHull("Medium", 300, 20), light = SellHull("Light"),
             gun = SellWeapon("Gun");
  Ref<ItemCarouselScreen> carousel;
  Ref<ItemScreenNavigator> navigator;
  Ref<ItemTabScreen> tabs;
};

TEST_F(ItemScreens, TheCarouselShowsTheActionsThatFitTheItem) {
  medium->Market().GetComponentOf<ItemDetailsComponent>().Entries = {{"Speed", 0.5f}, {"Armour", 1}};
  carousel->OpenItemEntryA();
  Step();
  EXPECT_EQ(carousel->SelectedItem(), light);
  EXPECT_THAT(Actions(), ElementsAre("Mounted", "Skins", "Paints"));

  ClickOn(carousel->Selector()->Views[1]);
  EXPECT_THAT(ShownTexts(Find("Side/Details")), testing::IsSupersetOf({"MEDIUM", "Speed", "Armour"}));
  EXPECT_FALSE(IsActive(carousel->DetailRows[2]));
  EXPECT_TRUE(medium->HasMarkerEither());
  EXPECT_TRUE(Shows("Buy/Primary") && !Shows("Buy/Secondary") && !Shows("Buy/Requirement"));

  Turn(heavy);
  EXPECT_THAT(Actions(), testing::Contains("For coins from level 5"));
  // Level 5 blocks only the primary purchase; the secondary one stays open and asks for 50.
  EXPECT_FALSE(Find("Buy/Primary")->GetComponent<Button>()->Interactable());
  ClickOn("Buy/Secondary");
  ClickInDialog("Confirmation/Secondary");
  EXPECT_THAT(Requests(), ElementsAre("PurchaseItemSecondaryEvent, User, Heavy, 1 for 50"));
  Own(heavy);
  Run(1);
  EXPECT_FALSE(heavy->PurchasePending);
  EXPECT_THAT(Actions(), ElementsAre("Mount", "Skins", "Paints"));
  EXPECT_FALSE(carousel->OpenButton->Interactable() || carousel->KindOneButton->Interactable())
      << "skins and paints are those of the mounted hull";
  ClickOn("Owned/Mount");
  // Requests hands out only what was sent since its last call, so the purchase checked above is
  // not listed again.
  EXPECT_THAT(Requests(), ElementsAre("MountItemEvent, own Heavy"));
}

TEST_F(ItemScreens, BuyingAnItemDoesNotMarkAnotherItemAsOwned) {
  carousel->OpenItemEntryA(medium);
  Step();
  ClickOn("Buy/Primary");
  ClickInDialog("Confirmation/Primary");
  // The carousel leaves Medium before its purchase is answered, so the answer arrives while Heavy
  // is shown and must leave Heavy's buy button in place.
  Turn(heavy);
  Own(medium);
  Run(0.5f);
  EXPECT_TRUE(Shows("Buy/Secondary"));
}

TEST_F(ItemScreens, GoingBackShowsTheItemThatWasSelected) {
  Own(medium);
  carousel->OpenItemEntryA();
  Step();
  Turn(medium);
  carousel->OpenSubScreen1();
  Step();
  EXPECT_EQ(tabs->Tab, ItemTab::HullPaints);
  // Opened from the carousel, the tab screen hides the tab bar, and Back leads to the carousel,
  // which must still hold Medium and not fall back to the mounted Light.
  EXPECT_FALSE(IsActive(navigator->Tabs));
  Menu->Back();
  Step();
  EXPECT_EQ(carousel->SelectedItem(), medium);
}

TEST_F(ItemScreens, ThePriceAndTheMountedHullFollowTheServer) {
  carousel->OpenItemEntryA(medium);
  Step();
  // The price is changed in place without an event, so the button must notice it by itself within
  // 0.1 seconds.
  medium->Market().GetComponentOf<PrimaryPriceComponent>().Price = 7;
  Run(0.1f);
  EXPECT_THAT(ShownTexts(Find("Buy/Primary")), testing::Contains("7"));

  navigator->NavigateWithValueB(ItemTab::Skins);
  Step();
  ClickOn("Views/Upgrades");
  light->Owned().RemoveComponentOf<FlaggedMarker>();
  Mounted(medium);
  Run(0.1f);
  EXPECT_EQ(navigator->UpgradeScreen->TitleText->Content(), "Medium");
  // The first pair fixes the element type, which lets the second be a bare braced list. No time
  // passes between a click and its checks, so the upgrade screen has to change its title within
  // the call.
  for (const auto& [click, name] : {std::pair(&TabBar::OnSecondClicked, "Gun"), {&TabBar::OnFirstClicked, "Medium"}}) {
    (*navigator->Tabs.*click)();
    EXPECT_TRUE(IsActive(navigator->UpgradeScreen)) << "without a gap";
    EXPECT_EQ(navigator->UpgradeScreen->TitleText->Content(), name);
  }
}

TEST_F(ItemScreens, AnItemHasAButtonThatOpensItsHullOrWeapon) {
  const Item shells = SellFor<CategoryMarker4>(gun, "Shells", 10);
  Sell<CategoryMarker3>("Grey", 10);
  navigator->NavigateWithValueD(ItemTab::WeaponPaints);
  Step();
  // Grey is tied to no weapon, so there is no parent to open until Shells, sold for Gun, is
  // selected.
  EXPECT_FALSE(Shows("Actions/Parent"));
  ClickOn("Lists/Ammunition");
  ClickOn(Row(shells));
  ClickOn("Actions/Parent");
  Step();
  EXPECT_EQ(carousel->SelectedItem(), gun);
}

TEST_F(ItemScreens, EachTabListsTheItemsForTheMountedHullOrWeapon) {
  // Unobtainable has no price and must stay out, while Skull is listed without one through its
  // marker. Cells belongs to the unmounted Laser. LinkRouteBComponent puts Green among the hull
  // paints; Grey, without it, is a weapon paint.
  SellFor(light, "Rusty", 10);
  SellFor(light, "Unobtainable");
  SellFor(heavy, "Of another hull", 10);
  Sell<CategoryMarker3, LinkRouteBComponent>("Green", 10);
  Sell<CategoryMarker3>("Grey", 10);
  Sell<ExtraKindMarker, AlwaysListedMarker>("Skull");
  SellFor<CategoryMarker4>(gun, "Shells", 10);
  SellFor<CategoryMarker4>(SellWeapon("Laser"), "Cells", 10);
  navigator->NavigateWithValueB(ItemTab::Skins);
  Step();
  EXPECT_THAT(Rows(), ElementsAre("Rusty"));
  EXPECT_FALSE(Shows("Lists/Ammunition"));
  // The order matters, as each click starts from the tab the last one left. Choosing the weapon on
  // HullPaints leads to its paints, and returning to the hull from Ammunition, a list hulls lack,
  // falls back to the skins.
  const std::pair<const char*, const char*> clicks[] = {{"Lists/Sprays", "Skull"},
                                                        {"Lists/HullPaints", "Green"},
                                                        {"Parts/Weapon", "Grey"},
                                                        {"Lists/Ammunition", "Shells"},
                                                        {"Parts/Hull", "Rusty"}};
  for (auto [button, listed] : clicks) {
    ClickOn(button);
    EXPECT_THAT(Rows(), ElementsAre(listed)) << button;
  }
  ClickOn("Views/Upgrades");
  EXPECT_TRUE(IsActive(navigator->UpgradeScreen) && !IsActive(tabs));
  EXPECT_EQ(navigator->UpgradeScreen->Item, light);
  ClickOn("Views/Looks");
  EXPECT_THAT(Rows(), ElementsAre("Rusty"));
}

TEST_F(ItemScreens, WithdrawnItemsDisappearAtOnce) {
  carousel->OpenItemEntryA(medium);
  Step();
  ClickOn("Buy/Primary");
  EXPECT_TRUE(IsActive(Dialog()));
  // No time runs between the deletion and the check, so the dialog must close and release the back
  // override in the same call.
  Engine().DeleteEntity(medium->Market());
  EXPECT_FALSE(IsActive(Dialog()) || BackOverride::IsTaken());
  Run(0.5f);
  EXPECT_EQ(carousel->Selector()->Count, 2);
  EXPECT_EQ(carousel->SelectedItem(), light);
  EXPECT_THAT(Actions(), testing::Contains("Mounted"));

  const Item rusty = SellFor(light, "Rusty", 10), shiny = SellFor(light, "Shiny", 20);
  navigator->NavigateWithValueB(ItemTab::Skins);
  Step();
  ClickOn(Row(rusty));
  Engine().DeleteEntity(rusty->Market());
  Run(0.5f);
  EXPECT_THAT(Rows(), ElementsAre("Shiny"));
  EXPECT_FALSE(tabs->PrimaryBuyButton->ActiveSelf());

  // Medium is gone already, so this leaves no hull at all; both screens must cope with that, and
  // the carousel shows no actions.
  for (auto& hull : {light, heavy}) Engine().DeleteEntity(hull->Market());
  Step();
  ClickOn("Parts/Hull");
  carousel->OpenItemEntryA();
  Step();
  EXPECT_THAT(Actions(), IsEmpty());
}

TEST_F(ItemScreens, AListKeepsItsPlaceAndSelectionWhenItemsChange) {
  // Creates Skin 10 to Skin 49; with Skin 91 that is 41 options, 42 after Skin 90 is added and 41
  // again after the withdrawal.
  for (int i = 0; i < 40; ++i) SellFor(light, FormatText("Skin {0}", 10 + i), 10);
  const Item withdrawn = SellFor(light, "Skin 91", 10);
  navigator->NavigateWithValueB(ItemTab::Skins);
  Step();
  ClickOn(tabs->GetComponentInChildren<ItemDetailsPanel>());
  const Item selected = tabs->Selected;
  const auto rows = tabs->ListView->GetComponent<RectTransform>();
  // Scrolls far from the top, so a rebuilt list that starts over at 0 would be noticed.
  rows->SetAnchoredPosition({0, 1200});
  SellFor(light, "Skin 90", 10);
  Run(0.5f);
  EXPECT_EQ(tabs->ListView->Options().size(), 42u);
  EXPECT_EQ(rows->AnchoredPosition().Y, 1200);
  Engine().DeleteEntity(withdrawn->Market());
  Run(0.5f);
  EXPECT_EQ(tabs->ListView->Options().size(), 41u);
  EXPECT_EQ(rows->AnchoredPosition().Y, 1200);
  EXPECT_EQ(tabs->Selected, selected);
}

TEST_F(ItemScreens, ARowIsBoughtThenMountedOrLeadsToItsContainer) {
  const Item rusty = SellFor(light, "Rusty", 10), rare = SellFor(light, "Rare");
  rare->Market().AddComponentOf<AlwaysListedMarker>();
  // Rare is in all three containers at the same price. The button leads to Small box, the one with
  // the fewest items (1 against 2 and 3), although it is neither the first nor the last created.
  SellContainer("Large box", 10, {rusty, rare});
  SellContainer("Small box", 10, {rare});
  SellContainer("Huge box", 10, {rusty, rare, heavy});
  navigator->NavigateWithValueB(ItemTab::Skins);
  Step();
  ClickOn(Row(rare));
  EXPECT_THAT(ShownTexts(Row(rare)), ElementsAre("Rare", "In crates"));
  ClickOn(tabs->OfferButton);
  EXPECT_THAT(Requests(), ElementsAre("Link 7, Small box"));

  ClickOn(Row(rusty));
  ClickOn(tabs->PrimaryBuyButton);
  ClickInDialog("Confirmation/Primary");
  Own(rusty);
  Run(1);
  EXPECT_FALSE(tabs->PrimaryBuyButton->ActiveSelf());
  ClickOn(tabs->OwnedActionButton);
  EXPECT_THAT(Requests(), ElementsAre("PurchaseItemEvent, User, Rusty, 1 for 10", "MountItemEvent, own Rusty"));
  rusty->Owned().AddComponentOf<FlaggedMarker>();
  Run(0.5f);
  EXPECT_THAT(ShownTexts(Row(rusty)), ElementsAre("Rusty", "Mounted"));
  EXPECT_FALSE(tabs->OwnedActionButton->ActiveSelf());
}

}  // namespace
