/*
 * Checks the log texts about a vehicle that falls, spawns or is blocked. The world runs the dump
 * system, and each test brings the own vehicle into a state and then reads the log. Lines are
 * picked by their first word, so other messages don't disturb the counts.
 */
#include "devtools/physics/physics_dump.h"

#include <gmock/gmock.h>

#include "battle/vehicle/sync/movement.h"
#include "battle/world/spawn_area.h"
#include "devtools/tools_world.h"
#include "platform/core/testing.h"

namespace game {
namespace {

using testing::AllOf;
using testing::ElementsAre;
using testing::HasSubstr;

std::vector<std::string> Logged(std::string_view start) {
  std::vector<std::string> texts;
  for (const LogLine& line : LogLines()) {
    if (line.Text.starts_with(start)) texts.push_back(line.Text);
  }
  return texts;
}

TEST(PhysicsDump, AFallIsLoggedOncePerSpawn) {
  test::ToolsWorld world{"PhysicsDump"};
  world.LevelGround();
  const test::BattleVehicle own = world.Add({.IsOwn = true});
  const auto fall = [&](float speed) {
    own.Body().SetPosition({500, 0, 0});
    own.Body().SetVelocity({0, -speed, 0});
    // A frame without duration runs the check while the speed stays exactly as set.
    world.Frame(0);
    return Logged("Falling").size();
  };
  EXPECT_EQ(fall(30), 0u);
  // A speed of 30 is still allowed; only more than that counts as a fall.
  EXPECT_EQ(fall(30.01f), 1u);
  EXPECT_EQ(fall(40), 1u);
  EXPECT_THAT(Logged("Falling").at(0),
              AllOf(HasSubstr("state: DriveInput, ControlEnabled, "), HasSubstr("velocity=(0.00, -30.01, 0.00)"),
                    HasSubstr("constraints=None\n"), HasSubstr("ground: none here (1 colliders"),
                    HasSubstr("main part: Body BoxCollider enabled=True")));
  // After this event the next fall is logged again; until then the 40 above stays silent.
  world.Engine().ScheduleEventOfType<MovementSnappedEvent>(*own.Vehicle);
  EXPECT_EQ(fall(40), 2u);
}

TEST(PhysicsDump, TheOwnVehicleIsLoggedWhenItSpawns) {
  test::ToolsWorld world{"PhysicsDump"};
  world.Ground({0, 1, 0}, {100, 2, 100});
  const test::BattleVehicle own = world.Add({.Position = {5, 2, 0}, .IsOwn = true});
  world.Add({.Position = {-20, 2, 0}});
  world.Run(1);
  // The ground's centre at 1 plus half its height of 2 gives 2.00. The second vehicle is not the
  // own one and adds no line.
  EXPECT_THAT(Logged("Placed"), ElementsAre(AllOf(HasSubstr(" at (5.00, "), HasSubstr("ground: height 2.00 on "))));
  EXPECT_THAT(Logged("Checked"), ElementsAre(HasSubstr(" 0.5 s after it was placed at (5.00, ")));
  own.Vehicle->AddComponentOf<SpawnAreaBlocked>();
  EXPECT_THAT(Logged("Blocked"), ElementsAre(HasSubstr("other=(-20.00, ")));
  EXPECT_EQ(PhysicsDump::DescribeMarkers(world.Entity()), "none");
  EXPECT_EQ(PhysicsDump::DescribeCollider(nullptr), "none");
}

}  // namespace
}  // namespace game
