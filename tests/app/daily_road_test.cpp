/*
 * Tests the list of daily rewards with a desk that plays the server's part. Tests call the desk to
 * offer rewards and cards, advance them or take them back, and then check what the screen shows. A
 * click on Claim sends a request that the desk answers only after Open has been called. It then
 * notes the id and removes the entry, and the list must follow.
 */
#include <gmock/gmock.h>

#include "app/battle_run.h"
#include "menus/daily/daily_entries.h"
#include "menus/daily/daily_entry_views.h"
#include "model/items/item_events.h"
#include "platform/machine/testing.h"
#include "practice/practice_desk.h"
#include "support/screen_check.h"
#include "ui/input/answer_wait.h"
#include "ui/lists/entry_value_event.h"

namespace game {
namespace {

using test::GameRun;
using testing::ElementsAre;
using testing::IsEmpty;

constexpr EntityId Forest = 106, Small = 901, Large = 902;

/// Offers daily rewards, and removes a reward that the player has claimed.
class DailyDesk : public PracticeDesk {
 public:
  // The practice server creates the desk, so the tests reach it through this pointer. It refers to
  // the newest desk and is valid only as long as that desk's machine.
  static inline DailyDesk* Latest = nullptr;
  std::vector<EntityId> Claimed;

  explicit DailyDesk(PracticePlayer& player) : PracticeDesk(player) { Latest = this; }

  // Until this is called no claim is answered, which one test uses to let a request run out of
  // time.
  void Open() {
    Answer<EntryViewRequestEvent>([this](auto&, const Targets& targets) {
      Claimed.push_back(targets.at(0)->Id());
      Client.Unshare(Claimed.back());
    });
  }
  // The maximum is fixed at 3, so a current value of 3 offers a finished reward and 2 one that is
  // a single step short. The key becomes the entry's level.
  void Offer(EntityId id, int key, float current) {
    Player.Share(
        id, "reward of the day",
        {Make<DailyEntryMarker>(), Make<EntryLevelComponent>([&](auto& entry) { entry.Level = key; }),
         Make<EntryProgressComponent>([&](auto& progress) { progress.Current = current, progress.Maximum = 3; }),
         Make<EntryPluralComponent>([](auto& plural) {
           // The first placeholder takes the number and the second the fitting form: a maximum of
           // 3 gives "Play 3 battles".
           plural.Format = "Play {0} {1}";
           plural.Forms = {"battles", "battle"};
         }),
         Make<EntryRewardItemsComponent>([](auto& reward) { reward.Items.emplace().Add(Forest, 1); })});
  }
  /// Shares a card. The item that it gives is added to the card's group later.
  void OfferCard(EntityId id, int kind, int value) {
    ServerEntity& card = Player.Share(id, "card", {Make<EntryCardData>([&](auto& data) {
                                        data.Amount = 2, data.Kind = kind, data.Value = value;
                                        data.TitleFormat = "Still {count}";
                                      })});
    // The card's own id is the key of its group. GiveItem later adds the item to the same group,
    // which is how the two find each other.
    Client.Add(card, std::make_shared<EntryGroupComponent>(id));
  }
  void TakeBack(std::initializer_list<EntityId> ids) {
    for (EntityId id : ids) Client.Unshare(id);
  }
  // The item is one that the server already shares, not a new entity. It joins the group first and
  // is marked afterwards.
  void GiveItem(EntityId card) {
    Client.Add(Client.Get(Forest), std::make_shared<EntryGroupComponent>(card));
    Client.Add(Client.Get(Forest), Make<EntryCardItemMarker>());
  }
  /// Adds a key component, although the entry already has one from its level.
  void GiveKey(EntityId id) { Client.Add(Client.Get(id), Make<EntryKeyComponent>()); }
  void GiveReward() {
    Client.Send(Make<RewardsReceivedEvent>([](auto& received) { received.Items = {{Forest, 1}}; }), {&Player.User()});
  }
  // The old value is kept as Previous before Current grows, so 2 of 3 becomes Previous 2 and
  // Current 3. The event follows the change, so the new values are there when it arrives.
  void Advance(EntityId id) {
    ServerEntity& entry = Client.Get(id);
    Client.Change<EntryProgressComponent>(entry, [](auto& progress) { progress.Previous = progress.Current++; });
    Client.Send(Make<EntryValueEvent>(), {&entry});
  }
};
PRACTICE_DESK(93, DailyDesk);

class DailyRoad : public testing::Test {
 protected:
  DailyRoad() {
    EXPECT_TRUE(game.Until([] { return GameRun::Shown("Home/Play") && GameRun::Shown("Level/Points"); }));
    game.Run(2);
  }
  // Waits for the element to appear or, with false, to disappear.
  bool Shows(std::string_view path, bool shown = true) {
    return game.Until([&] { return static_cast<bool>(GameRun::Shown(path)) == shown; }, 300);
  }

