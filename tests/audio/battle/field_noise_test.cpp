/*
 * Checks the noise of the field, which begins calm, changes with the side that scored last and
 * falls silent after the outcome. The tests change the battle's components, its scores and its
 * map, and let time pass where one noise has to give way to another.
 */
#include "audio/battle/field_noise.h"

#include <gtest/gtest.h>

#include "audio/battle/team_battle.h"
#include "audio/sound_battle.h"
#include "battle/world/battle_progress.h"

using namespace game;
using test::IsHeard;

TEST(FieldNoise, NoiseDependsOnTheSideThatScoredLast) {
  TeamBattle battle;
  battle.Add({.IsOwn = true, .Side = 1});
  battle.Battle.AddComponentOf<BattleWaitingComponent>();
  // Taking the waiting component away is what starts the calm noise, and it is heard without a
  // frame in between.
  battle.Battle.RemoveComponentOf<BattleWaitingComponent>();
  EXPECT_TRUE(IsHeard("FieldCalm"));
  battle.Score(1, 1);
  battle.Run(3.2f);
  EXPECT_FALSE(IsHeard("FieldCalm"));
  EXPECT_TRUE(IsHeard("FieldOthers"));
  battle.Battle.AddComponentOf<OutcomeRecord>();
  battle.Score(0, 1);  // ignored after the end
  battle.Run(3.2f);
  EXPECT_FALSE(IsHeard("FieldOthers"));
  EXPECT_FALSE(IsHeard("FieldOwn"));
}

TEST(FieldNoise, NoiseStartsOnTheNextMapIfTheBattleIsRunning) {
  TeamBattle battle;
  auto nextMap = [&] {
    battle.Engine().CreateEntity("Map").AddComponentOf<MapRootComponent>(
        [](auto& map) { map.Root = GameObject::Create("Map"); });
    battle.Run(0.1f);
  };
  battle.Engine().DeleteEntity(battle.Map);
  nextMap();
  EXPECT_FALSE(IsHeard("FieldCalm")) << "nobody is ready yet";
  battle.Battle.AddComponentOf<BattleStartedComponent>([](auto& start) { start.Time = GameTime::Now() + 1.0f; });
  nextMap();
  EXPECT_FALSE(IsHeard("FieldCalm")) << "the battle starts in a second";
  // The start lies 1 s ahead and the new map has used up 0.1 s, so this second carries the clock
  // to 1.1 s, just past it.
  battle.Run(1);
  EXPECT_TRUE(IsHeard("FieldCalm"));
}
