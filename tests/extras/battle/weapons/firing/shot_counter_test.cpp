/*
 * Checks the countdown to a weapon's reload and the number of its last shot. The handlers write
 * the number into the event objects, so the test reads it there after ScheduleEvent().
 */
#include "extras/battle/weapons/firing/shot_counter.h"

#include <gtest/gtest.h>

#include "battle/weapons/firing/fire_events.h"
#include "support/battle_world.h"

using namespace game;
using test::BattleWorld;

TEST(ShotCounter, ReturnsTheNumberOfTheLastShot) {
  BattleWorld world;
  IEntity& weapon = world.Engine().CreateEntity("Thing");
  weapon.AddComponentOf<ShotCounter>();
  weapon.AddComponentOf<CountdownReload>([](auto& settings) { settings.Reload = 3; });
  std::vector<int> counts;
  for (int shot = 0; shot < 5; ++shot) {
    FireEvent fire;
    weapon.ScheduleEvent(fire);
    counts.push_back(weapon.GetComponentOf<CountdownCount>().Count);
  }
  // With a Reload of 3 the third shot sets the count back to 3, and 0 is not seen.
  EXPECT_EQ(counts, (std::vector<int>{2, 1, 3, 2, 1}));
  ShotNumberEvent shot;
  HitNumberEvent hit;
  weapon.ScheduleEvent(shot);
  weapon.ScheduleEvent(hit);
  EXPECT_EQ(shot.Number, 5);
  EXPECT_EQ(hit.Number, 5);
}
