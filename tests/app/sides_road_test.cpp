/*
 * Plays whole practice battles against a scripted server and checks what the battle display and
 * the result screen show with two sides, without sides and in a rated battle. The fixture lets the
 * game enter a battle by itself; tests then share flags or change scores on the server, run the
 * client for a moment and read labels by path. CountingDesk rewrites the result tables once the
 * battle is fought, steered by static fields that a test sets before it calls EndBattle.
 */
#include <gmock/gmock.h>

#include "app/autopilot/self_drive.h"
#include "app/game_run.h"
#include "battle/hud/hud_nodes.h"
#include "battle/hud/markers/objective_markers.h"
#include "battle/world/battle_progress.h"
#include "menus/items/item_entry_view.h"
#include "menus/results/next_step_preview.h"
#include "menus/results/result_tables.h"
#include "model/items/entity_looks.h"
#include "practice/practice_desk.h"
#include "practice/practice_stock.h"
#include "support/screen_check.h"

namespace game {
namespace {

using test::GameRun;
using testing::ElementsAre;

/// Replaces the result of the battle, so that the test knows its numbers.
class CountingDesk : public PracticeDesk {
 public:
  static inline bool IsOpen = false, IsRated = false;
  static constexpr EntityId Bronze = 990, Silver = 991, Crate = PracticeStock::Crate;
  // Read only when the battle ends, so a test may set it while the battle is already running. The
  // fixture does not reset it, so each test that ends a battle sets it first.
  static inline std::uint8_t Mode = 0;

  explicit CountingDesk(PracticePlayer& player) : PracticeDesk(player) {}

  void OnBattleFought(const IdLookupTables&) override {
    if (!IsOpen) return;
    if (IsRated) ShareLeagues();
    Client.Change<ResultComponent>(Player.User(), [](ResultComponent& result) {
      IdLookupTables& tables = result.Tables;
      // A copy taken before the lists are cleared. It is the template of each added row, so the
      // fields that add does not set come from the player's own record.
      const ResultRecord own = tables.Find(PracticePlayer::UserId);
      tables.ListA.clear(), tables.ListB.clear();
      const auto add = [&](std::vector<ResultRecord>& list, const char* name, int score, int kills) {
        list.push_back(own);
        list.back().Name = name, list.back().Priority = score, list.back().Kills = kills;
        if (std::string_view(name) != "Me") list.back().RecordId = 801;
        list.back().Items = {{110, 1}, {111, 0}, {112, 4}};  // ids and levels of modules
      };
      tables.KindCode = Mode;
      tables.Mode = static_cast<BattleModeKind>(Mode);
      // With side 2 as the own side, the screen is expected to show ScoreB first: 3, then 1.
      tables.OwnSide = 2;
      tables.ScoreA = 1, tables.ScoreB = 3;
      // Without sides both names refer to ListC, so own and other rows land in one table.
      auto& mine = Mode == 0 ? tables.ListC : tables.ListA;
      auto& others = Mode == 0 ? tables.ListC : tables.ListB;
      add(mine, "Anvil", 400, 4);
      add(mine, "Me", 100, 1);
      add(others, "Badger", 50, 0);
      if (!IsRated) return;
      // Makes the tables long: the own side gets 2 + 11 = 13 rows, the other 1 + 11 = 12, with
      // long names and five-digit scores that still have to fit the screen.
      for (int i = 0; i < 11; ++i) {
        add(mine, "A name as long as names can be", 40 - i, 0);
        add(others, "Comet", 12345 - i, 12);
      }
      tables.Type = 1;
      tables.Personal.Outcome = 1;
      // 1050 points after a gain of 80 mean 970 before, below the 1000 that ShareLeagues gives
      // Silver, so the numbers agree with a rise from Bronze.
      tables.Personal.League = {.StepId = Silver, .PreviousStepId = Bronze, .Value = 1050, .Gained = 80, .Place = 12};
      tables.Personal.ContainerId = Crate;
      tables.Personal.ContainerPoints = 30, tables.Personal.GainedContainerPoints = 45;
      tables.Personal.ContainerLimit = 60;
    });
  }

