// Measures a shot with 25 rays, on a battle map with 100,000 triangles and 12 vehicles.

#include <benchmark/benchmark.h>

#include "battle/weapons/firing/fire_events.h"
#include "battle/weapons/targeting/ray_targeting.h"
#include "battle/weapons/weapon_settings.h"
#include "hills.h"
#include "support/battle_world.h"

using namespace game;
using test::BattleVehicle;
using test::BattleWorld;

namespace {

float Height(float x, float z) { return 6 * std::sin(x * 0.03f) * std::cos(z * 0.04f); }

void AddHills() {
  auto mesh = HillMesh(&Height);
  for (int layer : {11, 23}) {
    GameObject::Create("Hills", [&](GameObject& map) {
      map.Layer = layer;
      map.AddComponent<MeshCollider>()->SharedMesh = mesh;
    });
  }
}

struct Battle {
  Battle() {
    AddHills();
    for (int i = 0; i < 12; ++i) {
      float x = 12.0f * (i % 4) - 18, z = 15.0f * (i / 4) - 15;
      vehicles.push_back(world.Add({.Position = {x, Height(x, z) + 0.5f, z}, .IsOwn = i == 0, .Side = i % 2}));
    }
    IEntity& weapon = *vehicles[0].Weapon;
    weapon.AddComponentOf<BarrelShotSettings>([](auto& aim) { aim.Range = 300; });
    weapon.AddComponentOf<TwoSidedFanSettings>([](auto& fan) {
      fan.FirstAngle = 6, fan.SecondAngle = 9;
      fan.FirstCount = fan.SecondCount = 12;
    });
    weapon.AddComponentOf<ImpactStrength>([](auto& impact) { impact.Impulse = 0; });
    world.Run(2);
  }
  BattleWorld world;
  std::vector<BattleVehicle> vehicles;
};

/// Measures the search for the targets that a weapon would hit.
void Aiming(benchmark::State& state) {
  Battle battle;
  std::size_t rays = 0, hits = 0;
  for (auto _ : state) {
    TargetingRequestEvent request(TargetingEngine::Pools->TakeData());
    battle.world.Engine().ScheduleEvent(request, *battle.vehicles[0].Weapon);
    rays = request.Data->Results.size();
    hits = 0;
    for (auto* ray : request.Data->Results) hits += ray->HasTargetHits();
    TargetingEngine::Pools->ForEachClear();
  }
  state.counters["rays"] = rays;
  state.counters["on targets"] = hits;
}
BENCHMARK(Aiming)->Unit(benchmark::kMicrosecond);

/// Measures everything that a shot causes: the rays, the report to the server, and the pushes.
void Shot(benchmark::State& state) {
  Battle battle;
  for (auto _ : state) {
    FireFollowEvent fire;
    battle.world.Engine().ScheduleEvent(fire, *battle.vehicles[0].Weapon);
    TargetingEngine::Pools->ForEachClear();
  }
}
BENCHMARK(Shot)->Unit(benchmark::kMicrosecond);

}  // namespace
