/*
 * Drives the store's offer panels through a simulated world: a test builds a panel, gives entities
 * components or sends events, presses buttons by path and reads back the texts shown. Components
 * on the offer, the item or the user hold the state, so a panel has to notice one being added,
 * removed or changed. Several panels share the back action and the purchase pages, which is why
 * many tests end with a check of what is still open. Events pile up until TakeSent or TakeNames
 * empties the record, so setup events are dropped before the ones under test.
 */
#include "menus/garage/item_slot_components.h"
#include "menus/garage/item_slot_screen.h"
#include "menus/store/currency_exchange.h"
#include "menus/store/offers/discount_offer.h"
#include "menus/store/offers/offer_badges.h"
#include "menus/store/offers/offer_contents.h"
#include "menus/store/offers/offer_list.h"
#include "menus/store/offers/offer_notice.h"
#include "menus/store/paged_item_carousel.h"
#include "menus/store/payment/purchase_events.h"
#include "menus/store/store_cards.h"
#include "menus/store/store_carousel.h"
#include "menus/store/store_details.h"
#include "menus/store/store_options.h"
#include "menus/store/store_test.h"
#include "model/items/item_events.h"
#include "services/application/language_setting.h"
#include "ui/lists/selection_events.h"
#include "ui/menu/back_override.h"

using namespace game;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

class Offers : public test::StoreTest {
 protected:
  // An offer with 100 seconds left and a percent badge. SpecialOfferMarker is left to the caller,
  // so a test can choose whether it comes before or after the carousel is built.
  IEntity& Special(double price, int percent) {
    IEntity& offer = Offer(price);
    Give<OfferEndTime>(offer, In(100));
    Give<OfferBadgeNumber>(offer);
    Give<OfferBadges>(offer, percent);
    return offer;
  }
  using Counts = OrderedMap<EntityId, std::int64_t>;
};

}  // namespace

// Fractions of a second are dropped, not rounded: 3661.9 counts as 3661, which is 1 hour, 1 minute
// and 1 second. Hours are neither padded nor wrapped into days, so 100000 seconds give 27 hours,
// 46 minutes and 40 seconds.
TEST(OfferCountdown, WritesWholeHoursMinutesAndSeconds) {
  EXPECT_EQ(OfferCountdown::FormatTime(3661.9), "1:01:01");
  EXPECT_EQ(OfferCountdown::FormatTime(59.99), "0:00:59");
  EXPECT_EQ(OfferCountdown::FormatTime(100000), "27:46:40");
}

TEST_F(Offers, TheListIsSortedAndFollowsThePromotion) {
  // 600 with a bonus of 50 is listed as 650. This offer is added first yet listed second, because
  // the smaller amount comes first.
  Offer(10, 600, 50);
  Add(&OfferListPanel::Build);
  Raise();
  IEntity& small = Offer(0.5, 5);
  EXPECT_EQ(Listed("Offers"), "5 ◆|650 ◆");
  Method("own", "direct");
  ClickChild("Offers", 1);
  EXPECT_EQ(Listed("Entries"), "own direct");

  // The factors are 0.25 for the price and 1.5 for the amount. 5 becomes 7.5, shown as 8, and 600
  // becomes 900 plus the unchanged bonus of 50, so 950; the bonus is not multiplied.
  Give<OfferQuantity>(User, In(60), 0.25f, 1.5f, true);
  World.Run(0.3f);
  EXPECT_FALSE(Shown("Purchase")) << "it named the old price";
  EXPECT_EQ(Listed("Offers"), "8 5 ◆|950 650 ◆");
  // The new price stands before the old one: 0.5 times 0.25 is 0.125, written here as 0.12.
  EXPECT_EQ(TextOf(FormatText("Offer{0}/Tag/Price", small.Id())), "0.12 0.50 EUR");
  EXPECT_EQ(FactorsOf(Offer(1)).PriceFactor, 0.25) << "a later offer has it too";
  // Taking the component away must bring back the plain amounts, and the deleted offer must lose
  // its row in the same update.
  User.RemoveComponentOf<OfferQuantity>();
  World.Engine().DeleteEntity(small);
  World.Frame();
  EXPECT_EQ(Listed("Offers"), "650 ◆");
}

