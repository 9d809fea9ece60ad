/*
 * Scores one hit and checks that its weight falls with the angle from the axis and with the
 * distance.
 */
#include "extras/battle/weapons/targeting/target_score.h"

#include <gtest/gtest.h>

#include "battle/weapons/targeting/targeting_data.h"
#include "support/battle_world.h"

using namespace game;
using test::BattleWorld;

TEST(TargetScore, NearTargetsInTheMiddleHaveTheBestScore) {
  BattleWorld world;
  IEntity& weapon = world.Engine().CreateEntity("Thing");
  weapon.AddComponentOf<TargetScoreWeights>([](TargetScoreWeights& weights) {
    weights.Angle = 100;
    weights.Distance = 50;
  });
  TargetHit hit;
  hit.Distance = 30;
  RayTargetingResult ray;
  ray.AngleFromAxis = 5;
  ray.TargetHits = {&hit};
  TargetingData pass;
  pass.Distance = 300;
  pass.Extent = 10;
  pass.Results = {&ray};
  ResolveHitsEvent resolve(pass);
  weapon.ScheduleEvent(resolve);
  // The angle costs 100 * 5 / 10 = 50 and the distance costs 50 * 30 / 300 = 5, taken from 1000.
  EXPECT_FLOAT_EQ(hit.Weight, 1000 - (50 + 5));
  weapon.ScheduleEvent(resolve);
  // The weight is added to the hit and does not replace the old one, so resolving twice doubles
  // it.
  EXPECT_FLOAT_EQ(hit.Weight, 2 * 945);
}
