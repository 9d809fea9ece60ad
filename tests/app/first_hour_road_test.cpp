/*
 * Plays a new player's first three battles and the menu activities between them as one continuous
 * story. SelfDrive does the driving, the practice server's clock is moved to end a battle, and
 * clicks by path lead through the results, rewards and popups. The steps build on each other: a
 * popup left open or a reward not taken would upset the clicks and counts that follow. Rewards are
 * compared with the quantities stored on the server, not just with what the screen shows.
 */
#include <gtest/gtest.h>

#include "app/battle_run.h"
#include "menus/daily/daily_entry_views.h"
#include "menus/savings/savings_group.h"
#include "menus/stages/icon_scatter_panel.h"
#include "menus/stages/stage_screen.h"
#include "model/items/item_components.h"
#include "model/user/user_components.h"
#include "practice/practice_player.h"

namespace test {
namespace {

/// Plays the first hour of a new player on the practice server, using only clicks.
class FirstHourRoad : public testing::Test {
 protected:
  // Expectations are used here because a fatal assertion cannot stand in a constructor. The
  // members below are already built when this body runs.
  FirstHourRoad() {
    EXPECT_TRUE(run.Until([] { return GameRun::Shown("Home/Play") && GameRun::Shown("Level/Points"); }));
    run.Run(2);
  }
  // With shown set to false it waits for the object to disappear instead.
  bool Shows(std::string_view path, bool shown = true) {
    return run.Until([&] { return static_cast<bool>(GameRun::Shown(path)) == shown; }, 300);
  }
  // Plays for the given time and then ends the battle whatever its state, so one second is enough
  // when just the result matters. A failed assertion leaves only this function, and the test goes
  // on after it.
  void Fight(float seconds) {
    game::SelfDrive::IsOn() = true;
    ASSERT_TRUE(run.Until([] { return game::IEngine::Select<DrivingNode>().size() == 1; }));
    run.Run(seconds);
    game::SelfDrive::IsOn() = false;
    machine.Now += game::PracticeRules().Length;  // the server's clock runs ahead, so that the time is up
    run.Frame();
    ASSERT_TRUE(run.Until([] { return GameRun::Shown("Result/BestPlayer") != nullptr; }));
  }
  void AwaitEarnings() {
    ASSERT_TRUE(run.Until([] { return GameRun::Shown("Buttons/Leave") != nullptr; }));
    run.Run(2);
  }
  // Read from the server, so it does not depend on the display having caught up.
  std::int64_t Coins() const {
    return machine.Server.Player().User().GetComponentOf<game::PrimaryBalanceComponent>().Amount;
  }
  int Crates() const {
    return machine.Server.Player().Client.Get(209).GetComponentOf<game::OwnedQuantityComponent>().Quantity;
  }