TEST_F(Offers, TheExchangeNeedsBothAmountsAndTheBalance) {
  // With a balance of 3 and a rate of 100, at most 300 can be received.
  Give<SecondaryBalanceComponent>(User, 3);
  Give<CurrencyRateComponent>(User, 100);
  const auto confirmation = Add(&ConfirmSpendPanel::Build);
  const auto form = Add([&](GameObject& screen) { return CurrencyExchangePanel::Build(screen, confirmation); });
  // Puts the question after the form among its siblings, so that it is drawn on top although it
  // was built first.
  confirmation->GetTransform()->Parent()->SetAsLastSibling();
  // Typing in one field rewrites the other. Received amounts are rounded down to whole units to
  // spend: 250 gives 2, and 50 gives 0, which cannot be confirmed. Text that is no number counts
  // as 0. Spending 4 exceeds the balance, while exactly 3 is allowed. That case stands last
  // because the confirmation below uses the amounts it leaves in the form.
  const std::tuple<const char*, const char*, const char*, bool> cases[] = {{"Spend", "4", "4 400", false},
                                                                           {"Receive", "250", "2 250", true},
                                                                           {"Receive", "50", "0 50", false},
                                                                           {"Spend", "x", "x 0", false},
                                                                           {"Spend", "3", "3 300", true}};
  for (const auto& [input, text, both, isPossible] : cases) {
    Enter(FormatText("Form/{0}", input), text);
    EXPECT_EQ(TextOf("Form/Spend") + " " + TextOf("Form/Receive"), both);
    EXPECT_EQ(CanPress("Form/Confirm"), isPossible) << both;
  }
  Click("Form/Confirm");
  EXPECT_EQ(TextOf("ConfirmSpend/Count") + " " + TextOf("ConfirmSpend/Price"), "3 300");
  TakeSent();
  platform::Click(Shown("ConfirmSpend/Confirm"), 0, 2);
  World.Run(0.1f);
  EXPECT_THAT(TakeNames(), ElementsAre("SpendConfirmedEvent"));
  EXPECT_EQ(Last<SpendConfirmedEvent>().Count, 3);
  // Opens the question again, so that hiding the form has something to close. Both the question
  // and its hold on the back action must go.
  Click("Form/Confirm");
  Shown("Form")->SetActive(false);
  World.Run(0.1f);
  EXPECT_FALSE(Shown("ConfirmSpend") || BackOverride::IsTaken()) << "the question stays with its page";
  form->GetGameObject()->SetActive(true);

  // A shortfall is rounded up, unlike typed amounts: 101 at a rate of 100 needs 2 units, so the
  // form proposes 200. The form has to be active again before this event.
  Send<CurrencyShortfallEvent>(User, 101);
  EXPECT_EQ(World.Menu->State(), ScreenState::Store);
  EXPECT_EQ(TextOf("Form/Receive"), "200") << "100 would not be enough";
}

TEST_F(Offers, ADiscountIsAnnouncedAndItsConfirmationKeepsTheBackAction) {
  Add([](GameObject& screen) { return DiscountOfferSlot::Build(screen, screen); });
  Raise();
  Give<SpecialOfferMethodMarker>(Method("bank", "bank"));
  IEntity& offer = Offer(9.99);
  Give<SpecialOfferMarker>(offer);
  Give<DiscountFraction>(offer, 0.25f);
  Give<OfferEndTime>(offer, In(3661.9f));
  // Given last, when the offer already has its fraction and end time, because the mark is read
  // straight afterwards without running a frame.
  Give<DiscountThemeComponent>(offer, 3);
  EXPECT_EQ(TextOf("Mark") + " " + TextOf("Mark/Time"), "Percent off: 25 1:01:01");
  DiscountQuery query;
  // The query is filled in by whoever handles it before ScheduleEvent returns, so it can be read
  // on the next line.
  World.Engine().ScheduleEvent(query, offer);
  EXPECT_EQ(query.Discount, 0.25f);
  Click("Mark");
  // 9.99 less a quarter is 7.4925, shown as 7.49. The confirmation further down has to name this
  // reduced price too.
  EXPECT_EQ(Listed("Discount"), "-25%|9.99|7.49 EUR|Buy|Close");
  Click("Discount/Buy");
  ClickChild("Entries", 0);
  Send<PurchaseDoneEvent>(User, "OK");
  EXPECT_EQ(TextOf("Done/Price"), "7.49 EUR");
  // The purchase uses up the discount, so its window and mark go while the confirmation stays. The
  // back press must then reach the confirmation instead of being caught by the closed window.
  EXPECT_FALSE(Shown("Discount") || Shown("Mark"));
  Back();
  EXPECT_FALSE(Shown("Purchase"));
}

