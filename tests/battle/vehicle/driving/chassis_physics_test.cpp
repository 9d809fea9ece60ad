/*
 * Drives whole vehicles through simulated battles and checks that they stand, steer, climb, fall
 * and push within physical limits. Keys control the vehicle added as the player's own, and the
 * others serve as obstacles. Most tests build a world, let the vehicles settle or gather speed,
 * and then compare poses. Two of them also collect impact events through a listening system.
 */
#include <gtest/gtest.h>

#include "battle/vehicle/contacts/impact_report.h"
#include "battle/vehicle/driving/chassis.h"
#include "battle/vehicle/driving/track.h"
#include "framework/system.h"
#include "platform/machine/testing.h"
#include "support/battle_world.h"

using namespace game;
using test::BattleVehicle;
using test::BattleWorld;

// Each of the two tracks casts five rays, so ten contacts mean that the whole vehicle is on the
// ground.
static bool AllTracksTouch(const BattleVehicle& vehicle) {
  return vehicle.Vehicle->GetComponentOf<TracksComponent>().ContactCount() == 10;
}
// The angle does not depend on the heading: 0 is upright and 180 is upside down.
static float Tilt(const BattleVehicle& vehicle) {
  return Vector3::Angle(vehicle.Body().GetTransform()->Up(), Vector3::Up);
}

TEST(Driving, StandsStillOnASlopeOf30Degrees) {
  BattleWorld world;
  world.Ground({0, 0, 0}, {100, 2, 100}, {-30, 0, 0});
  // The slab is 2 m thick and centred on the origin, so its unit normal is also a point on its
  // upper face.
  Vector3 surface = Quaternion::Euler(-30, 0, 0) * Vector3::Up;
  std::vector<BattleVehicle> vehicles{
      world.Add({.Position = surface, .Slope = 30, .IsOwn = true}),
      world.Add({.Position = surface + Vector3(20, 0, 0), .Heading = 180, .Slope = -30}),
      world.Add({.Position = surface + Vector3(-20, 0.5f, 0), .Heading = 90}),  // lands on the slope sideways
  };
  world.Run(5);
  for (const BattleVehicle& vehicle : vehicles) {
    Vector3 before = vehicle.Position();
    // The vehicles are watched one after another in the same world, so the last one has already
    // stood for 25 s when its turn comes.
    world.Run(10);
    EXPECT_LT((vehicle.Position() - before).Magnitude(), 0.001f);
    EXPECT_NEAR(Tilt(vehicle), 30, 1.5f);
  }
}

TEST(Driving, FigureOfEightOnLevelGroundIsSmooth) {
  BattleWorld world;
  world.LevelGround();
  BattleVehicle vehicle = world.Add({.IsOwn = true});
  Press(KeyCode::W);
  world.Run(4);
  EXPECT_GT(vehicle.Speed(), 11.5f);  // the limit is 12 m/s

  float turned = 0, heading = vehicle.Body().GetTransform()->EulerAngles().Y;
  // The forward key stays down through both circles, so the vehicle steers at speed.
  for (KeyCode turn : {KeyCode::D, KeyCode::A}) {
    Press(turn);
    for (int frame = 0; frame < 60 * 5; ++frame) {
      world.Frame();
      EXPECT_LT(std::fabs(vehicle.Position().Y), 0.01f);
      float now = vehicle.Body().GetTransform()->EulerAngles().Y;
      // The remainder keeps each step between -180 and 180. Going from 359 to 1 degree thus adds 2
      // and does not subtract 358.
      turned += std::remainder(now - heading, 360.0f);
      heading = now;
    }
    // A left turn lowers the heading, so its sum is negated before the comparison.
    EXPECT_GT(turn == KeyCode::D ? turned : -turned, 360) << "a whole circle";
    Release(turn);
    turned = 0;
  }
}

