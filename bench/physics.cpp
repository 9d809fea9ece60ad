// Measures a battle map of 100,000 triangles: single rays, and fixed steps with 40 bodies that drive on it.

#include "platform/physics/physics.h"

#include <benchmark/benchmark.h>

#include "hills.h"
#include "platform/core/core.h"
#include "platform/runtime/runtime.h"

using namespace platform;

namespace {

float Height(float x, float z) {
  return 6 * std::sin(x * 0.03f) * std::cos(z * 0.04f) + 0.3f * std::sin(x * 0.7f) + 0.3f * std::cos(z * 0.9f);
}

Ref<GameObject> HilledMap() {
  auto mesh = HillMesh(&Height);
  return GameObject::Create("Map", [&](GameObject& map) { map.AddComponent<MeshCollider>()->SharedMesh = mesh; });
}

std::vector<Ref<Rigidbody>> Bodies() {
  std::vector<Ref<Rigidbody>> bodies;
  for (int i = 0; i < 40; ++i) {
    auto object = GameObject::Create("Body", [&](GameObject& o) {
      o.AddComponent<BoxCollider>()->Size = {2, 1, 3};
      o.AddComponent<Rigidbody>()->SetMass(1000);
      float x = 20.0f * (i % 8) - 70, z = 20.0f * (i / 8) - 40;
      o.GetTransform()->SetPosition({x, Height(x, z) + 1.5f, z});
    });
    bodies.push_back(object->GetComponent<Rigidbody>());
  }
  return bodies;
}

enum class RayKind { Suspension, Shot, Any };

void OneRay(benchmark::State& state, RayKind kind) {
  Runtime runtime;
  auto map = HilledMap();
  auto bodies = Bodies();
  struct Case {
    Vector3 Origin, Way;
    float Length;
  };
  std::vector<Case> rays(1 << 16);
  for (Case& ray : rays) {
    float x = Random::Range(-MapSide / 2, MapSide / 2), z = Random::Range(-MapSide / 2, MapSide / 2);
    auto side = [] { return Random::Range(-1.0f, 1.0f); };
    if (kind == RayKind::Suspension) ray = {{x, Height(x, z) + 1, z}, {0.2f * side(), -1, 0.2f * side()}, 1.3f};
    if (kind == RayKind::Shot) ray = {{x, Height(x, z) + 2, z}, {side(), 0.05f * side(), side()}, 1000};
    if (kind == RayKind::Any) ray = {{x, Height(x, z) + 20, z}, Random::OnUnitSphere(), 1000};
    ray.Way.Normalize();
  }
  RaycastHit hit;
  Physics::Raycast({0, 99, 0}, Vector3::Down, hit);  // builds the search tree of the triangles
  std::size_t next = 0, hits = 0;
  for (auto _ : state) {
    const Case& ray = rays[next++ % rays.size()];
    hits += Physics::Raycast(ray.Origin, ray.Way, hit, ray.Length);
  }
  state.counters["hits"] = static_cast<double>(hits) / static_cast<double>(next);
}
BENCHMARK_CAPTURE(OneRay, suspension, RayKind::Suspension);
BENCHMARK_CAPTURE(OneRay, shot, RayKind::Shot);
BENCHMARK_CAPTURE(OneRay, any, RayKind::Any);

void StepWith40MovingBodies(benchmark::State& state) {
  Runtime runtime;
  auto map = HilledMap();
  auto bodies = Bodies();
  for (int i = 0; i < 100; ++i) runtime.FixedStep();  // until the bodies lie on the ground
  int step = 0;
  for (auto _ : state) {
    state.PauseTiming();
    bool isBack = step++ / 100 % 2 != 0;  // back and forth, so that the bodies stay on the map
    for (auto& body : bodies) {
      Vector3 velocity = body->Velocity();
      body->SetVelocity({isBack ? -4.0f : 4.0f, velocity.Y, velocity.Z});
    }
    state.ResumeTiming();
    runtime.FixedStep();
  }
}
BENCHMARK(StepWith40MovingBodies)->Unit(benchmark::kMicrosecond);

}  // namespace