TEST_F(Offers, AWindowOpensOnceByItselfAndClosesWhenItsTimeIsUp) {
  Add([](GameObject& screen) { return OfferWindow::Build(screen, screen); });
  IEntity& set = World.Entity("set");
  set.AddOwnGroup<StoreGroup>();
  // Offers belong to a set by joining its StoreGroup; the set itself carries the end time.
  Offer(1).JoinGroup<StoreGroup>(set);
  Give<OfferEndTime>(set, In(3));
  // This component makes the window open by itself, so the set gets its group, offer and end time
  // first. OfferLinkEvent shows that it opened without a click.
  Give<OfferSetComponent>(set);
  EXPECT_THAT(TakeNames(), ElementsAre("OfferLinkEvent"));
  Back();
  EXPECT_FALSE(Shown("OfferSet"));
  Click("OfferWindow/Open");
  // A second press must leave the window open; the button does not toggle it.
  Click("OfferWindow/Open");
  EXPECT_TRUE(Shown("OfferSet/Details"));
  World.Run(2);
  EXPECT_FALSE(Shown("OfferSet") || Shown("OfferWindow/Open"));
  // The end of the set is reported once, although both the window and its button react to it.
  EXPECT_EQ(World.Count("OfferExpiredEvent"), 1);
}

TEST_F(Offers, ACardLeadsToTheContentsUntilTheOfferEnds) {
  Add(&OfferTimerSlot::Build);
  Add(&OfferContentsPanel::Build);
  IEntity &offer = Offer(4.5, 100, 20), &main = Item("Otto");
  Give<OfferLabels>(offer);
  Give<OfferContents>(offer, std::vector{Item("Wagon").Id(), User.Id()});  // the user is no item
  // The main item is counted here as well, but it has its own place on the page and is not
  // repeated in the rows, which hold Tower, Wagon and Gems.
  Give<OfferItemCounts>(offer, Counts{{main.Id(), 1}, {Item("Tower").Id(), 3}});
  Give<OfferExtraAmount>(offer, 0, 0);
  Give<OfferEndTime>(offer, In(3));
  Give<OfferMainItemComponent>(offer, main.Id(), "The Otto", "Fast", 1);
  // The page names the offer's own price: Buy reads 4.5 EUR, not 9.
  FactorsOf(offer).PriceFactor = 2;
  Click("TimedOffer/Card");
  EXPECT_EQ(World.Menu->State(), ScreenState::BattleResult);
  EXPECT_EQ(Listed("OfferContents/Main") + "|" + TextOf("OfferContents/Buy"), "The Otto|Fast|4.5 EUR");
  EXPECT_THAT(Listed("OfferContents/Rows"), testing::MatchesRegex(".*Tower.*\\|.*Wagon.*\\|Gems"));
  // When the time is up the page is left for Home, so the player is not kept on an offer that can
  // no longer be bought.
  World.Run(3);
  EXPECT_EQ(World.Menu->State(), ScreenState::Home);
  EXPECT_FALSE(Shown("TimedOffer/Card"));
}

TEST_F(Offers, TheCarouselHasACardForEachSpecialOfferAndSale) {
  IEntity &plain = Special(0.125, 0), &bundle = Special(10, 20), &hull = Item("Otto");
  // One offer is marked before the carousel exists and the other afterwards, which covers both the
  // first filling and later additions.
  Give<SpecialOfferMarker>(plain);
  const auto carousel = Add(&BuildStoreCarousel);
  Raise();
  Give<OfferItemCounts>(bundle, Counts{{hull.Id(), 2}});
  Give<BundleComponent>(bundle, 2);
  // The marker comes after the bundle's contents, so they are in place when the card is made.
  Give<SpecialOfferMarker>(bundle);
  Give<ItemSaleComponent>(hull, 500, 300);
  World.Run(0.1f);
  // Two special offers and one item on sale. The sale needs no marker, just ItemSaleComponent with
  // the old price of 500 and the new one of 300; the card writes the new price first.
  EXPECT_EQ(carousel->ItemCount, 3);
  EXPECT_EQ(TextOf("OfferCard (copy)/Tag/RegularPrice"), "0.13 EUR");
  EXPECT_EQ(TextOf("BundleCard (copy)/Title") + ": " + Listed("BundleCard (copy)/Rows"), "A bundle of 2: Otto");
  EXPECT_EQ(TextOf("StoreItemCard (copy)/Tag/Price"), "300 500 ◆");
  Click("OfferCard (copy)");
  EXPECT_EQ(Popup->Offer.get(), &plain);
  // The card has to go with its entity at once, since the count is read without running a frame.
  World.Engine().DeleteEntity(bundle);
  EXPECT_EQ(carousel->ItemCount, 2);
}