TEST(Driving, TurnsEquallyFastBackwardsAndAtObstacles) {
  struct Case {
    std::string_view Name;
    float Heading;
    std::optional<Vector3> Wall, Other;
    KeyCode Drive = KeyCode::None;
  };
  for (const Case& c :
       {Case{"in the open", 0, {}, {}}, Case{"backwards", 0, {}, {}, KeyCode::S},
        Case{"nose at a wall", 0, Vector3(0, 2, 3.5f), {}}, Case{"side at a wall", 90, Vector3(0, 2, 2.6f), {}},
        Case{"pressed against a wall", 0, Vector3(0, 2, 3.5f), {}, KeyCode::W},
        Case{"beside another vehicle", 0, {}, Vector3(3.1f, 0, 0)}}) {
    BattleWorld world;
    world.LevelGround();
    // The wall is 1 m thick, so a middle at 3.5 puts its face 3 m ahead of the vehicle's middle,
    // and 2.6 puts it at 2.1 m.
    if (c.Wall) world.Ground(*c.Wall, {20, 4, 1});
    if (c.Other) world.Add({.Position = *c.Other});
    const BattleVehicle vehicle = world.Add({.Heading = c.Heading, .IsOwn = true});
    if (c.Drive != KeyCode::None) Press(c.Drive);
    world.Run(0.5f);
    Press(KeyCode::D);
    world.Run(2);
    // Starting at 90 and turning by at most 190 degrees ends at 280, so the expected range needs
    // no correction for passing 360.
    const float heading = vehicle.Body().GetTransform()->EulerAngles().Y - c.Heading;
    EXPECT_GT(heading, 130) << c.Name;
    EXPECT_LT(heading, 190) << c.Name;
    EXPECT_LT(vehicle.Speed(), 12.5f) << c.Name;
  }
}

TEST(Driving, GetsOutFromUnderAnOverhang) {
  for (float slope : {10.0f, 20.0f, 30.0f}) {
    BattleWorld world;
    world.LevelGround();
    // A positive pitch lowers the far end of the slab, so the room beneath it shrinks as the
    // vehicle drives in.
    world.Ground({0, 2.5f, 5}, {20, 1, 30}, {slope, 0, 0});
    BattleVehicle vehicle = world.Add({.Position = {0, 0, -15}, .IsOwn = true});
    Press(KeyCode::W);
    world.Run(4);
    EXPECT_GT(vehicle.Position().Z, 3) << "below it";
    // Forward must be released first, or both keys would be down at once.
    Release(KeyCode::W);
    Press(KeyCode::S);
    world.Run(4);
    // It must come back past its starting place, so merely rocking loose is not enough.
    EXPECT_LT(vehicle.Position().Z, -15) << slope;
  }
}

TEST(Driving, ClimbsAKerbAndStopsBehindIt) {
  BattleWorld world;
  world.LevelGround();
  // The top of the kerb is at 0.3 m and its edge at 40 - 30 = 10 m ahead.
  world.Ground({0, 0.15f, 40}, {40, 0.3f, 60});
  BattleVehicle vehicle = world.Add({.IsOwn = true});
  Press(KeyCode::W);
  float highest = 0, steepest = 0;
  for (int frame = 0; frame < 60 * 4; ++frame) {
    world.Frame();
    highest = std::max(highest, vehicle.Position().Y);
    steepest = std::max(steepest, Tilt(vehicle));
  }
  // This leaves 15 cm above the kerb for the bounce when the vehicle climbs it.
  EXPECT_LT(highest, 0.45f);
  EXPECT_LT(steepest, 10);
  Release(KeyCode::W);
  world.Run(3);
  EXPECT_NEAR(vehicle.Position().Y, 0.3f, 0.005f);
  EXPECT_LT(vehicle.Body().Velocity().Magnitude(), 0.01f);
  Vector3 place = vehicle.Position();
  world.Run(5);
  // Standing on the kerb, it must not creep, even over five seconds.
  EXPECT_LT((vehicle.Position() - place).Magnitude(), 0.001f);
}

namespace {
// Records the kind and the squared speed of impacts on vehicles with tracks. A reader needs the
// square root to get metres per second.
struct LandingSystem : EntityLookup {
  struct VehicleNode : Node {
    Has<TracksComponent> Tracks;
  };
  LandingSystem() { On<&LandingSystem::Keep>(); }
  void Keep(ImpactReportEvent& event, VehicleNode&) { Reports.push_back({event.Kind, event.NormalSpeedSquared}); }
  // Being static, the list outlives each world, so tests clear it before the events they want to
  // look at.
  static inline std::vector<std::pair<ImpactKind, float>> Reports;
};
}  // namespace

TEST(Driving, LandsOnItsTracksAfterAFall) {
  BattleWorld world([](IEngineService& engine) { engine.RegisterSystem<LandingSystem>(); });
  world.LevelGround();
  // The platform's top is at 3 m, where the vehicle starts, and its edge is 20 m ahead.
  world.Ground({0, 1.5f, 0}, {20, 3, 40});
  BattleVehicle vehicle = world.Add({.Position = {0, 3, 0}, .IsOwn = true});
  LandingSystem::Reports.clear();
  Press(KeyCode::W);
  // The time is chosen so that the vehicle has just left the edge but not landed yet. A change in
  // acceleration would shift that moment.
  world.Run(2.95f);
  EXPECT_EQ(vehicle.Vehicle->GetComponentOf<TracksComponent>().ContactCount(), 0) << "in the air";
  world.Run(2.5f);
  EXPECT_TRUE(AllTracksTouch(vehicle));
  EXPECT_NEAR(vehicle.Position().Y, 0, 0.05f);
  EXPECT_LT(Tilt(vehicle), 2);
  EXPECT_GT(vehicle.Speed(), 11);
  ASSERT_FALSE(LandingSystem::Reports.empty());
  EXPECT_EQ(LandingSystem::Reports[0].first, ImpactKind::Level);
  EXPECT_NEAR(std::sqrt(LandingSystem::Reports[0].second), 6.5f, 1);  // speed after a free fall of 2 m
}