 private:
  // Creates the entities that StepId and PreviousStepId refer to: 990 with 0 points and 991 with
  // 1000. It runs before the result that names them is changed.
  void ShareLeagues() {
    for (int level : {0, 1}) {
      Player.Share(Bronze + level, "league",
                   {Make<StepLevelComponent>([&](auto& step) { step.Level = level, step.Value = 1000 * level; }),
                    Make<IconKeyComponent>([&](auto& icon) { icon.Key = FormatText("league_{0}", level); }),
                    Make<StepRewardComponent>([](auto& reward) { reward.Reward = "a crate"; })});
    }
  }
};
PRACTICE_DESK(94, CountingDesk);

class SidesRoad : public testing::Test {
 protected:
  SidesRoad() {
    CountingDesk::IsOpen = SelfDrive::PressesPlay() = true;
    EXPECT_TRUE(
        game.Until([] { return GameRun::IsConnected() && !IEngine::Select<HudNodes::DrivingVehicle>().empty(); }));
  }
  ~SidesRoad() override { CountingDesk::IsOpen = CountingDesk::IsRated = false; }

  ServerClient& Server() const { return machine.Server.Player().Client; }
  static const BattleHudPanel& Display() { return *IEngine::NodesOfType<HudNodes::Display>()[0].Panel; }

  // Moves the clock on by the whole length of the battle instead of playing it, then visits both
  // pages of the result and checks their layout. The table page stays open for the caller. A
  // failed ASSERT leaves only this method, so the calling test goes on.
  void EndBattle() {
    SelfDrive::PressesPlay() = false;
    machine.Now += PracticeRules().Length;
    ASSERT_TRUE(game.Until([] { return GameRun::Shown("Result/BestPlayer") != nullptr; }));
    game.Click("Row/Earnings");
    game.Run(4);
    EXPECT_THAT(test::ScreenFaults(), ElementsAre());
    game.Click("Row/Table");
    game.Run(2);
    EXPECT_THAT(test::ScreenFaults(), ElementsAre());
  }
  // The list must be visible: Shown gives null for a hidden object, and its result is used here
  // without a check.
  static std::vector<std::string> Names(std::string_view list) {
    std::vector<std::string> names;
    for (auto& row : GameRun::Shown(list)->GetComponentsInChildren<ItemEntryView>()) {
      names.push_back(row->Title->Content());
    }
    return names;
  }

