// Tests what the player gets between battles: for days in a row, seasons, competitions and boosts.

#include <gtest/gtest.h>

#include "app/battle_run.h"
#include "battle/weapons/hits/hit_list_event.h"
#include "menus/competitions/participant_panels.h"
#include "menus/competitions/score_rows.h"
#include "menus/daily/daily_entries.h"
#include "menus/navigation/popup_queue.h"
#include "menus/results/best_player_card.h"
#include "menus/rewards/grant_panel.h"
#include "menus/rewards/item_reward_panel.h"
#include "menus/rewards/level_rewards.h"
#include "menus/rewards/progress_badge.h"
#include "menus/rewards/reward_track.h"
#include "menus/rewards/reward_window.h"
#include "menus/savings/savings_group.h"
#include "menus/upgrades/upgrade_events.h"
#include "model/items/item_components.h"
#include "model/items/reward_components.h"
#include "model/scenes/scene_request.h"
#include "model/user/user_components.h"
#include "people.h"
#include "platform/core/testing.h"
#include "practice/battle/practice_battle.h"
#include "practice/practice_season.h"
#include "practice/practice_windows.h"

namespace game {
namespace {

using test::GameRun;

// Every test here starts a whole game with its practice server and waits for the first screen.
// After that most tests skip the menus: they hand events straight to the server's side of the
// connection and then read the components of the player. Time is moved by hand, so a day takes no
// longer than a step.
class PracticeRewards : public testing::Test {
 protected:
  PracticeRewards() {
    // A fatal ASSERT cannot stand in a constructor because it returns, so a start that fails is
    // only noted here and the test goes on.
    EXPECT_TRUE(run.Until([] { return GameRun::Shown("Home/Play") && GameRun::Shown("Level/Points"); }));
    run.Run(2);
  }

  PracticePlayer& Player() const { return machine.Server.Player(); }
  ServerClient& Client() const { return Player().Client; }
  std::int64_t Coins() const { return Player().User().GetComponentOf<PrimaryBalanceComponent>().Amount; }
  template <class E>
  void Say(E event, EntityId target) {
    // The event reaches the server without the network, and its effect is there when Say returns.
    // The tests rely on this when they compare values right after it.
    Client().OnEvent(event, {Client().Get(target).Share()});
  }
  int Crates() const {
    // Owned gives an empty pointer once nothing is left, so this needs a player with at least one
    // crate.
    return PracticeStock::Of(Player()).Owned(PracticeStock::Crate)->GetComponentOf<OwnedQuantityComponent>().Quantity;
  }
  void Fight() {
    Player().EnterBattle({.VehicleCount = 2, .Length = 1});
    // If this fails, it leaves Fight but not the test that called it.
    ASSERT_TRUE(run.Until([&] { return !Player().IsInBattle(); }));
    run.Run(4);  // until the battle is paid
  }
  void PassDays(double days) {
    // The clock jumps without the time between being played. The short run after it lets the
    // server notice the new day. Parts of a day work too, such as 0.5.
    machine.Now += days * PracticeDay::Length;
    run.Run(0.1f);
  }

