/*
 * Plays through the offer list, the offer popups and the item dialogs as a player would, by
 * clicking buttons and reading the shown texts. Offers are entities whose components give level
 * window, content, title, order and price; systems turn them into rows and announcements. The item
 * popups end in events to the server, which ItemTest records and Requests hands out once, so each
 * check of the requests starts from an empty record. The runs between a change and a click give
 * popups time to open or close.
 */
#include "menus/items/count_check.h"
#include "menus/items/item_entry_view.h"
#include "menus/items/item_notice_popup.h"
#include "menus/items/item_ui.h"
#include "menus/items/item_world.h"
#include "menus/store/offer_lists.h"
#include "menus/store/offers/offer_components.h"
#include "ui/popups/popup_window.h"
#include "ui/tutorial/tutorial_overlay.h"

using namespace game;

namespace {

using namespace test;

class Offers : public ItemTest {
 protected:
  Offers() : ItemTest({"OfferRowListSystem", "OfferTextListSystem", "DiscountOfferSystem"}) {}

  // Makes an offer whose amount is ten times its order, so the number in a row also tells which
  // offer it is: order 2 shows 20. The price is 2.50 EUR for each of them.
  IEntity& Offer(const std::string& name, int order, int fromLevel, int toLevel, EntityId item = 7) {
    IEntity& offer = Entity(name);
    Put<OfferLevelWindow>(offer, [&](auto& window) { window.From = fromLevel, window.To = toLevel; });
    offer.AddComponentOf<OfferContent>().Items = {{item, order * 10}};
    offer.AddComponentOf<OfferTitle>().Name = name;
    offer.AddComponentOf<OfferSortKey>().Order = order;
    Put<OfferPrice>(offer, [](auto& price) { price.Amount = 2.5, price.Currency = "EUR"; });
    return offer;
  }

