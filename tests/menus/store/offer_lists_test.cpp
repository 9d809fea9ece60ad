/*
 * Creates offers as entities and checks how they appear in the popup list, in a plain text list
 * and in popups of their own. The Offer helper gives each one a level window, content, title, sort
 * key and price, and the systems turn these into rows. Tests then change the components, the
 * player's level or the popups and read the texts and requests again. The rows in the list popup
 * need its opening event, which some tests send before the offers exist and others after.
 */
#include "menus/store/offer_lists.h"

#include "menus/items/item_world.h"
#include "menus/store/offers/offer_components.h"
#include "ui/building/ui_tree.h"
#include "ui/popups/popup_window.h"

using namespace game;

namespace {

using namespace test;

class OfferTimeLeft : public ItemTest {
 protected:
  Ref<Text> Label() { return Ui::Label(*Canvas, "Label"); }
};

TEST_F(OfferTimeLeft, TimeLeftIsInHoursOnTheLastDay) {
  auto view = Add("Time")->AddComponent<OfferTimeLeftLabel>();
  view->Label = Label();
  // Up to 24 hours the time is given in hours and for 72 in days. A time that is already over
  // counts as 0 hours.
  for (auto [hours, text] : {std::pair{5.0f, "5 h left"}, {24, "24 h left"}, {72, "3 d left"}, {-72, "0 h left"}}) {
    view->ShowTimeLeft(hours * 3600);
    EXPECT_EQ(view->Label->Content(), text);
  }
}

class OfferLists : public ItemTest {
 protected:
  OfferLists() : ItemTest({"OfferRowListSystem", "OfferTextListSystem", "DiscountOfferSystem"}) {}

  IEntity& Offer(const std::string& name, int order, int fromLevel, int toLevel, EntityId item = 7) {
    IEntity& offer = Entity(name);
    Put<OfferLevelWindow>(offer, [&](auto& window) { window.From = fromLevel, window.To = toLevel; });
    // The amount is ten times the order, so the first number of a row also tells its place in the
    // sorting.
    offer.AddComponentOf<OfferContent>().Items = {{item, order * 10}};
    offer.AddComponentOf<OfferTitle>().Name = name;
    offer.AddComponentOf<OfferSortKey>().Order = order;
    Put<OfferPrice>(offer, [](auto& price) { price.Amount = 2.5, price.Currency = "EUR"; });
    return offer;
  }

