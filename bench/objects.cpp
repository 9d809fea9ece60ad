#include <benchmark/benchmark.h>

#include "platform/core/core.h"
#include "platform/runtime/runtime.h"

// Measures objects of a scene: their creation and destruction, and objects that do nothing.

using namespace platform;

namespace {

struct Idle : Behaviour {
  void Update() override {}
};
struct Second : Idle {};
struct Third : Idle {};

void BuildThree(GameObject& object) {
  object.AddComponent<Idle>();
  object.AddComponent<Second>();
  object.AddComponent<Third>();
}

/// Creates, updates and destroys objects. The time per object should not depend on their number.
void ObjectLife(benchmark::State& state) {
  const int count = static_cast<int>(state.range(0));
  for (auto _ : state) {
    Runtime runtime;
    std::vector<Ref<GameObject>> objects;
    for (int i = 0; i < count; ++i) objects.push_back(GameObject::Create("Object", BuildThree));
    runtime.Frame(0.01f);
    for (auto& object : objects) Object::Destroy(object);
    runtime.Frame(0.01f);
  }
  state.counters["per object"] =
      benchmark::Counter(count, benchmark::Counter::kIsIterationInvariantRate | benchmark::Counter::kInvert);
}
BENCHMARK(ObjectLife)->Arg(1'000)->Arg(10'000)->Arg(100'000)->Unit(benchmark::kMillisecond);

void FrameOverIdleBehaviours(benchmark::State& state) {
  Runtime runtime;
  for (int i = 0; i < 10'000; ++i) GameObject::Create("Object", [](GameObject& o) { o.AddComponent<Idle>(); });
  runtime.Frame(0.001f);
  for (auto _ : state) runtime.Frame(0.0001f);
}
BENCHMARK(FrameOverIdleBehaviours)->Unit(benchmark::kMicrosecond);

void InstantiateTree(benchmark::State& state) {
  Runtime runtime;
  auto tree = GameObject::Prefab("Tree", [](GameObject& root) {
    for (int i = 0; i < 19; ++i) root.Child("Part", [](GameObject& part) { part.AddComponent<Idle>(); });
  });
  std::vector<Ref<GameObject>> copies;
  for (auto _ : state) {
    copies.push_back(Object::Instantiate(tree));
    if (copies.size() < 1'000) continue;
    state.PauseTiming();
    for (auto& copy : copies) Object::Destroy(copy);
    copies.clear();
    runtime.Frame(0.001f);
    state.ResumeTiming();
  }
}
BENCHMARK(InstantiateTree)->Unit(benchmark::kMicrosecond);

}  // namespace
