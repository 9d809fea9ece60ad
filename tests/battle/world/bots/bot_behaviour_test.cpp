/*
 * Tests how a bot drives, aims and fires, by letting simulated time pass and then reading its
 * components. AddBot gives a vehicle weapon settings and leaves destination and combat to Order,
 * which a test with weapon settings of its own calls directly. Driving tests fix the path with
 * SetWalkingCorners, so that a wall can stand in the way without the path leading round it. The
 * log is static: the fixture resets its counts and hits, and loops that count per pass reset their
 * counter again.
 */
#include <gtest/gtest.h>

#include "app/weapon_cases.h"
#include "battle/vehicle/bot_brain.h"
#include "battle/vehicle/driving/chassis.h"
#include "battle/vehicle/turret/turret.h"
#include "battle/vehicle/vehicle_state.h"
#include "battle/weapons/firing/fire_events.h"
#include "battle/weapons/firing/trigger_state.h"
#include "battle/weapons/firing/weapon_charge.h"
#include "battle/weapons/hits/hit_list_event.h"
#include "battle/weapons/weapon_settings.h"
#include "framework/system.h"
#include "model/vehicle/weapon_state.h"
#include "platform/physics/testing.h"
#include "support/battle_world.h"

using namespace game;
using test::BattleVehicle;
using test::BattleWorld;

namespace {

/// Logs the actions of bots.
struct BotLogSystem : EntityLookup {
  struct VehicleNode : Node {
    Has<ChassisComponent> Chassis;
  };
  struct WeaponNode : Node {
    Has<WeaponKindComponent> Weapon;
  };
  BotLogSystem() {
    On<&BotLogSystem::NoteControl>();
    On<&BotLogSystem::NoteId>();
    On<&BotLogSystem::NoteShot>();
    On<&BotLogSystem::NoteHits>();
  }
  void NoteControl(ChassisControlChangedEvent&, VehicleNode&) { ++Controls; }
  void NoteId(BotIdEvent& event, VehicleNode&) { Id = event.Id; }
  void NoteShot(FireEvent&, WeaponNode&) { ++Shots; }
  void NoteHits(HitListEvent& event, WeaponNode&) {
    for (const HitSnapshot& hit : event.Hits) Hits.push_back(hit.Entity);
  }
  static inline int Controls, Shots, Id;
  static inline std::vector<std::shared_ptr<IEntity>> Hits;
};

class BotTest : public testing::Test {
 protected:
  BotTest() {
    BotLogSystem::Controls = BotLogSystem::Shots = 0;
    BotLogSystem::Hits.clear();
    world.LevelGround();
  }
  ~BotTest() override {
    SetWalkingCorners({});
    BotLogSystem::Hits.clear();
  }

  /// Adds a vehicle with the components that the server shares for a bot.
  BattleVehicle AddBot(const test::VehicleOrder& order, IEntity* target, float accuracy = 1) {
    BattleVehicle bot = world.Add(order);
    bot.Weapon->AddComponentOf<BarrelShotSettings>([](auto& settings) { settings.Range = 300; });
    bot.Weapon->AddComponentOf<TwoSidedFanSettings>([](auto& settings) {
      settings.FirstAngle = settings.SecondAngle = 6;
      settings.FirstCount = settings.SecondCount = 9;
    });
    bot.Weapon->AddComponentOf<ShotCooldownSettings>([](auto& settings) { settings.Seconds = 2; });
    Order(bot, target, accuracy);
    return bot;
  }
  // With a target the bot follows that entity and fights it; with null it heads for Point and is
  // not engaged. FollowEntity has to be false then, because a bot told to follow nothing leaves
  // its input as it is.
  static void Order(const BattleVehicle& bot, IEntity* target, float accuracy) {
    bot.Vehicle->AddComponentOf<BotDestination>([&](BotDestination& destination) {
      destination.Active = true;
      destination.FollowEntity = target != nullptr;
      if (target) destination.TargetEntity = target->Share();
      destination.Point = {0, 0, 50};
    });
    bot.Vehicle->AddComponentOf<BotCombat>([&](BotCombat& combat) {
      combat.Engaged = target != nullptr;
      combat.Accuracy = accuracy;
    });
  }