  test::PracticeMachine machine;
  GameRun game{machine};
};

TEST_F(DailyRoad, ClaimedDailyRewardIsRemoved) {
  DailyDesk& server = *DailyDesk::Latest;
  server.Open();
  EXPECT_FALSE(GameRun::Shown("Activities/Open"));
  server.Offer(Small, 1, 3);
  // Large is still one step short, and Advance completes it later in the test.
  server.Offer(Large, 2, 2);
  server.GiveKey(Large);
  ASSERT_TRUE(Shows("Activities/Open/New"));

  game.Click("Activities/Open");
  game.Click("Content/Close");
  server.Advance(Large);
  game.Run(0.5f);
  // The progress is revealed on the way back to the home screen, so the test leaves it and
  // returns.
  game.Click("Bar/Garage");
  game.Click("Bar/Home");
  EXPECT_TRUE(Shows("Reveals/EntryReveal (copy)/Reward/Name"));
  EXPECT_EQ(GameRun::TextOf("Reveals/EntryReveal (copy)/Task"), "Play 3 battles");
  game.Look("task-advanced", 0.2f);
  EXPECT_TRUE(Shows("Reveals/EntryReveal (copy)", false));

  // Large has level 2 and is expected ahead of Small with level 1. The list is closed and opened
  // again between the claims, so the second turn also checks that the first reward is gone.
  for (EntityId first : {Large, Small}) {
    game.Click("Activities/Open");
    game.Run(1);
    EXPECT_THAT(test::ScreenFaults(), IsEmpty());
    EXPECT_EQ(GameRun::TextOf("EntryView (copy)/Reward/Name"), "Forest");
    game.Click("EntryView (copy)/Claim");
    EXPECT_EQ(server.Claimed.back(), first);
    game.Click("Content/Close");
  }
  EXPECT_THAT(server.Claimed, ElementsAre(Large, Small));
  EXPECT_TRUE(Shows("Activities/Open", false));
}

TEST_F(DailyRoad, ClaimWithoutAnAnswerCanBeRepeated) {
  DailyDesk& server = *DailyDesk::Latest;
  server.Offer(Small, 1, 3);
  // Both clicks come before Open, so this claim finds nobody to answer it.
  for (const char* button : {"Activities/Open", "EntryView (copy)/Claim"}) game.Click(button);
  server.Open();
  game.Run(AnswerWait::Ordinary + 1);
  // The first request must not be delivered late. Only the second click, after the wait has
  // expired, may count.
  EXPECT_THAT(server.Claimed, IsEmpty());
  game.Click("EntryView (copy)/Claim");
  EXPECT_THAT(server.Claimed, ElementsAre(Small));
}

TEST_F(DailyRoad, ListThatOpensByItselfRemovesTheMarkForNewRewards) {
  DailyDesk::Latest->Offer(Small, 1, 3);
  ASSERT_TRUE(Shows("Activities/Open/New"));
  game.Click("Home/Play");
  ASSERT_TRUE(game.Until([] { return IEngine::Select<test::DrivingNode>().size() == 1; }));
  machine.Now += 300;  // the time of the battle is up
  ASSERT_TRUE(game.Until([] { return GameRun::Shown("Buttons/Leave") != nullptr; }));
  game.Click("Buttons/Leave");
  // Nothing has clicked Activities/Open, so this click succeeds only if the list opened by itself
  // after the battle.
  game.Click("Content/Close");
  ASSERT_TRUE(Shows("Activities/Open"));
  game.Run(1);
  EXPECT_FALSE(GameRun::Shown("Activities/Open/New"));
}

TEST_F(DailyRoad, ListStaysOpenAfterClosingAReward) {
  DailyDesk& server = *DailyDesk::Latest;
  server.Offer(Small, 1, 3);
  game.Click("Activities/Open");
  // In the first turn the window of the received reward lies over the list, and Escape closes that
  // window alone, so Claim stays visible. In the second turn no window is left, and Escape closes
  // the list.
  for (bool isOpen : {true, false}) {
    if (isOpen) server.GiveReward();
    ASSERT_TRUE(Shows("Received/Close", isOpen));
    game.Run(0.5f);
    Tap(KeyCode::Escape);
    game.Run(0.5f);
    EXPECT_EQ(static_cast<bool>(GameRun::Shown("EntryView (copy)/Claim")), isOpen);
  }
}

TEST_F(DailyRoad, CardsShowTheirRewards) {
  DailyDesk& server = *DailyDesk::Latest;
  server.Offer(Small, 1, 1);
  server.OfferCard(Large, 1, 3);
  server.GiveItem(Large);
  game.Click("Activities/Open");
  // The title shows the card's Amount of 2, while the amount of the reward below it is the Value
  // of 3.
  EXPECT_EQ(GameRun::TextOf("EntryCard (copy)/Title"), "Still 2");
  EXPECT_EQ(GameRun::TextOf("Reward/Item/Amount"), "3");
  EXPECT_TRUE(GameRun::Shown("Reward/Item/Picture")->GetComponent<Image>()->Sprite()) << "paints have no numbered icon";
  // A card of another kind shows its value of 40 as gems and needs no item.
  server.OfferCard(Large + 1, 3, 40);  // while the list is open
  EXPECT_TRUE(Shows("Reward/Gems/Amount"));
  EXPECT_EQ(GameRun::TextOf("Reward/Gems/Amount"), "40");
  game.Look("daily-cards");
  EXPECT_THAT(test::ScreenFaults(), IsEmpty());
  // Both cards share one object name, so the path stops matching only when both are gone.
  server.TakeBack({Large, Large + 1});
  EXPECT_TRUE(Shows("EntryCard (copy)", false));
}

}  // namespace
}  // namespace game