  const Ref<OfferScreen> screen = Make(&BuildOfferScreen);
};

TEST_F(OfferLists, RowsShowTheSortedOffersOfThePlayersLevel) {
  // The upper level is exclusive. At level 3 "Past" (0 to 3) is already out and "Large" (3 to 5)
  // is in; at level 4 "Small" (0 to 4) drops out as well.
  IEntity& large = Offer("Large", 2, 3, 5);
  Offer("Small", 1, 0, 4);
  Offer("Past", 3, 0, 3);
  Engine().ScheduleEventOfType<OfferRowListShowOffersPopupEvent>(*Lobby);
  Run(0.5f);
  EXPECT_THAT(ShownTexts(Find("Rows")), ElementsAre("10", "Small", "2.50 EUR", "20", "Large", "2.50 EUR"));
  // Row 1 is "Large", because the rows follow the sort key and not the order of creation.
  ClickOn(Find("Rows")->GetTransform()->GetChild(1)->GetGameObject());
  EXPECT_THAT(Requests(), ElementsAre("OfferRowChosenEvent, User, Large"));
  Run(25);
  ClickOn(Find("Rows")->GetTransform()->GetChild(1)->GetGameObject());
  EXPECT_THAT(Requests(), IsEmpty()) << "the server has not answered the first purchase";

  user.GetComponentOf<LevelComponent>().Level = 4;
  Engine().ScheduleEventOfType<LevelChangedEvent>(user);
  EXPECT_THAT(ShownTexts(Find("List/Body")), ElementsAre("Offers for level 4", "20", "Large", "2.50 EUR", "Close"));
  // The last suitable offer goes, so the note for an empty list has to appear.
  Engine().DeleteEntity(large);
  EXPECT_THAT(ShownTexts(Find("Rows")), IsEmpty());
  EXPECT_TRUE(Shows("Body/None"));
}

TEST_F(OfferLists, PopupWithManyOffersFitsOnTheScreen) {
  Engine().ScheduleEventOfType<OfferRowListShowOffersPopupEvent>(*Lobby);
  // Twenty rows are more than the popup can grow for, so its height must stay within limits.
  for (int i = 0; i < 20; ++i) Offer(FormatText("Offer {0}", i), i, 0, 9);
  Run(0.5f);
  const Ref<RectTransform> body = Find("List/Body")->GetComponent<RectTransform>();
  EXPECT_GT(body->Rect().Height, 500);
  EXPECT_LT(body->Rect().Height, 900);
}

TEST_F(OfferLists, TextListShowsNoMoreOffersThanRows) {
  auto list = Add("Lines")->AddComponent<OfferTextList>();
  for (int i = 0; i < 2; ++i) {
    list->Rows.push_back(Ui::Add<OfferTextRow>(*list->GetGameObject(), "Row", [](OfferTextRow& row) {
      row.Text = Ui::Label(*row.GetGameObject(), "Text");
      // Both markers are the same object here, as the test looks at the texts alone.
      row.MarkerA = row.MarkerB = Ui::Child(*row.GetGameObject(), "Marker");
    }));
  }
  // The list becomes part of an entity only after its rows exist, as they set how many offers it
  // can show.
  Entity("List").AddComponent(list);
  Offer("Third", 3, 0, 9);
  EXPECT_THAT(ShownTexts(list), ElementsAre("30 Third "));
  // The special item adds the plus sign. With three offers for two rows, "Third" is pushed out,
  // although it was there first.
  Offer("First", 1, 0, 9, OfferContent::SpecialContentItemId);
  Offer("Second", 2, 0, 9);
  EXPECT_THAT(ShownTexts(list), ElementsAre("10 First +", "20 Second "));
}

TEST_F(OfferLists, ADiscountIsShownAndRoundedToCents) {
  Engine().ScheduleEventOfType<OfferRowListShowOffersPopupEvent>(*Lobby);
  IEntity& offer = Offer("Small", 1, 0, 4);
  // 2.50 less 33.3 percent is 1.6675, which is rounded to 1.67. Taking the discount away must
  // bring back the full price.
  Put<DiscountFraction>(offer, [](auto& discount) { discount.Fraction = 0.333f; });
  EXPECT_DOUBLE_EQ(offer.GetComponentOf<PriceValue>().Amount, 1.67);
  EXPECT_THAT(ShownTexts(Find("Rows")), ElementsAre("10", "Small", "-33.3%", "1.67 EUR"));
  offer.RemoveComponentOf<DiscountFraction>();
  Run(0.1f);
  EXPECT_THAT(ShownTexts(Find("Rows")), ElementsAre("10", "Small", "2.50 EUR"));
}

TEST_F(OfferLists, RowShowsTheTimeLeftAndWhetherTheOfferWasBought) {
  Engine().ScheduleEventOfType<OfferRowListShowOffersPopupEvent>(*Lobby);
  IEntity& offer = Offer("Small", 1, 0, 4);
  // The extra minute keeps the time above three full hours while the test runs.
  Put<OfferEndTime>(offer, [](auto& end) { end.End = GameTime::Now() + 3 * 3600.0f + 60; });
  Run(0.1f);
  EXPECT_THAT(ShownTexts(Find("Rows")), ElementsAre("10", "Small", "3 h left", "2.50 EUR"));
  offer.AddComponentOf<OfferBoughtMarker>();
  Engine().ScheduleEventOfType<OfferRowListShowOffersPopupEvent>(*Lobby);
  Offer("Other", 2, 0, 4);
  EXPECT_THAT(ShownTexts(Find("Rows")), testing::IsSupersetOf({"Owned", "Other"}));
  // Looks the row up at each click, because the list may have built it anew. "Small" has the lower
  // sort key and stays in row 0.
  const auto clickRow = [&] { ClickOn(Find("Rows")->GetTransform()->GetChild(0)->GetGameObject()); };
  Run(0.5f);
  clickRow();
  EXPECT_THAT(Requests(), IsEmpty());
  offer.RemoveComponentOf<OfferBoughtMarker>();
  clickRow();
  EXPECT_THAT(Requests(), ElementsAre("OfferRowChosenEvent, User, Small"));
}

TEST_F(OfferLists, PopupOpensInColourWhenItsOfferIsBought) {
  const auto popup = Make([](GameObject& object) {
    MakePopup(object);
    auto view = object.AddComponent<ToggleHighlightView>();
    view->Graphic = Ui::Picture(object, "Button");
    view->Animator = object.GetComponent<Animator>();
    return view;
  });
  IEntity& offer = Offer("Small", 1, 0, 4);
  // The popup is itself a component of the offer. It is grey until the offer gets its bought
  // marker, which also opens it.
  offer.AddComponent(popup);
  EXPECT_EQ(popup->Graphic->Color(), Color(0.5f, 0.5f, 0.5f));
  offer.AddComponentOf<OfferBoughtMarker>();
  EXPECT_EQ(popup->Graphic->Color(), Color::White);
  EXPECT_TRUE(popup->IsOpen);
}

TEST_F(OfferLists, TimedOfferOpensAPopupUnlessRenewed) {
  user.AddComponentOf<NameTextComponent>().Text = "Ada";
  Offer("Small", 1, 0, 9);
  IEntity& offer = Entity("Timed");
  // The 2.6 days that remain are shown as 3.
  offer.AddComponentOf<OfferEndTime>().End = GameTime::Now() + 2.6f * 86400;
  // A renewed offer must not open a popup. Announcing it once more below, without a new renewal,
  // does open one.
  offer.AddComponent(std::make_shared<UnannouncedOfferMarker>());
  offer.AddComponentOf<RenewedOfferMarker>();
  Run(0.1f);
  EXPECT_FALSE(Shows("Timed"));
  offer.AddComponent(std::make_shared<UnannouncedOfferMarker>());
  offer.AddComponentOf<PersonalOfferMarker>();
  Run(0.5f);
  EXPECT_THAT(ShownTexts(Find("Timed")),
              testing::IsSupersetOf({"3 days left", "Nobody else gets it", "For Ada", "10 Small "}));
  EXPECT_GT(Find("Offers/Offer0")->GetComponent<RectTransform>()->Rect().Height, 16)
      << "the text is large enough to read";
  // The button leads on to the list, so the popup has to make way for it.
  ClickOn("Timed/Body/Look");
  EXPECT_TRUE(Shows("List/Body") && !Shows("Timed"));
}

TEST_F(OfferLists, OfferThatArrivedWithoutAMenuIsShownLater) {
  // The offer arrives while the screen is inactive. Its announcement must wait until the screen is
  // back and must not be lost.
  screen->GetGameObject()->SetActive(false);
  IEntity& offer = Entity("Timed");
  offer.AddComponentOf<OfferEndTime>().End = GameTime::Now() + 2 * 86400.0f;
  offer.AddComponentOf<UnannouncedOfferMarker>();
  screen->GetGameObject()->SetActive(true);
  Run(0.5f);
  ASSERT_TRUE(Shows("Timed"));
  EXPECT_THAT(ShownTexts(Find("Timed")), testing::Contains("2 days left"));
}

}  // namespace