  BattleWorld world{[](IEngineService& engine) { engine.RegisterSystem<BotLogSystem>(); }};
};

}  // namespace

TEST_F(BotTest, FindsItsWayAroundAWallAndShootsAnEnemy) {
  world.Ground({0, 2, 20}, {24, 4, 2});
  BattleVehicle enemy = world.Add({.Position = {0, 0, 45}, .Side = 2});
  BattleVehicle bot = AddBot({.Position = {0, 0, 0}}, enemy.Vehicle);
  float widest = 0;
  for (int second = 0; second < 60 && BotLogSystem::Hits.empty(); ++second) {
    world.Run(1);
    widest = std::max(widest, std::fabs(bot.Position().X));
  }
  EXPECT_GT(widest, 10) << "it went around";
  EXPECT_GT(bot.Position().Z, 15);
  EXPECT_GT(BotLogSystem::Shots, 0);
  // Ends the test when nothing was hit, since front() of an empty vector is undefined.
  ASSERT_FALSE(BotLogSystem::Hits.empty());
  EXPECT_EQ(BotLogSystem::Hits.front().get(), enemy.Vehicle);
}

TEST_F(BotTest, HoldsTheTriggerOfAChargedWeaponAsPlayersDo) {
  BattleVehicle enemy = world.Add({.Position = {0, 0, 30}, .Side = 2});
  BattleVehicle bot = AddBot({}, enemy.Vehicle);
  WeaponCharge& charge = bot.Weapon->AddComponentOf<WeaponCharge>([](auto& full) { full.Value = 1; });
  auto isFiring = [&] { return bot.Weapon->HasComponentOf<TriggerFiringState>(); };
  for (int second = 0; second < 20 && !isFiring(); ++second) world.Run(1);
  EXPECT_TRUE(isFiring());
  EXPECT_GT(BotLogSystem::Shots, 0);
  // charge refers to the component on the gun, so the next frame sees it empty and lets go of the
  // trigger, although the enemy is still there.
  charge.Value = 0;
  world.Frame();
  EXPECT_FALSE(isFiring());
  charge.Value = 1;
  for (int second = 0; second < 20 && !isFiring(); ++second) world.Run(1);
  EXPECT_TRUE(isFiring());
  // No frame runs after this, so the trigger state has to go with the removal itself.
  bot.Vehicle->RemoveComponentOf<ControlEnabledComponent>();
  EXPECT_FALSE(isFiring());
}

TEST_F(BotTest, DrivesAheadAndReversesFromAWall) {
  struct Case {
    float WallDistance;  // from the front of the hull, which is 2.5 m ahead of its middle
    float Move;
  };
  float x = 0;
  // At 0.4 m the bot backs off and at 0.6 m it drives on, though both set FrontWall: noticing a
  // wall and reversing from it have separate limits.
  for (const Case& now : {Case{30, 1}, Case{0.4f, -1}, Case{0.6f, 1}}) {
    // Starts disabled, so that the wall and the kinematic body are in place before control is
    // enabled, the moment from which the times below count.
    BattleVehicle bot = AddBot({.Position = {x, 0, 0}, .IsEnabled = false}, nullptr);
    SetWalkingCorners({{{x, 0, 0}, {x, 0, 50}}});
    bot.Body().IsKinematic = true;
    // Half the depth of the wall is added so that its near face is at WallDistance: for 0.4 its
    // middle is at z 3.4 and its face at 2.9.
    world.Ground({x, 2, 2.5f + now.WallDistance + 0.5f}, {10, 4, 1});
    BotLogSystem::Controls = 0;
    bot.Vehicle->AddComponentOf<ControlEnabledComponent>();
    world.Run(0.25f);
    const ChassisComponent& chassis = bot.Vehicle->GetComponentOf<ChassisComponent>();
    EXPECT_EQ(chassis.MoveAxis, 1) << "it has not looked yet";
    EXPECT_EQ(chassis.TurnAxis, 0);
    EXPECT_EQ(BotLogSystem::Controls, 1) << "told once, not in every step";
    world.Run(0.15f);
    // The checks fall between about 0.40 and 0.66 s after the start. Reversing begins after 0.25 s
    // and lasts about 0.5 s, so it cannot be over yet and the axis must hold through all 14 steps.
    for (int i = 0; i < 14; ++i) {
      EXPECT_EQ(chassis.MoveAxis, now.Move) << now.WallDistance << " m, step " << i;
      world.Run(0.02f);
    }
    EXPECT_EQ(bot.Vehicle->GetComponentOf<BotBrain>().FrontWall, now.WallDistance < 2);
    // Controls counts for all vehicles and the corners are not tied to one bot, so this bot is
    // switched off before the next case.
    bot.Vehicle->RemoveComponentOf<ControlEnabledComponent>();
    x += 40;
  }
}