  // Built after the base class has installed the systems, and before a test adds its first offer.
  const Ref<OfferScreen> screen = Make(&BuildOfferScreen);
};

TEST_F(Offers, RowsAreThoseOfThePlayersLevelInTheirOrder) {
  IEntity& large = Offer("Large", 2, 3, 5);
  Offer("Small", 1, 0, 4);
  // The window includes its lower level and excludes its upper one. At level 3, Large (3 to 5) is
  // in and Past (0 to 3) is out; at level 4, Small (0 to 4) drops out too.
  Offer("Past", 3, 0, 3);
  Engine().ScheduleEventOfType<OfferRowListShowOffersPopupEvent>(*Lobby);
  Run(0.5f);
  EXPECT_THAT(ShownTexts(Find("Rows")), ElementsAre("10", "Small", "2.50 EUR", "20", "Large", "2.50 EUR"));
  // The rows are sorted by order and not by creation, so child 1 is Large although it was made
  // first.
  ClickOn(Find("Rows")->GetTransform()->GetChild(1)->GetGameObject());
  EXPECT_THAT(Requests(), ElementsAre("OfferRowChosenEvent, User, Large"));

  user.GetComponentOf<LevelComponent>().Level = 4;
  Engine().ScheduleEventOfType<LevelChangedEvent>(user);
  EXPECT_THAT(ShownTexts(Find("List/Body")), ElementsAre("Offers for level 4", "20", "Large", "2.50 EUR", "Close"));
  Engine().DeleteEntity(large);
  EXPECT_THAT(ShownTexts(Find("Rows")), IsEmpty());
}

TEST_F(Offers, ATextListShowsNoMoreThanItHasRows) {
  auto list = Add("Lines")->AddComponent<OfferTextList>();
  for (int i = 0; i < 2; ++i) {
    list->Rows.push_back(Ui::Add<OfferTextRow>(*list->GetGameObject(), "Row", [](OfferTextRow& row) {
      row.Text = Ui::Label(*row.GetGameObject(), "Text");
      row.MarkerA = row.MarkerB = Ui::Child(*row.GetGameObject(), "Marker");
    }));
  }
  Entity("List").AddComponent(list);
  Offer("Third", 3, 0, 9);
  EXPECT_THAT(ShownTexts(list), ElementsAre("30 Third "));
  // The special content item adds the plus sign to the line. With three offers for two rows, the
  // one with the highest order, Third, loses its place.
  Offer("First", 1, 0, 9, OfferContent::SpecialContentItemId);
  Offer("Second", 2, 0, 9);
  EXPECT_THAT(ShownTexts(list), ElementsAre("10 First +", "20 Second "));
}

TEST_F(Offers, ADiscountIsShownAndRoundedToCents) {
  Engine().ScheduleEventOfType<OfferRowListShowOffersPopupEvent>(*Lobby);
  IEntity& offer = Offer("Small", 1, 0, 4);
  Put<DiscountFraction>(offer, [](auto& discount) { discount.Fraction = 0.333f; });
  // 2.5 * (1 - 0.333) = 1.6675, which becomes 1.67. The stored amount itself is rounded, not just
  // the text in the row.
  EXPECT_DOUBLE_EQ(offer.GetComponentOf<PriceValue>().Amount, 1.67);
  EXPECT_THAT(ShownTexts(Find("Rows")), ElementsAre("10", "Small", "1.67 EUR", "-33%"));
  // Without the fraction the row has to return to the full price and lose its percentage.
  offer.RemoveComponentOf<DiscountFraction>();
  Run(0.1f);
  EXPECT_THAT(ShownTexts(Find("Rows")), ElementsAre("10", "Small", "2.50 EUR"));
}

TEST_F(Offers, ARowTellsHowLongItsOfferLastsAndThatItIsBought) {
  Engine().ScheduleEventOfType<OfferRowListShowOffersPopupEvent>(*Lobby);
  IEntity& offer = Offer("Small", 1, 0, 4);
  // The extra minute keeps the rest above three whole hours while the test runs.
  Put<OfferEndTime>(offer, [](auto& end) { end.End = GameTime::Now() + 3 * 3600.0f + 60; });
  Run(0.1f);
  EXPECT_THAT(ShownTexts(Find("Rows")), ElementsAre("10", "Small", "2.50 EUR", "3 h"));
  offer.AddComponentOf<OfferBoughtMarker>();
  // The offer was shown before it was bought, so the list is asked to show its offers again.
  Engine().ScheduleEventOfType<OfferRowListShowOffersPopupEvent>(*Lobby);
  Offer("Other", 2, 0, 4);
  EXPECT_THAT(ShownTexts(Find("Rows")), testing::IsSupersetOf({"Owned", "Other"}));
}

TEST_F(Offers, APopupOfOneOfferOpensInColourWhenThatIsBought) {
  const auto popup = Make([](GameObject& object) {
    MakePopup(object);
    auto view = object.AddComponent<ToggleHighlightView>();
    view->Graphic = Ui::Picture(object, "Button");
    // Taken from the object itself, so MakePopup has to come first.
    view->Animator = object.GetComponent<Animator>();
    return view;
  });
  IEntity& offer = Offer("Small", 1, 0, 4);
  offer.AddComponent(popup);
  EXPECT_EQ(popup->Graphic->Color(), Color(0.5f, 0.5f, 0.5f));
  // The marker does two things at once: the button goes from gray to white and the popup opens.
  offer.AddComponentOf<OfferBoughtMarker>();
  EXPECT_EQ(popup->Graphic->Color(), Color::White);
  EXPECT_TRUE(popup->IsOpen);
}

TEST_F(Offers, ATimedOneIsAnnouncedUnlessItIsRenewed) {
  user.AddComponentOf<NameTextComponent>().Text = "Ada";
  Offer("Small", 1, 0, 9);
  IEntity& offer = Entity("Timed");
  // 2.6 days are shown as 3, so the number of days is not simply cut.
  offer.AddComponentOf<OfferEndTime>().End = GameTime::Now() + 2.6f * 86400;
  offer.AddComponentOf<RenewedOfferMarker>();
  offer.AddComponent(std::make_shared<UnannouncedOfferMarker>());
  EXPECT_FALSE(Shows("Timed"));
  offer.AddComponentOf<PersonalOfferMarker>();
  // The first announcement marker brought no popup, as the offer was marked as renewed. This one,
  // added after the personal marker, does.
  offer.AddComponent(std::make_shared<UnannouncedOfferMarker>());
  Run(0.5f);
  EXPECT_THAT(ShownTexts(Find("Timed")),
              testing::IsSupersetOf({"3 days left", "Only for you", "For Ada", "10 Small "}));
  ClickOn("Timed/Body/Look");
  // The button leads from the popup to the offer list, and the popup has to be gone by then.
  EXPECT_TRUE(Shows("List/Body") && !Shows("Timed"));
}

TEST_F(Offers, OneThatCameWithoutAMenuIsAnnouncedWhenThatIsBack) {
  screen->GetGameObject()->SetActive(false);
  IEntity& offer = Entity("Timed");
  offer.AddComponentOf<OfferEndTime>().End = GameTime::Now() + 2 * 86400.0f;
  // The marker arrives while the screen is inactive. It has to be kept until the screen returns,
  // or the player would miss the offer.
  offer.AddComponentOf<UnannouncedOfferMarker>();
  screen->GetGameObject()->SetActive(true);
  Run(0.5f);
  ASSERT_TRUE(Shows("Timed"));
  EXPECT_THAT(ShownTexts(Find("Timed")), testing::Contains("2 days left"));
}

class ItemPopups : public ItemTest {
 protected:
  ItemPopups() : ItemTest({"CountCheckSystem", "RewardPopupSystem"}) {}
};

TEST_F(ItemPopups, AnItemIsTakenAsFarAsThereIsRoom) {
  Make(&CountCheckScreen::Build);
  user.AddComponentOf<CountCapComponent>().Limit = 10;
  // The reference leads into the component, so the check below changes the used count by plain
  // assignment.
  std::int64_t& used = user.AddComponentOf<CountUsedComponent>().Used;
  IEntity& item = Entity("Energy");
  item.AddComponentOf<RequiredCountComponent>().Count = 4;
  auto check = [&](int usedNow) {
    used = usedNow;
    CountCheckScreen::Check(item);
    Run(0.5f);
  };
  // 6 used and 4 needed make exactly the limit of 10, so the item goes through without a question.
  check(6);
  EXPECT_THAT(Requests(), ElementsAre("CountProceedEvent, Energy"));
  check(10);
  EXPECT_THAT(ShownTexts(Canvas), ElementsAre("You have no room for more.", "Close"));
  ClickOn(Canvas->GetComponentInChildren<Button>());
  EXPECT_THAT(ShownTexts(Canvas), IsEmpty());
  // 10 - 7 leaves room for 3 of the 4. The player has to decide: cancelling sends nothing,
  // confirming sends the same event as a full fit.
  check(7);
  EXPECT_THAT(TextOf("LittleRoom/Body/Text"), testing::HasSubstr("room for 3 only"));
  ClickOn("LittleRoom/Body/Cancel");
  EXPECT_THAT(Requests(), IsEmpty());
  check(7);
  ClickOn("LittleRoom/Body/Confirm");
  EXPECT_THAT(Requests(), ElementsAre("CountProceedEvent, Energy"));
}

TEST_F(ItemPopups, ARewardIsTakenWhenItWasSeen) {
  auto popup = Make(&RewardPopup::Build);
  IEntity& silent = Entity("Silent");
  // Without reward data there is nothing to show, so the reward is requested at once.
  silent.AddComponentOf<PendingRewardMarker>();
  EXPECT_THAT(Requests(), ElementsAre("RewardRequestEvent, Silent"));
  Engine().DeleteEntity(silent);

  IEntity& reward = Entity("Reward");
  reward.AddComponentOf<RewardDataComponent>().ItemId = Id(SellHull("Hull"));
  // Added after the data, because the marker is what starts the handling.
  reward.AddComponentOf<PendingRewardMarker>();
  Run(0.5f);
  EXPECT_THAT(ShownTexts(popup), ElementsAre("Hull", "Take"));
  EXPECT_THAT(Requests(), IsEmpty());
  ClickOn("Body/Take");
  EXPECT_THAT(Requests(), ElementsAre("RewardRequestEvent, Reward"));
  EXPECT_FALSE(popup->IsOpen);
}

TEST_F(ItemPopups, CountsAreConfirmedOrAHintLeadsBackToThem) {
  auto overlay = Make([](GameObject& object) {
    BuildTutorialOverlay(object);
    return object.GetComponent<TutorialOverlay>();
  });
  auto dialog = Make(&ConfirmCountsDialog::Build);
  // The confirmed event is sent for the entity attached here, hence the name Exchange in the
  // request.
  dialog->GetGameObject()->AddComponent<EntityBehaviour>()->AttachEntity(Entity("Exchange"));
  dialog->HintKey = {"items.take"};
  dialog->HintButton = Ui::AddButton(*Canvas, "Again")->GetGameObject();
  // As the first sibling the button lies behind the other objects of the canvas, yet it must be
  // clickable while the overlay is shown.
  dialog->HintButton->GetTransform()->SetAsFirstSibling();
  dialog->Show(5, 7);
  Run(0.5f);
  EXPECT_THAT(ShownTexts(dialog), ElementsAre("You give 5", "You get 7", "Confirm", "Cancel"));
  ClickOn("Body/Confirm");
  EXPECT_THAT(Requests(), ElementsAre("CountsConfirmedEvent, Exchange"));

  dialog->Show(5, 7);
  Run(0.5f);
  // Cancelling opens the overlay with the hint, and a click on the hinted button ends it.
  ClickOn(dialog->GetTransform()->Find("Body/Cancel")->GetGameObject());
  EXPECT_TRUE(overlay->IsShown);
  ClickOn(dialog->HintButton);
  EXPECT_FALSE(overlay->IsShown);
}

TEST_F(ItemPopups, ANoticeIsGivenOnce) {
  auto popup = Make(&ItemNoticePopup::Build);
  IEntity& news = Entity("News");
  news.AddComponentOf<NoticeMarker>();
  EXPECT_TRUE(popup->Show(news));
  Run(0.5f);
  Menu->Back();
  Run(1);
  EXPECT_FALSE(IsActive(popup));
  // The popup is closed again, so the refusal is due to the notice having been given for this
  // entity.
  EXPECT_FALSE(popup->Show(news));
}

}  // namespace