  test::PracticeMachine machine;
  // The run uses the machine, so it is declared after it and destroyed before it.
  GameRun run{machine};
};

TEST_F(PracticeRewards, FirstScreenLogsNoWarning) {
  for (const LogLine& line : LogLines()) EXPECT_EQ(line.Type, LogType::Log) << line.Text;
}

TEST_F(PracticeRewards, MidnightLogsNoWarningWhileTheListOfRewardsIsOpen) {
  Fight();
  run.Click("Buttons/Leave");
  ASSERT_TRUE(run.Until([] { return GameRun::Shown("List/Content/Close") != nullptr; }, 300));
  // Lines from the battle and the menus are dropped, so that what is checked comes from midnight
  // alone.
  LogLines().clear();
  PassDays(1);
  for (const LogLine& line : LogLines()) EXPECT_EQ(line.Type, LogType::Log) << line.Text;
}

// The rounds fall on days 1, 2 and 4. The battles of days 1 and 2 bring 100 and then 200 coins.
// Day 3 passes without a battle, so the row breaks and day 4 starts again at 100.
TEST_F(PracticeRewards, DaysInARowBringMoreCoins) {
  constexpr EntityId reward = 945;
  const auto claim = [&] {
    // The gain is measured as a difference, so coins that the battle itself has paid do not count.
    const std::int64_t before = Coins();
    Say(EntryViewRequestEvent(), reward);
    return Coins() - before;
  };
  for (int expected : {100, 200, 100}) {  // the third battle follows after a day without one
    Fight();
    EXPECT_EQ(claim(), expected);
    EXPECT_FALSE(Client().Find(reward)) << "there is one reward each day";
    PassDays(1);
    EXPECT_EQ(claim(), 0) << "the battle of the new day is missing";
    // This is the second day to pass in this round, which leaves day 3 without a battle.
    if (expected == 200) PassDays(1);
  }
}

// The reward of day 1 stays unclaimed, and its card tells what the next battle would bring. On day
// 1 that is 200 tomorrow, on day 2 it is 200 today, and on day 3 the row is broken, so it is 100
// today.
TEST_F(PracticeRewards, WaitingRewardAnnouncesTheNextOne) {
  Fight();
  const std::pair<const char*, int> expected[] = {{"Tomorrow", 200}, {"Today", 200}, {"Today", 100}};
  for (const auto& [day, coins] : expected) {
    const auto& next = Client().Get(945).GetComponentOf<EntryCardData>();
    EXPECT_TRUE(next.TitleFormat.starts_with(day)) << next.TitleFormat;
    EXPECT_EQ(next.Value, coins);
    PassDays(1);
  }
  PassDays(0.5);
  Say(EntryViewRequestEvent(), 945);
  const GameTime begin = Client().Get(945).GetComponentOf<EntryTimeComponent>().Time;
  // Half a day has passed since the last whole one, so the time of the entry must lie half a day
  // back, at the start of the current day and not at the moment of the claim.
  EXPECT_NEAR(Client().Get(946).GetComponentOf<ClockComponent>().Now - begin, PracticeDay::Length / 2, 10) << "day 1";
}

TEST_F(PracticeRewards, OnlyTheFirstBattleOfADayIsNews) {
  constexpr EntityId reward = 945;
  Fight();
  Say(EntryViewRequestEvent(), reward);
  // The claim and the new day clear the way: the first battle of this day makes a reward ready,
  // while the second adds nothing to it.
  PassDays(1);
  for (bool isNews : {true, false}) {  // news open the list of daily rewards after a battle
    Fight();
    EXPECT_EQ(Client().Get(reward).GetComponentOf<EntryProgressComponent>().HasNews(), isNews);
  }
}

TEST_F(PracticeRewards, MidnightReplacesTasksAndGivesTheirRewards) {
  // One battle is enough for the first task but not for the second, so midnight pays one crate for
  // the two of them.
  constexpr EntityId finished = 960, unfinished = 961, firstReplacement = 955;
  Fight();
  for (EntityId task : {finished, unfinished}) {
    Say(EntryRelayEvent(), task);
    EXPECT_TRUE(Client().Get(task).HasComponentOf<EntryHighlightMarker>()) << "the player has looked at the task";
  }
  const int before = Crates();
  PassDays(1);
  EXPECT_EQ(Crates(), before + 1);
  for (EntityId task : {finished, unfinished}) {
    EXPECT_FALSE(Client().Find(task));
    // The replacements keep the order of the old tasks: 960 is followed by 955, and 961 by 956.
    const ServerEntity& replacement = Client().Get(firstReplacement + task - finished);
    EXPECT_FALSE(replacement.HasComponentOf<EntryHighlightMarker>()) << "the task is new";
  }
}

TEST_F(PracticeRewards, OpeningACrateIsATaskOfTheSecondDay) {
  constexpr EntityId task = 960;
  const auto progress = [&] { return Client().Get(task).GetComponentOf<EntryProgressComponent>().Current; };
  Fight();
  // The finished task is claimed here, and the task of the second day then has the id 960 as well.
  // This is why progress can look up the same id on both days.
  Say(EntryViewRequestEvent(), task);
  PassDays(1);
  Fight();
  EXPECT_EQ(progress(), 0) << "battles do not count";
  Say(OpenContainerEvent(), PracticeStock::OwnedCrate);
  EXPECT_EQ(progress(), 1);
}

TEST_F(PracticeRewards, PrizeCanBePointsForAModule) {
  constexpr int number = PracticeSeason::FirstMilestone + 1, firstPrize = 970;
  constexpr EntityId slotOfHull = 303, stepsOfSlot = 323;
  // The module goes into the slot first, so that the steps of the slot have points of a module to
  // show at the end.
  Client().OnEvent(*Make<SlotMountEvent>(), {Client().Get(PracticeStock::OwnedOf(PracticeItem::Plate)).Share(),
                                             Client().Get(slotOfHull).Share()});
  const auto points = [&] {
    return Client().Get(PracticeStock::DataOf(PracticeItem::Plate)).GetComponentOf<ProgressPointsComponent>().Points;
  };
  const auto before = points();
  PracticeSeason::Of(Player()).Offer(number);
  for (int i = 0; i < 2; ++i) {
    // The entity is made from the id alone, so the same event can be sent again after the prize is
    // taken. The second round expects the same total as the first.
    Client().OnEvent(*Make<RewardTakenEvent>(), {std::make_shared<ServerEntity>(firstPrize + number)});
    EXPECT_EQ(points(), before + PracticeSeason::Prizes[number].Count) << "the prize can be taken once";
  }
  // The slot shows a copy of the points, which is brought up to date when the server runs on.
  run.Run(0.1f);
  EXPECT_EQ(Client().Get(stepsOfSlot).GetComponentOf<ProgressPointsComponent>().Points, points());
}

// Windows wait in a queue, and closing a result lets one of them open. With two waiting, three
// closed results give 1, 2 and again 2.
TEST_F(PracticeRewards, OneWindowOpensAfterEachResult) {
  int opened = 0;
  for (int i = 0; i < 2; ++i) PracticeWindows::Of(Player()).Await([&] { ++opened; });
  for (int expected : {1, 2, 2}) {
    Say(ResultClosedEvent(), PracticePlayer::UserId);
    EXPECT_EQ(opened, expected);
  }
  // While the user has this component, a closed result opens no waiting window, so the third
  // callback is not called.
  Client().Add(Player().User(), std::make_shared<LevelRewardsComponent>());
  PracticeWindows::Of(Player()).Await([&] { ++opened; });
  Say(ResultClosedEvent(), PracticePlayer::UserId);
  EXPECT_EQ(opened, 2) << "the window about the new level is open";
}

TEST_F(PracticeRewards, EvenAPoorBattleBringsACell) {
  Fight();  // the savings group begins with the second battle
  for (int cells : {1, 2}) {
    Fight();
    EXPECT_EQ(Player().User().GetComponentOf<OwnAmountComponent>().Amount, cells);
  }
}

TEST_F(PracticeRewards, OtherPlayersFollowACompleteSavingsGroup) {
  constexpr EntityId saver = 980;
  // This returns a reference, so the test can set amounts directly instead of fighting for them.
  const auto amount = [&](EntityId id) -> std::int64_t& {
    return Client().Get(id).GetComponentOf<OwnAmountComponent>().Amount;
  };
  for (int i = 0; i < 2; ++i) Fight();
  for (EntityId id : {saver, saver + 1, PracticePlayer::UserId}) amount(id) = 15;
  // The player has 15 and the saver 9. The gift takes 11 from the player, which leaves 4 and
  // brings the saver to 20. More than that is not taken, although the player has it.
  amount(saver) = 9;
  PoolGiveEvent gift;
  gift.Member = saver;
  Say(gift, PracticePlayer::UserId);
  // The saver has already gone, so the repeated gift must cost nothing: the player still has 4.
  Say(gift, PracticePlayer::UserId);  // a slow game still shows the old group
  EXPECT_EQ(amount(PracticePlayer::UserId), 4);
  EXPECT_FALSE(Client().Find(saver));
  // After a while another player takes over the id 980, with a new name and an empty amount.
  run.Run(4);
  EXPECT_EQ(Client().Get(saver).GetComponentOf<NameTextComponent>().Text, "Comet");
  EXPECT_EQ(amount(saver), 0);
}

TEST_F(PracticeRewards, BoostLastsForSeveralBattles) {
  constexpr EntityId boost = PracticeStock::DoublePoints;
  PracticeStock& stock = PracticeStock::Of(Player());
  // Both gifts add up to one stock of 4, which is used up by one at a time. When the last one is
  // gone, the stock no longer has the item.
  for (int count : {3, 1}) stock.Give(boost, count);
  stock.Mount(boost);
  for (int left = 4; left > 0; --left) {
    ASSERT_TRUE(stock.IsMounted(boost));
    EXPECT_EQ(stock.Owned(boost)->GetComponentOf<OwnedQuantityComponent>().Quantity, left);
    stock.UseUp(boost);
  }
  EXPECT_FALSE(stock.Owned(boost));
}

TEST_F(PracticeRewards, CompetitionEndsAndTheNextOneBegins) {
  constexpr EntityId competition = 870, ownSide = 871;
  // The component is looked up at each call, so it also shows the competition that follows under
  // the same id.
  const auto scores = [&]() -> ScoresComponent& { return Client().Get(competition).GetComponentOf<ScoresComponent>(); };
  // The total is set so high that a single battle ends the competition. The next one counts from
  // zero, which is why it stands at 400 after the second battle.
  scores().Total = 99'900;
  const int before = Crates();
  Fight();
  EXPECT_EQ(Client().Get(ownSide).GetComponentOf<ParticipantInfoComponent>().Name, "Green");
  EXPECT_EQ(Crates(), before + 5);
  Fight();
  EXPECT_EQ(scores().Total, 400) << "the next battle counts, although no window has told of the end";
  Say(ResultClosedEvent(), PracticePlayer::UserId);
  EXPECT_EQ(Player().User().GetComponentOf<RewardListComponent>().Texts.Title, "Side Blue has won");

  constexpr EntityId prize = 875;
  // The first choice leaves the entity in place because another prize is waiting, and the second
  // removes it.
  for (bool isLeft : {true, false}) {
    Say(PrizeChosenEvent(), prize);
    EXPECT_EQ(Client().Find(prize) != nullptr, isLeft) << "there is one prize for each competition";
  }
}

class VictoriesInARow : public test::People {};

TEST_F(VictoriesInARow, FiveBringACrate) {
  test::Person& fox = Come("Fox");
  const auto crates = [&] { return fox.The<OwnedQuantityComponent>(PracticeStock::OwnedCrate).Quantity; };
  const auto win = [&] {
    const PracticeRules rules{.VehicleCount = 2, .Length = 5};
    fox.Player->EnterBattle(rules);
    // The ids follow from the id of the battle, which changes with each victory. For battle 1001,
    // the weapon of vehicle 1 is 1301 and the enemy is 1204, the other vehicle of a duel.
    const EntityId battle = fox.Player->Battle()->Entity().Id(), weapon = battle + 300, enemy = battle + 203;
    fox.Say<BattleReadyEvent>({}, battle);
    Run(5.1);  // the countdown
    for (int shot = 0; shot < 30; ++shot)
      fox.Say<HitListEvent>(
          [&](auto& hits) { hits.Hits.emplace_back().Entity = fox.Player->Client.Get(enemy).Share(); }, weapon);
    Run(rules.Length);
    Run(PracticeBattle::TimeToLook);
  };
  // The fifth victory brings the crate and sets the series back to 0, so the sixth counts as 1
  // again. The comparison adds one crate just in the round that expects 0.
  for (int reached : {1, 2, 3, 4, 0, 1}) {
    const int before = crates();
    win();
    EXPECT_EQ(fox.The<SeriesComponent>(PracticePlayer::UserId).Reached, reached);
    EXPECT_EQ(crates(), before + (reached == 0));
  }
}

class OlderAccount : public test::People {};

TEST_F(OlderAccount, GetsAWaitingRewardOnceAndNoSecondPrize) {
  constexpr EntityId prize = 875;
  // The account is filled before the first sign-in, with a full series whose crate has not been
  // given and a prize that was already taken.
  PracticeAccount::Of("Fox")->Restore(
      {{"SeriesComponent", R"({"Reached": 5, "Needed": 5})"}, {"Standing", R"({"HasPrize": true})"}});
  test::Person& fox = Come("Fox");
  for (int signIn = 0; signIn < 2; ++signIn) {
    // The two crates of a new account and the one for the series are there after the first
    // sign-in. The second sign-in must not pay again.
    EXPECT_EQ(fox.The<OwnedQuantityComponent>(PracticeStock::OwnedCrate).Quantity, 2 + 1);
    EXPECT_FALSE(fox.Sees(prize));
    fox.Player->SignOut();
    fox.Player->SignIn("Fox");
  }
}

TEST_F(PracticeRewards, PrizeOfTheLastSeasonIsNotLost) {
  constexpr EntityId finishedTask = 960;
  Fight();
  Say(EntryViewRequestEvent(), finishedTask);
  // The crates are counted after the claim, so the one that is added later comes from the end of
  // the season.
  const int before = Crates();
  PassDays(20);
  EXPECT_EQ(Crates(), before + 1) << "the prize of the new season takes its place";
}

TEST_F(PracticeRewards, GiftsListMilestonesAndFinishedSeasons) {
  constexpr EntityId reachedMilestone = 890, milestone = 891, season = 893;
  Fight();
  EXPECT_FALSE(Client().Find(reachedMilestone)) << "the account began with 12 battles";
  // The count goes down with each battle. With 12 old battles, one new one and 12 left, this
  // milestone lies at 25 battles.
  EXPECT_EQ(Client().Get(milestone).GetComponentOf<CostRule>().FreeCount, 12);
  PassDays(20);
  EXPECT_EQ(Client().Get(season).GetComponentOf<GrantTierComponent>().Tier, 0);
  EXPECT_EQ(Player().User().GetComponentOf<TrackProgressComponent>().Level, 2) << "the second season has begun";
  Fight();
  EXPECT_EQ(Client().Get(milestone).GetComponentOf<CostRule>().FreeCount, 11);
}

}  // namespace
}  // namespace game