  test::PracticeMachine machine;
  GameRun game{machine};
};

TEST_F(SidesRoad, ResultTableListsBothSides) {
  CountingDesk::Mode = 1;
  const EntityId battle = IEngine::NodesOfType<HudNodes::Battle>()[0].Entity->Id();
  const auto at = [](float z) { return Vector3(0, 1, z); };
  for (int side : {1, 2}) {
    const float home = side == 1 ? -50 : 50;
    // The groups are battle + 10 for the own side and battle + 11 for the enemy. The bases get
    // battle + 41 and 42, the flags 51 and 52, so there the last digit of the offset is the side.
    const auto group = std::make_shared<TeamGroupComponent>(battle + 9 + side);
    const auto base = std::make_shared<BasePositionComponent>();
    const auto objective = std::make_shared<ObjectivePositionComponent>();
    base->Position = objective->Position = at(home);
    Server().Share(battle + 40 + side, {group, base}, "base");
    Server().Share(battle + 50 + side, {group, objective}, "objective");
  }
  game.Run(0.5f);
  ASSERT_TRUE(GameRun::Shown("Objectives/Bars"));

  ServerEntity& theirs = Server().Get(battle + 52);
  const auto say = [&](std::shared_ptr<EcsEvent> event) {
    Server().Send(std::move(event), {&theirs});
    game.Run(0.3f);
    return Display().StatusLabel->CurrentText.value_or("");
  };
  // Zero is halfway between the bases at -50 and 50, hence the 0.5 in the expected place on the
  // track.
  Server().Change<ObjectivePositionComponent>(theirs, [&](auto& place) { place.Position = at(0); });
  const auto holder = std::make_shared<ObjectiveHolderComponent>();
  holder->Side = battle + 10;
  Server().Add(theirs, holder);
  EXPECT_EQ(say(std::make_shared<ObjectiveTakenEvent>()), "Bring their flag home");
  game.Run(0.3f);
  EXPECT_NEAR(GameRun::Shown("Track/Side2")->GetComponent<RectTransform>()->AnchorMax().X, 0.5f / 0.95f, 0.01f);
  game.Look("battle-flags");
  // The flag still has its holder component here, so it is the event that must bring the old text
  // back.
  EXPECT_EQ(say(std::make_shared<ObjectiveDroppedEvent>()), "Capture their flag");
  EXPECT_EQ(say(std::make_shared<ObjectiveDeliveredEvent>()), "Capture their flag");
  ServerEntity& side = Server().Get(battle + 10);
  Server().Change<TeamScoreComponent>(side, [](auto& score) { score.Score = 3; });
  Server().Send(std::make_shared<ScoreChangedEvent>(), {&side});
  game.Run(0.3f);
  EXPECT_EQ(GameRun::TextOf("Scores/First"), "3");
  for (EntityId id : {52, 42, 51, 41}) Server().Unshare(battle + id);
  game.Run(0.3f);
  EXPECT_FALSE(Object::FindObjectOfType<ObjectiveZoneComponent>());

  EndBattle();
  EXPECT_THAT(Names("Sides/Own"), ElementsAre("Anvil", "Me"));
  EXPECT_THAT(Names("Sides/Others"), ElementsAre("Badger"));
  EXPECT_EQ(GameRun::TextOf("Outcome/First") + GameRun::TextOf("Outcome/Second"), "31");
  EXPECT_FALSE(GameRun::Shown("Players/Ranked"));
}

TEST_F(SidesRoad, FlagsAreRightForLatecomersAndWithoutASide) {
  const EntityId battle = IEngine::NodesOfType<HudNodes::Battle>()[0].Entity->Id(), ours = battle + 51,
                 neutral = battle + 53;
  const auto share = [&](EntityId id, EntityId group, std::vector<ComponentPointer> parts) -> ServerEntity& {
    parts.insert(parts.begin(), std::make_shared<TeamGroupComponent>(group));
    parts.push_back(std::make_shared<ObjectivePositionComponent>());
    return Server().Share(id, parts, "flag");
  };
  const auto hasLight = [](EntityId flag) {
    return EntityLookup::GetEntityById(flag).GetComponentOf<ObjectiveIndicator>().Indicator->ActiveSelf();
  };
  // This flag arrives with its holder already set and no event follows, as for a player who joins
  // late. The display has to take the state from the component.
  share(ours, battle + 10, {Make<ObjectiveHolderComponent>([&](auto& holder) { holder.Side = battle + 11; })});
  // Its group is its own id, so it belongs to neither side.
  ServerEntity& flag = share(neutral, neutral, {});
  game.Run(0.3f);
  EXPECT_FALSE(hasLight(ours)) << "an enemy already carries it";
  EXPECT_EQ(Display().StatusLabel->CurrentText, "Our flag is in danger");

  ASSERT_TRUE(hasLight(neutral));
  Server().Send(std::make_shared<ObjectiveTakenEvent>(), {&flag});
  game.Run(0.1f);
  EXPECT_FALSE(hasLight(neutral));
  Server().Send(std::make_shared<ObjectiveReturnedEvent>(), {&flag});
  game.Run(0.1f);
  EXPECT_TRUE(hasLight(neutral));
}

TEST_F(SidesRoad, RatedBattleShowsTheLeague) {
  CountingDesk::Mode = 1;
  CountingDesk::IsRated = true;
  EndBattle();
  EXPECT_EQ(GameRun::TextOf("Words/Header"), "Defeat");
  EXPECT_EQ(Names("Sides/Own").size(), 13u);
  game.Click("Row/Earnings");
  game.Run(4);
  EXPECT_TRUE(GameRun::Shown("Points/Gained"));
  EXPECT_TRUE(GameRun::Shown("League/Standing"));
}

TEST_F(SidesRoad, ResultWithoutSidesHasOneTable) {
  CountingDesk::Mode = 0;
  EndBattle();
  EXPECT_EQ(Names("Ranked/Everybody").size(), 3u);
  EXPECT_EQ(GameRun::TextOf("Standing/Own") + " of " + GameRun::TextOf("Standing/Best"), "100 of 400");
  EXPECT_EQ(GameRun::TextOf("Standing/resultOwnGoal"), "Your points");
  EXPECT_FALSE(GameRun::Shown("Outcome/First"));
}

}  // namespace
}  // namespace game