/// Paths ignore vehicles, and objects that were added after the map was built.
TEST_F(BotTest, GetsAwayFromAnUnexpectedObstacle) {
  float x = 0;
  for (float wall : {12.0f, 20.0f, 27.0f, 35.0f}) {
    SCOPED_TRACE(wall);
    BattleVehicle bot = AddBot({.Position = {x, 0, 0}}, nullptr);
    SetWalkingCorners({{{x, 0, 0}, {x, 0, 60}}});
    world.Ground({x, 2, wall}, {10, 4, 1});
    int back = 0;
    for (int step = 0; step < 300; ++step) {
      world.Run(0.05f);
      // Adds 1 for each step in reverse. More than 20 of the 300 steps of 0.05 s must count, which
      // is over one second of reversing in 15 s.
      back += bot.Vehicle->GetComponentOf<ChassisComponent>().MoveAxis < 0;
    }
    EXPECT_GT(back, 20);
    EXPECT_FALSE(bot.Vehicle->GetComponentOf<BotBrain>().FrontObstacle) << "it does not see itself";
    world.Engine().DeleteEntity(*bot.Weapon);
    world.Engine().DeleteEntity(*bot.Vehicle);
    x += 40;
  }
}

TEST_F(BotTest, ReversesFromAVehicleAndWaits) {
  world.Add({.Position = {0, 0, 5.8f}}).Body().IsKinematic = true;  // 0.8 m in front of the bot
  const BattleVehicle bot = AddBot({}, nullptr);
  SetWalkingCorners({{{0, 0, 0}, {0, 0, 50}}});
  // With both vehicles kinematic the gap stays at 5.8 - 2 * 2.5 = 0.8 m. The bot reverses from a
  // vehicle at that distance, while it still drives on at 0.6 m from a wall.
  bot.Body().IsKinematic = true;
  const ChassisComponent& chassis = bot.Vehicle->GetComponentOf<ChassisComponent>();
  while (chassis.MoveAxis != -1 && Time::TimeSinceLevelLoad() < 5) world.FixedStep();
  // Measures two phases in turn: 0.5 s in reverse, then 3 s of standing still. The time limits of
  // the loops turn a phase that does not end into a failed check.
  for (float move : {-1.0f, 0.0f}) {
    const float start = Time::TimeSinceLevelLoad();
    while (chassis.MoveAxis == move && Time::TimeSinceLevelLoad() < 10) world.Frame(0.02f);
    EXPECT_NEAR(Time::TimeSinceLevelLoad() - start, move == 0 ? 3 : 0.5f, 0.1f) << move;
  }
}