  PracticeMachine machine;
  GameRun run{machine};
};

TEST_F(FirstHourRoad, FirstBattlesUnlockAllActivities) {
  EXPECT_FALSE(GameRun::Shown("Activities/Season")) << "new players only see the play button";
  const game::PracticePlayer& player = machine.Server.Player();
  // Sets the points so close to the next level that this one battle crosses it. That is why the
  // result reads "Level 5" and the NewLevel window has to be closed afterwards.
  player.Client.Change<game::PointsComponent>(player.User(), [](auto& points) { points.Points = 15'990; });
  run.Click("Home/Play");
  Fight(25);
  const int crates = Crates();  // counted before the popups; a good battle also brings a crate
  EXPECT_EQ(GameRun::TextOf("Gain/Level"), "Level 5");
  run.Look("result-best");
  for (const char* page : {"Earnings", "Table"}) {
    run.Click(game::FormatText("Row/{0}", page));
    run.Run(3);
    run.Look(game::FormatText("result-{0}", page));
  }
  run.Click("Buttons/Leave");
  run.Click("NewLevel/Close");
  ASSERT_TRUE(Shows("EntryView (copy)/Claim")) << "the daily tasks follow the result";
  run.Run(2);
  run.Click("EntryView (copy)/Claim");
  run.Run(1);
  EXPECT_EQ(Crates(), crates + 1);
  EXPECT_FALSE(GameRun::Shown("Received/Daily")) << "the list of daily rewards is already open";
  run.Click("Received/Close");
  run.Click("Content/Close");
  ASSERT_TRUE(Shows("Activities/Season"));
  run.Run(2);
  run.Look("home-after-battle");
  // No click asks for this invitation; it appears by itself in the menu and has to be awaited.
  ASSERT_TRUE(run.Until([] { return GameRun::Shown("Answers/Accept") != nullptr; }));
  run.Click("Answers/Accept");
  EXPECT_TRUE(Shows("PartyActions (copy)/Leave"));
  run.Look("in-a-party");
  run.Click("PartyActions (copy)/Leave");

  run.Click("Activities/Prizes");
  run.Look("prize");
  run.Click("ItemRewardPanel (copy)/Take");
  run.Run(1);
  // Counted from the same start as before: one crate from the daily task and one from the prize.
  EXPECT_EQ(Crates(), crates + 2);
  run.Click("Received/Close");
  run.Click("Activities/Season");
  run.Run(1);
  run.Look("season");
  run.Click("Season/Close");

  run.Click("Home/Play");
  Fight(1);
  AwaitEarnings();
  run.Click("Buttons/Leave");
  run.Click("Content/Close");  // a task has made progress
  run.Click("Activities/Open");
  run.Run(2);
  // Searches again on each call, so it sees the list as it is after the claim. With five entries
  // it takes index 3; with a single one the index wraps round and at() throws.
  const auto longTask = [] {  // in front of the reward for the first battle of the day
    const auto entries = GameRun::Shown("Content/Slots")->GetComponentsInChildren<game::EntryBarView>();
    return entries.at(entries.size() - 2);
  };
  EXPECT_EQ(longTask()->ValueText->Content(), "2") << "two of five battles";
  // The task is not finished, so the claim must change nothing and the entry must become usable
  // again.
  Click(longTask()->Claim->GetGameObject());
  run.Run(1);
  EXPECT_FALSE(GameRun::Shown("EntryView (copy)/Frame")) << "the entry does not wait for the server";
  EXPECT_EQ(longTask()->ValueText->Content(), "2");
  run.Click("Content/Close");
  game::ServerClient& server = machine.Server.Player().Client;
  // Set on the server so that there is something to give without playing for it.
  server.Change<game::OwnAmountComponent>(machine.Server.Player().User(), [](auto& own) { own.Amount = 15; });
  run.Click("Activities/Savings");
  run.Click("SavingsRow (copy)/Line/Select");
  run.Click("Give");
  EXPECT_EQ(GameRun::TextOf("SavingsRow (copy)/Line/Progress"), "8 / 10");
  run.Click("Savings/Close");

  run.Click("Home/Play");
  Fight(1);
  AwaitEarnings();
  run.Click("Buttons/Leave");
  run.Click("Content/Close");
  run.Click("StageTile/Open");
  run.Click("Intro/Body/Close");
  run.Run(1);
  // Taken right before the choice, so the 200 coins cannot come from the battle.
  const std::int64_t coins = Coins();
  // Reaches the first icon through the map's own list, where at() throws if the map is empty.
  platform::Click(GameRun::Shown("Stages/Screen")->GetComponent<game::StageScreen>()->Map->Icons.at(0)->ChosenToggle);
  run.Click("Side/Choose");
  run.Run(1);
  EXPECT_EQ(Coins(), coins + 200);
  // The bar must match the server's balance with thousands separated, so 1200 reads "1,200".
  EXPECT_EQ(GameRun::TextOf("Bar/Coins"), platform::FormatNumber(Coins(), "#,##0"));
  run.Click("NextStage");
}

}  // namespace
}  // namespace test