TEST_F(Offers, ACardIsDrawnAnewOnlyForAnotherPrice) {
  const auto card = platform::Object::Instantiate(StoreOfferCard::Prefab(), World.Canvas->GetTransform());
  IEntity& offer = Special(10, 20);
  offer.GetComponentOf<OfferBadges>().ShowContents = true;
  // No entity has the id 999, so the contents cannot be named and the card writes "+ a surprise"
  // instead.
  Give<OfferContents>(offer, std::vector<EntityId>{999});
  card->Show(offer);
  EXPECT_EQ(TextOf("Percent") + TextOf("RegularPrice") + TextOf("Contents"), "-20%(not shown)+ a surprise");
  // The title is changed in place, and Show with the same price keeps the old drawing. Once the
  // amount goes from 10 to 11 the card is redrawn and picks up the new title as well. A change to
  // anything but the price is therefore not seen until then.
  offer.GetComponentOf<OfferDescription>().Title = "Other";
  card->Show(offer);
  EXPECT_EQ(card->TitleText->Content(), "Title");
  offer.GetComponentOf<OfferPrice>().Amount = 11;
  card->Show(offer);
  EXPECT_EQ(card->TitleText->Content(), "Other");
}

TEST_F(Offers, SmallCardsShowTheirNumbers) {
  const Ref<Transform> canvas = World.Canvas->GetTransform();
  const auto tile = platform::Object::Instantiate(DiscountLabel::Prefab(), canvas);
  // Halves go to the even neighbour: 12.5 becomes 12 and 37.5 becomes 38. Plain rounding up would
  // give 13 for the first.
  for (auto [fraction, text] : {std::pair(0.125f, "12%"), std::pair(0.375f, "38%")}) {
    tile->SetDiscount(fraction);
    EXPECT_EQ(tile->PercentLabel->Content(), text);
  }

  IEntity& item = Item("Crate");
  const auto pack = platform::Object::Instantiate(ItemTableView::Prefab(), canvas);
  // The reference is kept so that the prices can be filled in after the first Show, which has to
  // cope with an empty list.
  auto& packs = Give<ItemPacksComponent>(item);
  pack->Show(item);
  EXPECT_EQ(pack->TitleText->Content(), "") << "it has no prices yet";
  packs.Prices = {{1, 10}, {5, 40}};
  pack->Show(item);
  // Of the two packs, the larger one is shown: 5 pieces for 40.
  EXPECT_EQ(pack->TitleText->Content() + ", " + pack->DetailText->Content(), "5 pieces, 40 ◆");

  const auto gift = platform::Object::Instantiate(ClaimableOfferCell::Prefab(), canvas);
  Give<GiftCountsComponent>(item, 1, 2);
  gift->Bind(item);
  Click("Claim");
  EXPECT_THAT(TakeNames(), ElementsAre("ClaimOfferEvent"));
  // The cell follows the marker without another Bind: it fades to 0.2, locks its button and shows
  // the 7, and taking the marker away restores it.
  Give<ClaimedMarker>(item, 7);
  EXPECT_EQ(std::tuple(gift->Group->Alpha, CanPress("Claim"), TextOf("Claimed")), std::tuple(0.2f, false, "7"));
  item.RemoveComponentOf<ClaimedMarker>();
  EXPECT_EQ(gift->Group->Alpha, 1);
}

