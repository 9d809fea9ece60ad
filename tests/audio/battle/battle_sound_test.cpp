/*
 * Checks which music and signals a battle plays as scores, remaining time, map and outcome change.
 * The tests build a TeamBattle, put the battle into a state with components or events, and then
 * ask which clips are heard. An entry of Sides is one less than the side number, so Score(0, ...)
 * is the player's score when the vehicle was added with Side = 1. Some reactions come at once and
 * are checked without running time, while others need time to start or fade.
 */
#include <gtest/gtest.h>

#include "audio/battle/battle_sound_bank.h"
#include "audio/battle/team_battle.h"
#include "audio/sound_battle.h"
#include "battle/hud/messages/team_event_message.h"
#include "battle/world/battle_progress.h"

using namespace game;
using test::IsHeard;

TEST(BattleMusic, TrackOfTheLastSecondsFitsTheScores) {
  TeamBattle battle;
  battle.Add({.IsOwn = true, .Side = 1});
  battle.Score(0, 5);
  battle.Score(1, 1);
  battle.Battle.AddComponentOf<BattleTimeComponent>([](auto& time) { time.Left = 35; });
  battle.Battle.AddComponentOf<BattleStartedComponent>([](auto& start) { start.Time = GameTime::Now(); });
  // The checks at 4.5 s and 5.5 s enclose the moment when the track begins, so the test tolerates
  // half a second either way but no more.
  battle.Run(4.5f);
  EXPECT_FALSE(IsHeard("LeadTrack"));
  battle.Run(1);
  EXPECT_TRUE(IsHeard("LeadTrack"));

  battle.Battle.AddComponentOf<OutcomeRecord>();
  battle.Run(1.2f);
  EXPECT_FALSE(IsHeard("LeadTrack"));
  EXPECT_TRUE(IsHeard("Victory"));
}

TEST(BattleMusic, TrackDependsOnTheDifferenceOfScores) {
  struct Case {
    bool IsOpen;  // a battle of all against all
    int Own, Other;
    const char* Track;
  };
  for (const Case& c : std::vector<Case>{{false, 10, 11, "CloseBattleTrack"},
                                         {false, 10, 13, "BehindTrack"},
                                         {false, 10, 5, "LeadTrack"},
                                         {true, 9, 4, "LeadTrack"},
                                         {true, 8, 4, "CloseBattleTrack"},
                                         {true, 4, 9, "CloseBattleTrack"}}) {
    // A fresh battle for each case keeps a track from the case before from satisfying the check.
    TeamBattle battle;
    battle.Add({.IsOwn = true, .Side = 1});
    battle.Score(0, c.Own);
    battle.Score(1, c.Other);
    // The constructor has already marked the battle as a team battle, so that marker must go
    // before the other takes its place.
    if (c.IsOpen) {
      battle.Battle.RemoveComponentOf<TeamBattleMarker>();
      battle.Battle.AddComponentOf<FreeForAllMarker>();
    }
    BattleTimeLowEvent low;
    // No time runs before the check, so scores and markers must be in place when the event is
    // sent.
    battle.Battle.ScheduleEvent(low);
    EXPECT_TRUE(IsHeard(c.Track)) << c.Own << " " << c.Other;
  }
}

TEST(BattleMusic, PlaysAsSoonAsTheMapIsLoaded) {
  for (const bool isWaiting : {true, false}) {  // before the battle, or for a player who joins in the last seconds
    TeamBattle battle;
    // The constructor has made a map already. Deleting it gives a battle that exists before its
    // map does.
    battle.Engine().DeleteEntity(battle.Map);
    if (isWaiting) {
      battle.Battle.AddComponentOf<BattleWaitingComponent>();
    } else {
      battle.Battle.AddComponentOf<BattleTimeComponent>([](auto& time) { time.Left = 20; });
      battle.Battle.AddComponentOf<BattleStartedComponent>([](auto& start) { start.Time = GameTime::Now(); });
    }
    battle.Run(1);
    battle.Engine().CreateEntity("Map").AddComponentOf<MapRootComponent>(
        [](auto& map) { map.Root = GameObject::Create("Map"); });
    battle.Run(1);
    battle.Add({.IsOwn = true, .Side = 1});
    battle.Run(1);
    // Nobody has scored, so the sides are level at 0 to 0 and the track for a close battle fits
    // both rounds.
    EXPECT_TRUE(IsHeard("CloseBattleTrack")) << isWaiting;
  }
}

TEST(BattleSignals, SignalPlaysForPointsOnlyIfTheyAreRare) {
  for (bool hasManyPoints : {false, true}) {
    TeamBattle battle;
    if (hasManyPoints) battle.Battle.AddComponentOf<ManyPointsMarker>();
    battle.Add({.IsOwn = true, .Side = 1});
    battle.Score(0, 1);
    // One comparison covers both rounds: the three sounds must be heard without the marker, and
    // none of them with it.
    for (const char* sound : {"BattleSignal", "SayScore", "FieldOwn"})
      EXPECT_EQ(IsHeard(sound), !hasManyPoints) << sound;
  }
}

TEST(BattleSignals, SignalPlaysWhenAnObjectiveIsTaken) {
  TeamBattle battle;
  PlayerTookObjectiveEvent taken;
  // The entity belongs to no side and no own vehicle exists, so the signal cannot depend on who
  // took the objective.
  battle.Engine().CreateEntity("Player").ScheduleEvent(taken);
  EXPECT_TRUE(IsHeard("BattleSignal"));
}

TEST(BattleMusic, IsSilentWhenThePlayersSideHasNoScore) {
  TeamBattle battle;
  battle.Add({.IsOwn = true, .Side = 1});
  // Entry 0 is the player's side. Without its score there is nothing to compare, so neither a
  // track nor the victory sound may play, even once there is an outcome.
  battle.Sides[0]->RemoveComponentOf<TeamScoreComponent>();
  BattleTimeLowEvent low;
  battle.Battle.ScheduleEvent(low);
  battle.Battle.AddComponentOf<OutcomeRecord>();
  battle.Run(0.6f);
  for (const char* sound : {"CloseBattleTrack", "LeadTrack", "BehindTrack", "Victory"}) EXPECT_FALSE(IsHeard(sound));
}