TEST(Driving, ReportsWhatItLandedOnAndWithWhichSide) {
  struct Case {
    ImpactKind Kind;
    Vector3 Place, Turn, Velocity;  // at the start of the fall
  };
  const Vector3 slope{0, 0, 100};  // middle of a slope of 45 degrees that rises ahead
  for (const Case& c : {
           // The two slope cases differ in roll: with 180 degrees the roof meets the slope instead
           // of the tracks. The level case is also upside down, yet it still counts as level.
           Case{ImpactKind::Vehicle, {0, 5, 0}, {}, {}},
           Case{ImpactKind::SlopeLanded, slope + Vector3(0, 5, 0), {-45, 0, 0}, {}},
           Case{ImpactKind::SlopeHit, slope + Vector3(0, 7, 0), {-45, 0, 180}, {}},
           Case{ImpactKind::Level, {30, 5, 0}, {0, 0, 180}, {}},
           Case{ImpactKind::Wall, {60, 6, 0}, {}, {0, 0, 15}},
       }) {
    BattleWorld world([](IEngineService& engine) { engine.RegisterSystem<LandingSystem>(); });
    world.LevelGround();
    world.Ground(slope, {40, 2, 40}, {-45, 0, 0});
    // The wall's face is at Z = 7. At 15 m/s the vehicle gets there in less than half a second and
    // falls little more than 1 m of its 6 m, so it meets the wall before the ground.
    world.Ground({60, 10, 8}, {20, 20, 2});
    world.Add({.Side = 2});
    BattleVehicle vehicle = world.Add({.Position = {-30, 0, 0}, .IsOwn = true});
    vehicle.Body().SetPosition(c.Place);
    vehicle.Body().SetRotation(Quaternion::Euler(c.Turn));
    vehicle.Body().SetVelocity(c.Velocity);
    // One step lets the new pose take effect, and whatever it reports is dropped by the clearing
    // below.
    world.FixedStep();
    LandingSystem::Reports.clear();
    // Stops at the first report, since later bounces may be of another kind.
    for (int frame = 0; frame < 90 && LandingSystem::Reports.empty(); ++frame) world.Frame();
    ASSERT_FALSE(LandingSystem::Reports.empty()) << NameOf(c.Kind);
    EXPECT_EQ(LandingSystem::Reports[0].first, c.Kind)
        << NameOf(LandingSystem::Reports[0].first) << " for " << NameOf(c.Kind);
  }
}

TEST(Driving, VehiclesPushEachOther) {
  struct Case {
    Vector3 Place;
    float Heading;
    float Touching;  // distance between the vehicles' middles when they touch
  };
  for (const Case& meeting : {Case{{0, 0, 12}, 90, 3.8f}, Case{{0.5f, 0, 12}, 180, 4.8f}, Case{{0, 0, 12}, 0, 4.8f}}) {
    BattleWorld world;
    world.LevelGround();
    BattleVehicle pushed = world.Add({.Position = meeting.Place, .Heading = meeting.Heading});
    BattleVehicle pushing = world.Add({.IsOwn = true});
    Press(KeyCode::W);
    for (int frame = 0; frame < 60 * 5; ++frame) {
      world.Frame();
      // The hulls may press into each other by up to 25 cm before this counts as sinking in.
      EXPECT_GT((pushed.Position() - pushing.Position()).Magnitude(), meeting.Touching - 0.25f) << "sinks in";
      for (const BattleVehicle& vehicle : {pushed, pushing}) {
        EXPECT_LT(vehicle.Position().Y, 0.4f) << "flies off";
        EXPECT_LT(Tilt(vehicle), 20);
        EXPECT_LT(vehicle.Body().Velocity().Magnitude(), 12.5f);
      }
    }
    EXPECT_GT(pushed.Position().Z, meeting.Place.Z + 1.5f);
    // The pushing vehicle has to stay close behind, so the other one may not be flung away.
    EXPECT_LT((pushed.Position() - pushing.Position()).Magnitude(), meeting.Touching + 3);
  }
}