TEST_F(Offers, TheDetailsOfAnItemSellItsOffer) {
  const auto details = Add(&StoreDetailsView::Build);
  Raise();
  Method("bank", "bank");
  IEntity &item = Item("Otto"), &offer = Offer(2);
  Give<OfferItemCounts>(offer, Counts{{item.Id(), 4}});
  // Links the item to the offer that sells it; the count of 4 comes from the offer, not from the
  // item.
  Give<OfferReference>(item, offer.Id());
  Send<RowSelectedEvent>(item);
  // Selecting the same item twice must not list it twice.
  Send<RowSelectedEvent>(item);
  EXPECT_EQ(Listed("Stats/List"), "Otto");
  Click("Details/Buy");
  EXPECT_EQ(Listed("Entries"), "bank bank");
  ClickChild("Entries", 0);
  Send<PurchaseDoneEvent>(User, "OK");
  EXPECT_EQ(TextOf("Done/Code"), "OK");
  EXPECT_EQ(std::pair(details->Stats->EntityPanel->Id, details->Stats->EntityPanel->Count), std::pair(item.Id(), 4));
  // Wagon has no OfferReference, so the offer part has to be hidden rather than left as it was for
  // Otto.
  Send<RowSelectedEvent>(Item("Wagon"));
  EXPECT_FALSE(Shown("ItemOffer/Details")) << "its button would sell the item before";
}

TEST_F(Offers, MarksFollowNewsLevelAndPromotion) {
  const auto indicator = Add(&StoreIndicator::Build);
  indicator->Icons = {{"sale", nullptr}};
  // Joins the names of the visible marks in a fixed order, so one comparison also proves that the
  // others are hidden.
  auto shown = [] {
    std::string names;
    for (std::string name : {"News", "Urgent", "Icon", "Reduced", "Multiple"})
      names += Shown("StoreMarks/" + name) ? name : "";
    return names;
  };
  EXPECT_EQ(shown(), "");
  Give<StoreNewsComponent>(User, true);
  // A price factor of 0.8 shows Reduced, while an amount factor of 1.0 changes nothing and leaves
  // Multiple hidden.
  Give<OfferQuantity>(User, In(60), 0.8f, 1.0f, true);
  EXPECT_EQ(shown(), "UrgentReduced");
  User.RemoveComponentOf<OfferQuantity>();
  auto& level = Give<LevelComponent>(User, 2);
  // The required level is 3 and the player has 2, which hides the marks, news included.
  Give<StoreLevelComponent>(User, "3");
  EXPECT_EQ(shown(), "");
  level.Level = 3;
  // Writing the field tells nobody; the event is what makes the indicator compare the levels
  // again.
  Send<LevelChangedEvent>(User);
  EXPECT_EQ(shown(), "Urgent");
  level.Level = 2;
  Send<LevelChangedEvent>(User);
  User.RemoveComponentOf<StoreLevelComponent>();
  // Level 2 would be too low for the requirement of before, so Urgent proves that the old
  // requirement is forgotten after Refresh.
  indicator->Refresh();
  EXPECT_EQ(shown(), "Urgent") << "another account starts afresh";
  Give<StoreIconComponent>(User, "sale");
  EXPECT_EQ(shown(), "Icon");

  TakeSent();
  // Three codes lead to just two events, one on and one off, so a code that changes nothing for
  // the indicator stays silent.
  for (int code : {14, 16, 0}) ScreenStateManager::SendScreenEvent(code);
  EXPECT_THAT(TakeNames(), ElementsAre("StateOnEvent", "StateOffEvent"));
}

TEST_F(Offers, ARegionIsChosenFromASortedList) {
  // The "unknown" entry is left out of the choice. The rest is sorted by name, not by key, and
  // capitals come before small letters: Belgium, Britain, austria.
  Give<RegionNamesComponent>(User, OrderedMap<std::string, std::string>{
                                       {"unknown", "?"}, {"uk", "Britain"}, {"at", "austria"}, {"be", "Belgium"}});
  Give<UserRegionComponent>(User, "uk");
  const auto view = Add(&RegionChoiceView::Build);
  EXPECT_EQ(TextOf("Region/Change"), "Region: Britain");
  Click("Region/Change");
  const auto rows = view->List->GetComponentsInChildren<NameRow>();
  ASSERT_EQ(rows.size(), 3u);
  EXPECT_EQ(rows[0]->Entry.Key + rows[1]->Entry.Key + rows[2]->Entry.Key, "beukat");
  // Switching a row on just selects it; Choose sends the region and updates the label.
  rows[0]->GetComponent<Toggle>()->SetIsOn(true);
  Click("Regions/Choose");
  EXPECT_EQ(Last<UserRegionEvent>().Region + TextOf("Region/Change"), "beRegion: Belgium");
  EXPECT_EQ(Last<StoreActionEvent>().Action, StoreAction::RegionChosen);
}