TEST_F(BotTest, ShootsWithEachKindOfWeapon) {
  for (const test::WeaponCase& kind : test::WeaponCases::All()) {
    SCOPED_TRACE(kind.Kind);
    const BattleVehicle enemy = world.Add({.Position = {0, 0, 15}, .Side = 2}), bot = world.Add({});
    bot.Weapon->RemoveComponentOf<WeaponKindComponent>();
    bot.Weapon->AddComponentOf<WeaponKindComponent>([&](auto& its) { its.Kind = kind.Kind; });
    for (const auto& setting : kind.Settings()) {
      if (!bot.Weapon->HasComponent(ClassOf(*setting))) bot.Weapon->AddComponent(setting);
    }
    BotLogSystem::Shots = 0;
    // AddBot would mix its barrel, fan and cooldown settings into those of the kind under test.
    Order(bot, enemy.Vehicle, 1);
    world.Run(6);
    EXPECT_GT(BotLogSystem::Shots, 0);
    for (const BattleVehicle& vehicle : {bot, enemy}) {
      world.Engine().DeleteEntity(*vehicle.Weapon);
      world.Engine().DeleteEntity(*vehicle.Vehicle);
    }
  }
}

TEST_F(BotTest, StopsWithoutADestination) {
  BattleVehicle bot = AddBot({}, nullptr);
  SetWalkingCorners({{{0, 0, 0}, {0, 0, 50}}});
  world.Run(0.1f);
  ChassisComponent& chassis = bot.Vehicle->GetComponentOf<ChassisComponent>();
  BotDestination& destination = bot.Vehicle->GetComponentOf<BotDestination>();
  EXPECT_EQ(chassis.MoveAxis, 1);
  destination.FollowEntity = true;  // without a target to follow, the input stays unchanged
  // On this straight path the bot itself would steer with 0, so finding 0.25 again shows that it
  // wrote nothing. Clearing Active, in contrast, makes it write 0 to both axes.
  chassis.TurnAxis = 0.25f;
  world.Run(0.1f);
  EXPECT_EQ(chassis.TurnAxis, 0.25f);
  destination.FollowEntity = destination.Active = false;
  world.Run(0.1f);
  EXPECT_EQ(chassis.MoveAxis, 0);
  EXPECT_EQ(chassis.TurnAxis, 0);
}

TEST_F(BotTest, StopsWhileItHasNoGun) {
  BattleVehicle bot = AddBot({}, nullptr);
  SetWalkingCorners({{{0, 0, 0}, {0, 0, 50}}});
  world.Run(0.1f);
  const ChassisComponent& chassis = bot.Vehicle->GetComponentOf<ChassisComponent>();
  EXPECT_EQ(chassis.MoveAxis, 1);
  world.Engine().DeleteEntity(*bot.Weapon);
  world.Run(0.1f);
  EXPECT_EQ(chassis.MoveAxis, 0);
  EXPECT_TRUE(BotBrain::IsDrivenHere(*bot.Vehicle));
}

TEST_F(BotTest, SkipsCornersOfThePathAtItsSide) {
  BattleVehicle bot = AddBot({.IsEnabled = false}, nullptr);
  bot.Body().IsKinematic = true;
  // Index 1 is the next corner, as corner 0 is where the bot stands. The distant replan time keeps
  // this path from being replaced during the first steps.
  BotPathRecord path{.NextReplanTime = 1e9f, .CornerIndex = 1};
  const Vector3 ahead{0, 0, 20};
  // Seen from a bot that looks along z, the second corner lies at 90 degrees and the third at
  // about 81, so a single step passes over both to index 3.
  path.Corners = {{0, 0, 0}, {30, 0, 0}, {31, 0, 5}, ahead, {0, 0, 30}, {0, 0, 40}, {0, 0, 50}};
  BotBrain& brain = bot.Vehicle->GetComponentOf<BotBrain>();
  brain.Path = std::make_unique<BotPathRecord>(path);
  world.FixedStep();
  EXPECT_EQ(brain.Path->CornerIndex, 3);
  EXPECT_EQ(brain.TargetPoint, ahead);
  world.FixedStep();
  EXPECT_EQ(brain.Path->CornerIndex, 3) << "it lies ahead";

  SetWalkingCorners({{{0, 0, 0}}});  // there is no path
  // A replan is due now and finds nothing. It is tried again in the next step, so a new path is
  // taken up as soon as there is one.
  brain.Path->NextReplanTime = 0;
  world.FixedStep();
  EXPECT_EQ(brain.Path->Corners.size(), 7) << "it keeps the old one";
  SetWalkingCorners({{{0, 0, 0}, {5, 0, 5}, {9, 0, 9}}});
  world.FixedStep();
  EXPECT_EQ(brain.TargetPoint, Vector3(5, 0, 5));
  EXPECT_GE(brain.Path->NextReplanTime, Time::TimeSinceLevelLoad() + 0.4f);
}