TEST(Driving, KeepsItsSpeedWhileItSteersBehindAnotherVehicle) {
  BattleWorld world;
  world.LevelGround();
  const BattleVehicle ahead = world.Add({.Position = {0, 0, 4.8f}}), own = world.Add({.IsOwn = true});
  // The keys drive only the player's own vehicle, so the one ahead gets its forward command
  // directly.
  ahead.Vehicle->GetComponentOf<ChassisComponent>().MoveAxis = 1;
  Press(KeyCode::W);
  world.Run(2);
  ASSERT_GT(own.Speed(), 11);
  Press(KeyCode::D);
  for (int frame = 0; frame < 30; ++frame) {
    world.Frame();
    // The velocity is checked in each frame, because a short loss of speed at the contact would no
    // longer show at the end.
    EXPECT_GT(own.Body().Velocity().Magnitude(), 10) << frame;
  }
}

TEST(Driving, TurnsBetweenAWallAndAnotherVehicle) {
  struct Case {
    float X, Heading;  // of the other vehicle
    KeyCode Turn;
  };
  for (const Case& c : {Case{-2.4f, 0, KeyCode::D}, Case{2.4f, 0, KeyCode::A}, Case{0, 45, KeyCode::D}}) {
    BattleWorld world;
    world.LevelGround();
    // The wall's face is at -2.8, only 2.45 m behind the middle of the own vehicle, which leaves
    // hardly any room to swing its tail.
    world.Ground({0, 2, -3.3f}, {40, 4, 1});
    world.Add({.Position = {c.X, 0, c.Heading == 0 ? 4.5f : 4.35f}, .Heading = c.Heading});
    const BattleVehicle own = world.Add({.Position = {0, 0, -0.35f}, .IsOwn = true});
    Press(KeyCode::W);
    Press(c.Turn);
    world.Run(5);
    // The angle has no sign, so one check serves left and right turns.
    EXPECT_GT(Vector3::Angle(own.Body().GetTransform()->Forward(), Vector3::Forward), 25) << c.X;
  }
}

TEST(Driving, TurnsAwayFromAWallWhilePushingAVehicle) {
  BattleWorld world;
  world.LevelGround();
  // The wall's face is at -1.6 m, right beside the vehicle, so its tail meets the wall when it
  // turns right.
  world.Ground({-2.1f, 2, 0}, {1, 4, 60});
  world.Add({.Position = {0.2f, 0, 4.85f}});
  const BattleVehicle own = world.Add({.IsOwn = true});
  Press(KeyCode::W);
  Press(KeyCode::D);
  world.Run(2);
  EXPECT_GT(own.Body().GetTransform()->EulerAngles().Y, 90);
}

TEST(Driving, DrivesOffAnOverturnedVehicle) {
  BattleWorld world;
  world.LevelGround();
  // The second vehicle waits 20 m away until the overturned one has come to rest, and is then
  // dropped on top of it.
  const BattleVehicle wreck = world.Add({}), own = world.Add({.Position = {20, 0, 0}, .IsOwn = true});
  wreck.Body().SetPosition({0, 2.2f, 0});
  wreck.Body().SetRotation(Quaternion::Euler(0, 0, 180));
  world.Run(2);
  own.Body().SetPosition({0, 3, 0});
  world.Run(2);
  // If it had slid off to the ground, driving away would prove nothing.
  ASSERT_GT(own.Position().Y, 0.2f);
  Press(KeyCode::W);
  world.Run(3);
  EXPECT_GT(own.Position().Z, 5);
}

TEST(Driving, EqualSeedsAndKeysGiveEqualResults) {
  auto battle = [] {
    BattleWorld world;
    world.LevelGround();
    world.Ground({0, 0.1f, 30}, {40, 0.2f, 10}, {0, 20, 0});
    std::vector<BattleVehicle> vehicles{world.Add({.IsOwn = true})};
    for (int i = 0; i < 5; ++i) {
      vehicles.push_back(world.Add({.Position = {i * 4.0f - 8, 0, 15.0f + i % 2 * 6}, .Heading = i * 50.0f}));
    }
    Press(KeyCode::W);
    world.Run(2);
    Press(KeyCode::D);
    world.Run(4);
    std::vector<Vector3> places;
    for (const BattleVehicle& vehicle : vehicles) places.push_back(vehicle.Position());
    return places;
  };
  std::vector<Vector3> first = battle(), second = battle();
  // Vehicles 1 and 3 start at (-8, 0, 15) and (0, 0, 15). If neither had been moved, equal results
  // would say nothing about collisions.
  EXPECT_GT((first[1] - Vector3(-8, 0, 15)).Magnitude() + (first[3] - Vector3(0, 0, 15)).Magnitude(), 0.5f)
      << "they met";
  for (std::size_t i = 0; i < first.size(); ++i) EXPECT_TRUE(first[i].Equals(second[i])) << i;
}
