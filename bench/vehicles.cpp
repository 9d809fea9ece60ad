// Measures a fixed step of a battle: 40 tracked vehicles with ten suspension rays each drive on a map of 100,000
// triangles.

#include <benchmark/benchmark.h>

#include "battle/vehicle/driving/chassis.h"
#include "battle/vehicle/driving/track.h"
#include "hills.h"
#include "support/battle_world.h"

using namespace game;
using test::BattleVehicle;
using test::BattleWorld;

namespace {

float Height(float x, float z) {
  return 6 * std::sin(x * 0.03f) * std::cos(z * 0.04f) + 0.1f * std::sin(x * 0.7f) + 0.1f * std::cos(z * 0.9f);
}

void AddHills() {
  auto mesh = HillMesh(&Height);
  GameObject::Create("Hills", [&](GameObject& map) {
    map.Layer = 11;
    map.AddComponent<MeshCollider>()->SharedMesh = mesh;
  });
}

void DrivingBattle(benchmark::State& state) {
  BattleWorld world;
  AddHills();
  std::vector<BattleVehicle> vehicles;
  for (int i = 0; i < 40; ++i) {
    float x = 20.0f * (i % 8) - 70, z = 20.0f * (i / 8) - 40;
    vehicles.push_back(world.Add({.Position = {x, Height(x, z) + 0.5f, z}, .Heading = 37.0f * i}));
  }
  for (int i = 0; i < 40; ++i) {
    auto& chassis = vehicles[i].Vehicle->GetComponentOf<ChassisComponent>();
    chassis.MoveAxis = 1;
    chassis.TurnAxis = i % 3 - 1.0f;
  }
  world.Run(2);
  for (auto _ : state) world.FixedStep();
  int standing = 0;
  float speed = 0;
  for (const BattleVehicle& vehicle : vehicles) {
    standing += vehicle.Vehicle->GetComponentOf<TracksComponent>().ContactCount() > 0;
    speed += vehicle.Speed() / 40;
  }
  state.counters["standing"] = standing;
  state.counters["speed"] = speed;
}
BENCHMARK(DrivingBattle)->Unit(benchmark::kMicrosecond)->Iterations(400);

}  // namespace
