#include <gtest/gtest.h>

#include "battle/vehicle/physics_util.h"
#include "battle/vehicle/track.h"
#include "battle/weapons/fire_events.h"
#include "battle/weapons/impact_event.h"
#include "battle/weapons/ray_targeting.h"
#include "battle/weapons/weapon_settings.h"
#include "services/hits/hit_list_event.h"
#include "support/battle_world.h"

using namespace game;
using test::BattleVehicle;
using test::BattleWorld;

namespace {

/// Keeps what shots report.
struct ShotLog : EntityLookup {
  struct WeaponNode : Node {
    Has<RayTargeting> Targeting;
  };
  struct VehicleNode : Node {
    Has<TracksComponent> Tracks;
  };
  ShotLog() {
    On<&ShotLog::KeepPass>();
    On<&ShotLog::KeepHits>();
    On<&ShotLog::KeepImpact>();
    Best = Rays = 0;
    Hits.clear();
    Impacts.clear();
  }
  void KeepPass(ShotFinishedEvent& event, WeaponNode&) {
    Rays = event.Data->Results.size();
    Best = event.Data->BestIndex;
  }
  void KeepHits(HitListEvent& event, WeaponNode&) { Hits = event.Hits; }
  void KeepImpact(ImpactEvent& event, VehicleNode&) { Impacts.push_back({event.Force(), event.Factor()}); }

  static inline std::size_t Rays;
  static inline int Best;
  static inline std::vector<HitSnapshot> Hits;
  static inline std::vector<std::pair<Vector3, float>> Impacts;
};

class ShotTest : public testing::Test {
 protected:
  ShotTest() { world.LevelGround(); }

  BattleWorld world{[](IEngineService& engine) { engine.RegisterSystem<ShotLog>(); }};
};

template <class T>
void Give(IEntity* entity, auto fill) {
  entity->AddComponentOf<T>(fill);
}

}  // namespace

// The barrel's pivot stands 1.9 m high; the target part of the enemy's hull begins 2.4 m before its middle.
TEST_F(ShotTest, PassesTheOwnHullAndPushesTheEnemyBehindIt) {
  BattleVehicle own = world.Add({.IsOwn = true}), enemy = world.Add({.Position = {0, 0, 8.4f}, .Side = 2});
  Give<BarrelShotSettings>(own.Weapon, [](auto& aim) { aim.Range = 100; });
  Give<RayFanSettings>(own.Weapon, [](auto& fan) { fan.Angle = 10, fan.Count = 2, fan.Rows = 1; });
  Give<ImpactStrength>(own.Weapon, [](auto& impact) { impact.Impulse = 1; });
  Give<FalloffSettings>(own.Weapon, [](auto& f) { f.InnerRadius = 2, f.OuterRadius = 10, f.MinPercent = 20; });
  world.Run(1);
  FireFollowEvent fire;
  world.Engine().ScheduleEvent(fire, *own.Weapon);
  EXPECT_EQ(ShotLog::Rays, 5u);
  ASSERT_EQ(ShotLog::Hits.size(), 1u);
  EXPECT_EQ(ShotLog::Hits[0].Entity.get(), enemy.Vehicle);
  ASSERT_EQ(ShotLog::Impacts.size(), 1u);
  std::printf("best %d dist %f force %f\n", ShotLog::Best, ShotLog::Hits[0].Distance,
              ShotLog::Impacts[0].first.Magnitude());
}
