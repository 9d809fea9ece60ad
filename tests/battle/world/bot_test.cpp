/*
 * Runs a bot in a simulated battle until it has driven round a wall and hit the enemy behind it.
 * BotLogSystem is created by the engine, so it hands its findings to the test through static
 * fields, which the fixture empties because they outlive a test. AddBot turns a plain vehicle into
 * a bot by adding weapon settings and orders; after that the test just lets time pass and reads
 * positions and the log.
 */
#include <gtest/gtest.h>

#include "battle/vehicle/chassis.h"
#include "battle/vehicle/turret.h"
#include "battle/vehicle/vehicle_state.h"
#include "battle/weapons/fire_events.h"
#include "battle/weapons/weapon_settings.h"
#include "battle/weapons/weapon_state.h"
#include "battle/world/bot_brain.h"
#include "framework/system.h"
#include "platform/physics/testing.h"
#include "services/hits/hit_list_event.h"
#include "support/battle_world.h"

using namespace game;
using test::BattleVehicle;
using test::BattleWorld;

namespace {

/// Notes what bots do.
struct BotLogSystem : EntityLookup {
  struct VehicleNode : Node {
    Has<ChassisComponent> Chassis;
  };
  struct WeaponNode : Node {
    Has<WeaponKindComponent> Weapon;
  };
  BotLogSystem() {
    On<&BotLogSystem::NoteControl>();
    On<&BotLogSystem::NoteShot>();
    On<&BotLogSystem::NoteHits>();
  }
  void NoteControl(ChassisControlChangedEvent&, VehicleNode&) { ++Controls; }
  void NoteShot(FireEvent&, WeaponNode&) { ++Shots; }
  void NoteHits(HitListEvent& event, WeaponNode&) {
    for (const HitSnapshot& hit : event.Hits) Hits.push_back(hit.Entity);
  }
  static inline int Controls, Shots;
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
    // Runs while world still exists, as members are destroyed after this body, so the log lets go
    // of its shared entities before their engine is gone.
    SetWalkingCorners({});
    BotLogSystem::Hits.clear();
  }

  /// As the server shares it.
  BattleVehicle AddBot(const test::VehicleOrder& order, IEntity* target, float accuracy = 1) {
    BattleVehicle bot = world.Add(order);
    bot.Weapon->AddComponentOf<BarrelShotSettings>([](auto& settings) { settings.Range = 300; });
    bot.Weapon->AddComponentOf<TwoSidedFanSettings>([](auto& settings) {
      settings.FirstAngle = settings.SecondAngle = 6;
      settings.FirstCount = settings.SecondCount = 9;
    });
    bot.Weapon->AddComponentOf<ShotCooldownSettings>([](auto& settings) { settings.Seconds = 2; });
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
    return bot;
  }

  BattleWorld world{[](IEngineService& engine) { engine.RegisterSystem<BotLogSystem>(); }};
};

}  // namespace

TEST_F(BotTest, FindsItsWayAroundAWallAndShootsAnEnemy) {
  // The wall covers x from -12 to 12 and z from 19 to 21, right across the straight line from the
  // bot at z 0 to the enemy at z 45.
  world.Ground({0, 2, 20}, {24, 4, 2});
  BattleVehicle enemy = world.Add({.Position = {0, 0, 45}, .Side = 2});
  BattleVehicle bot = AddBot({.Position = {0, 0, 0}}, enemy.Vehicle);
  float widest = 0;
  // Ends with the first hit. The limit of 60 simulated seconds makes a bot that gets stuck fail
  // the checks below instead of running for ever.
  for (int second = 0; second < 60 && BotLogSystem::Hits.empty(); ++second) {
    world.Run(1);
    widest = std::max(widest, std::fabs(bot.Position().X));
  }
  EXPECT_GT(widest, 10) << "it went around";
  EXPECT_GT(bot.Position().Z, 15);
  EXPECT_GT(BotLogSystem::Shots, 0);
  ASSERT_FALSE(BotLogSystem::Hits.empty());
  EXPECT_EQ(BotLogSystem::Hits.front().get(), enemy.Vehicle);
}