TEST_F(Offers, TheSearchBoxKeepsWhatBeginsWithItsText) {
  const auto box = Add([](GameObject& screen) {
    const auto built = screen.AddComponent<OptionSearchBox>();
    built->Options = screen.AddComponent<FilteredOptionListModel>();
    built->SearchInput = Ui::Input(screen, "Search");
    return built;
  });
  // The comparison ignores case, so "ab" keeps "Abc" and "abd". "cab" contains the text but does
  // not begin with it.
  for (const char* value : {"Abc", "abd", "cab"}) box->Options->Add(KeyValueOptionButton::Pair("key", value));
  Enter("Search", "ab");
  EXPECT_EQ(box->Options->Options().size(), 2u);
}

TEST_F(Offers, ANoticeWorksBeforeAnyPurchaseAndRunsOneOfItsActions) {
  const auto notice = Add(&OfferNoticePopup::Build);
  IEntity& offer = Offer(2, 10);
  std::string chosen;
  notice->Show(
      offer, [&] { chosen += "first"; }, [&] { chosen += "second"; });
  // Showing the notice sends an event for the user and the offer; the amount then comes back as
  // OfferAmountEvent and fills the text.
  EXPECT_THAT(TakeSent().at(0).Targets, ElementsAre(User.Id(), offer.Id()));
  Send<OfferAmountEvent>(User, 1200);
  EXPECT_EQ(TextOf("OfferNotice/Offer") + ", " + TextOf("OfferNotice/Amount"), "10 ◆ 2 EUR, You get 1200");
  Back();
  // Back counts as the first action. A second press must not run it again, nor the other one.
  Back();
  EXPECT_EQ(chosen, "first");
}

TEST_F(Offers, ALateGiftShowsInItsCellAndLeavesTheConfirmationOpen) {
  IEntity& offer = Offer(1, 10);
  Add(&OfferListPanel::Build);
  Raise();
  Method("bank", "bank");
  ClickChild("Offers", 0);
  ClickChild("Entries", 0);
  Send<PurchaseDoneEvent>(User, "OK");
  const std::string gift = FormatText("Offer{0}/Item", offer.Id());
  IEntity& item = Item("Otto");
  // Maps the offer to the item given with it. It arrives after the purchase is done, so the list
  // must update its cell without closing the confirmation.
  Give<OfferGiftsComponent>(User, OrderedMap<EntityId, EntityId>{{offer.Id(), item.Id()}});
  World.Run(0.3f);
  EXPECT_TRUE(Shown(gift) && Shown("Purchase/Done"));
  User.RemoveComponentOf<OfferGiftsComponent>();
  World.Run(0.1f);
  EXPECT_FALSE(Shown(gift));
}

TEST_F(Offers, TheWindowMarksASetOfThreeAndGivesWayToAPayment) {
  Add([](GameObject& screen) { return OfferWindow::Build(screen, screen); });
  IEntity& set = World.Entity("set");
  set.AddOwnGroup<StoreGroup>();
  Give<OfferEndTime>(set, In(100));
  Give<OfferSetComponent>(set);
  // The mark appears with the third offer that joins, while the window is already open.
  for (bool isMarked : {false, false, true}) {
    Offer(1).JoinGroup<StoreGroup>(set);
    EXPECT_EQ(Shown("OfferSet/Triple") != nullptr, isMarked);
  }
  // This offer has a group of its own and does not belong to the set.
  Offer(1).AddOwnGroup<StoreGroup>();
  Click("OfferWindow/Open");
  // With a single offer in the set this press leads to Details; with three it leaves them hidden.
  EXPECT_FALSE(Shown("OfferSet/Details"));
  // Choosing a method leaves the window open; it makes way once the payment starts.
  Send<StoreActionEvent>(User, StoreAction::MethodChosen);
  EXPECT_TRUE(Shown("OfferSet"));
  Send<StoreActionEvent>(User, StoreAction::PaymentStarted);
  EXPECT_FALSE(Shown("OfferSet"));
}