TEST_F(BotTest, MissesOnPurposeWhenItsAccuracyIsLow) {
  BattleVehicle enemy = world.Add({.Position = {0, 0, 30}, .Side = 2});
  BattleVehicle bot = AddBot({}, enemy.Vehicle, 0);  // an accuracy of 0 always misses
  bot.Vehicle->GetComponentOf<BotDestination>().Active = false;
  world.Run(8);
  EXPECT_GE(BotLogSystem::Shots, 2);
  EXPECT_TRUE(BotLogSystem::Hits.empty());
  // In the space of the turret, X is the distance to the side: more than 3 m at a range of 30 m
  // means that it points over 5 degrees past the enemy.
  Vector3 beside = bot.Turret()->GetTransform()->InverseTransformPoint(enemy.Position());
  EXPECT_GT(std::fabs(beside.X), 3);

  bot.Vehicle->RemoveComponentOf<ControlEnabledComponent>();
  EXPECT_EQ(bot.Weapon->GetComponentOf<TurretState>().Angle, 0);
  EXPECT_FALSE(bot.Vehicle->GetComponentOf<BotCombat>().Fire);
}

TEST_F(BotTest, DoesNotFireAtACoveredTargetAndRequestsAnother) {
  BattleVehicle enemy = world.Add({.Position = {0, 0, 30}, .Side = 2});
  Ref<GameObject> cover = world.Ground({0, 3, 15}, {30, 6, 2});
  BattleVehicle bot = AddBot({}, enemy.Vehicle);
  bot.Vehicle->GetComponentOf<BotDestination>().Active = false;
  world.Run(4);
  EXPECT_TRUE(bot.Vehicle->GetComponentOf<BotCombat>().LineOfFireBlocked);
  EXPECT_EQ(BotLogSystem::Shots, 0);

  Object::DestroyImmediate(cover);
  // Added before time runs on, so that the bot cannot fire once the cover is gone. The line of
  // fire is free then, and the marker alone holds back the shot.
  bot.Weapon->AddComponentOf<FireBlockMarker>();
  world.Run(4);
  EXPECT_FALSE(bot.Vehicle->GetComponentOf<BotCombat>().LineOfFireBlocked);
  EXPECT_EQ(BotLogSystem::Shots, 0);
  bot.Weapon->RemoveComponentOf<FireBlockMarker>();
  world.Run(2);
  EXPECT_GT(BotLogSystem::Shots, 0);
}

TEST_F(BotTest, SendsItsNumberAndIsMarkedWhileItFollowsThePlayer) {
  BattleVehicle own = world.Add({.IsOwn = true}), other = world.Add({.Position = {20, 0, 0}});
  BattleVehicle bot = AddBot({.Position = {0, 0, 40}, .IsEnabled = false, .Side = 2}, own.Vehicle);
  bot.Vehicle->AddComponentOf<BotIdComponent>([](auto& number) { number.Id = 17; });
  EXPECT_EQ(BotLogSystem::Id, 17);
  world.Frame();
  EXPECT_TRUE(bot.Vehicle->HasComponentOf<HuntsPlayerMarker>());
  bot.Vehicle->GetComponentOf<BotDestination>().TargetEntity = other.Vehicle->Share();
  world.Frame();
  EXPECT_FALSE(bot.Vehicle->HasComponentOf<HuntsPlayerMarker>());
}
