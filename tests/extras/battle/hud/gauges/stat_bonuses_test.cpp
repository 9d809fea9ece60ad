/*
 * Checks that a bonus to the maximum armour also scales the current armour, unless the stats are
 * frozen. Each call of grow() sets both values anew and lets another bonus join the vehicle's
 * group. Earlier bonuses stay there, so only the newest Delta may change the result.
 */
#include "extras/battle/hud/gauges/stat_bonuses.h"

#include <gtest/gtest.h>

#include "battle/hud/markers/marker_test.h"
#include "framework/entity.h"
#include "model/groups.h"

namespace game {
namespace {

using StatBonusesTest = Markers;

TEST_F(StatBonusesTest, CurrentValueKeepsItsShareWhenTheMaximumGrows) {
  IEntity& vehicle = Vehicle(1, {});
  auto& armour = vehicle.GetComponentOf<ArmourStat>();
  const auto grow = [&](float max, int current, float delta) {
    armour.Max = max;
    armour.Current = current;
    IEntity& bonus = Entity();
    bonus.AddComponentOf<ArmourBonus>().Delta = delta;
    bonus.JoinGroup<VehicleGroupComponent>(vehicle);
    return armour.Current;
  };
  IEntity& shield = Entity<HealthRangeComponent>();  // an object that the vehicle has deployed
  shield.JoinGroup<VehicleGroupComponent>(vehicle);
  shield.AddComponentOf<TeamComponent>([](auto& side) { side.Team = 1; });
  // Half of 100 becomes half of 100 + 20. In the next line a quarter of 4 becomes a quarter of 4 +
  // 6.
  EXPECT_EQ(grow(100, 50, 20), 60);
  EXPECT_EQ(grow(4, 1, 6), 2);  // rounded from 2.5
  vehicle.AddComponentOf<StatsFrozenMarker>();
  EXPECT_EQ(grow(100, 50, 20), 50);
  EXPECT_FALSE(Vehicle(0, {}).HasComponentOf<ArmourStat>());
}

}  // namespace
}  // namespace game