TEST_F(Offers, ADiscountThatIsOverDoesNotHideTheNext) {
  Add([](GameObject& screen) { return DiscountOfferSlot::Build(screen, screen); });
  // The first offer ended a second ago and has the larger discount. It must be passed over, so the
  // mark reads 10 and not 50.
  for (auto [fraction, seconds] : {std::pair(0.5f, -1.0f), {0.1f, 60}}) {
    IEntity& offer = Offer(10);
    Give<DiscountFraction>(offer, fraction);
    Give<OfferEndTime>(offer, In(seconds));
    Give<DiscountThemeComponent>(offer);
    World.Run(0.1f);
  }
  EXPECT_EQ(TextOf("Mark"), "Percent off: 10");
}

TEST_F(Offers, WhenOneEndsTheNextIsShown) {
  Add([](GameObject& screen) { return DiscountOfferSlot::Build(screen, screen); });
  Add(&OfferTimerSlot::Build);
  Add([](GameObject& screen) { return OfferWindow::Build(screen, screen); });
  // The first of each kind ends after 3 seconds and the second after 60. Both exist from the
  // start, so each panel has to look for another candidate when its current one ends.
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
  EXPECT_EQ(shown(), "Percent off: 50, First, set");
  // Half a second beyond the first end time, which leaves the panels time to switch.
  World.Run(3.5f);
  EXPECT_EQ(shown(), "Percent off: 10, Second, set");
}

TEST_F(Offers, AWindowGoesWithItsScreen) {
  const auto window = Add([](GameObject& screen) { return OfferWindow::Build(screen, screen); });
  IEntity& set = World.Entity("set");
  set.AddOwnGroup<StoreGroup>();
  Give<OfferEndTime>(set, In(100));
  Give<OfferSetComponent>(set);
  EXPECT_TRUE(Shown("OfferSet") && BackOverride::IsTaken());
  // Hiding the screen must release the back action along with the window. Showing the screen again
  // does not reopen a window that had opened by itself.
  window->GetGameObject()->SetActive(false);
  EXPECT_FALSE(BackOverride::IsTaken()) << "the next back press would do nothing that can be seen";
  window->GetGameObject()->SetActive(true);
  EXPECT_FALSE(Shown("OfferSet"));
}

TEST_F(Offers, APromotionIsNamedAndAnnounced) {
  LanguageSetting::Set("en");
  Add(&StoreIndicator::Build);
  KeyedTextTables texts;
  // The text holds a backslash followed by n, two characters, which the indicator turns into a
  // real line break.
  texts.Tables = {{{"en", "Double\\ndiamonds"}}};
  Give<PromotionTextsComponent>(User, texts);
  // The last argument is false here, and the Coming mark is shown.
  Give<OfferQuantity>(User, In(60), 0.5f, 1.0f, false);
  EXPECT_EQ(TextOf("StoreMarks/Promotion"), "Double\ndiamonds");
  EXPECT_NE(TextOf("StoreMarks/Coming"), "(not shown)");
  User.RemoveComponentOf<PromotionTextsComponent>();
  User.RemoveComponentOf<OfferQuantity>();
  World.Run(0.1f);
  // One of the two texts is hidden and the other is left empty; together they give a single "(not
  // shown)".
  EXPECT_EQ(TextOf("StoreMarks/Promotion") + TextOf("StoreMarks/Coming"), "(not shown)");
}

TEST_F(Offers, AVehicleOnOfferCannotBeRenamed) {
  const auto field = Add([](GameObject& screen) {
    return Ui::Add<ItemRenameField>(screen, "Rename", [](ItemRenameField& rename) {
      Ui::OwnEntity(*rename.GetGameObject());
      rename.Input = Ui::Input(*rename.GetGameObject(), "Name");
      rename.EditButton = Ui::AddButton(*rename.GetGameObject(), "Edit");
    });
  });
  IEntity &trial = World.Entity("trial"), &own = World.Entity("own");
  // A reference to an offer, even one without an id, is what locks the name. The trial vehicle is
  // selected first, so the second round also proves that the field is unlocked again.
  Give<OfferReference>(trial);
  for (IEntity* vehicle : {&trial, &own}) {
    Give<ItemDisplayName>(*vehicle);
    Send<ItemSelectedEvent>(*vehicle);
    EXPECT_EQ(field->Input->Interactable(), vehicle == &own);
  }
}
