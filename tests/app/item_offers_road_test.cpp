/*
 * Buys an offer of items in the store and follows its row until the server withdraws it. The desk
 * plays the server's part: Open shares the offer and answers the purchase, and Close takes the
 * offer away. Between these calls the test clicks through the screens and reads the parts of the
 * row.
 */
#include <gmock/gmock.h>

#include "app/game_run.h"
#include "menus/store/offer_lists.h"
#include "menus/store/offers/offer_components.h"
#include "practice/practice_desk.h"

namespace game {
namespace {

using test::GameRun;

/// Shares an offer of items that ends after a day. A player who chooses the offer gets the items.
class ItemOfferDesk : public PracticeDesk {
 public:
  static constexpr EntityId Forest = 106, Offer = 950;
  // Set by the constructor, so that the test can reach the desk made for its player. It is null
  // before that, so the test waits for the main menu first.
  static inline ItemOfferDesk* Latest = nullptr;

  explicit ItemOfferDesk(PracticePlayer& player) : PracticeDesk(player) { Latest = this; }

  void Open() {
    for (EntityId usual : {430, 431, 432}) Client.Unshare(usual);
    // A purchase only marks the offer, the second target of the event, as bought. The offer stays
    // shared, so its row can still appear as owned.
    Answer<OfferRowChosenEvent>(
        [this](auto&, auto& targets) { Client.Add(Client.Get(targets.at(1)->Id()), Make<OfferBoughtMarker>()); });
    // The test reads these values back: 2.5 less 20% gives 2.00 EUR, and an end in 5 h and 1 min
    // still reads as 5 h after the few seconds of clicking.
    Player.Share(
        Offer, "offer of items",
        {Make<OfferLevelWindow>([](auto& window) { window.To = 9; }),
         Make<OfferContent>([](auto& content) { content.Items.Add(Forest, 3); }),
         Make<OfferTitle>([](auto& title) { title.Name = "Paints"; }), Make<OfferSortKey>(),
         Make<OfferPrice>([](auto& price) { price.Amount = 2.5, price.Currency = "EUR"; }),
         Make<DiscountFraction>([](auto& discount) { discount.Fraction = 0.2f; }), Make<PersonalOfferMarker>(),
         Make<OfferEndTime>([this](auto& time) { time.End = {static_cast<float>(Player.Later.Now + 5 * 3600 + 60)}; }),
         Make<UnannouncedOfferMarker>()});
  }
  void Close() { Client.Unshare(Offer); }
};
PRACTICE_DESK(96, ItemOfferDesk);

TEST(ItemOffersRoad, TimedOfferDisappearsAfterThePurchase) {
  test::PracticeMachine machine;
  GameRun game{machine};
  ASSERT_TRUE(game.Until([] { return GameRun::Shown("Home/Play") && GameRun::Shown("Level/Points"); }));
  game.Run(2);
  const auto row = [](const char* part) { return GameRun::TextOf(FormatText("ItemOfferRow (copy)/{0}", part)); };

  ItemOfferDesk::Latest->Open();
  game.Click("Timed/Body/Look");
  game.Run(0.5f);
  EXPECT_EQ(row("Count") + " " + row("Name"), "3 Paints");
  EXPECT_EQ(row("Price") + " " + row("Discount"), "2.00 EUR -20%");
  EXPECT_EQ(row("TimeLeft"), "5 h left");
  game.Click("ItemOfferRow (copy)");
  game.Run(1);
  EXPECT_FALSE(GameRun::Shown("ItemOffers/List/Body"));

  game.Click("Bar/Garage");
  game.Click("Sections/Offers");
  game.Run(0.5f);
  EXPECT_EQ(row("Bought"), "Owned");
  ItemOfferDesk::Latest->Close();
  game.Run(0.5f);
  EXPECT_FALSE(GameRun::Shown("ItemOfferRow (copy)"));
  game.Click("ItemOffers/List/Body/Close");
}

}  // namespace
}  // namespace game
