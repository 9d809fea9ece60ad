// What the entity framework costs. Allocations are counted: once warm, there are none.

#include <benchmark/benchmark.h>

#include <cstdlib>
#include <new>

#include "framework/engine/engine.h"
#include "framework/handlers/invocation_cache.h"

namespace {
std::size_t allocations = 0;
}
void* operator new(std::size_t size) {
  ++allocations;
  if (void* memory = std::malloc(size)) return memory;
  throw std::bad_alloc();
}
void operator delete(void* memory) noexcept { std::free(memory); }
void operator delete(void* memory, std::size_t) noexcept { std::free(memory); }

namespace game {
namespace {

template <int>
struct Part : PlainComponent {
  float Value = 1;
};
struct Switch : PlainComponent {};

struct HitEvent : EcsEvent {
  float Sum = 0;
};

class HitSystem : public EntityLookup {
 public:
  struct HitNode : Node {
    Has<Part<0>> First;
    Has<Part<1>> Second;
  };
  struct OnNode : Node {
    Has<Part<0>> First;
    Has<Switch> On;
  };
  struct OffNode : Node {
    Has<Part<1>> Second;
    Lacks<Switch> Off;
  };
  HitSystem() {
    On<&HitSystem::Hit>();
    On<&HitSystem::Step>();
    On<&HitSystem::TurnedOn>();
    On<&HitSystem::TurnedOff>();
  }
  void Hit(HitEvent& event, HitNode& node) { event.Sum += node.First->Value + node.Second->Value; }
  void Step(FrameEvent& event, HitNode& node) { node.First->Value += node.Second->Value * event.DeltaTime; }
  struct OnEvent : EcsEvent {};
  struct OffEvent : EcsEvent {};
  void TurnedOn(OnEvent&, OnNode&) {}
  void TurnedOff(OffEvent&, OffNode&) {}
};

struct World {
  explicit World(int count) {
    engine.RegisterSystem<HitSystem>();
    engine.Start();
    for (int i = 0; i < count; ++i) {
      IEntity& entity = engine.GetEngine().CreateEntity("e");
      entity.AddComponentOf<Part<0>>(), entity.AddComponentOf<Part<1>>(), entity.AddComponentOf<Part<2>>();
      entity.AddComponentOf<Part<3>>(), entity.AddComponentOf<Part<4>>(), entity.AddComponentOf<Part<5>>();
      entity.AddComponentOf<Part<6>>();  // the eighth says that it is registered
      entities.push_back(&entity);
    }
    engine.EndFrame();
  }
  Engine engine{nullptr, std::make_shared<GroupRegistry>()};
  std::vector<IEntity*> entities;
};

/// Runs long enough to be warm, then measures and counts.
template <class Action>
void Measure(benchmark::State& state, int warmUp, Action&& action) {
  for (int i = 0; i < warmUp; ++i) action();
  std::size_t before = allocations;
  for (auto _ : state) action();
  state.counters["allocations"] = static_cast<double>(allocations - before);
}

void SendToOneEntity(benchmark::State& state) {
  World world(state.range(0));
  InvocationCache::IsSwitchedOff = state.range(1) == 0;
  IEngine& engine = world.engine.GetEngine();
  HitEvent event;
  std::size_t at = 0;
  Measure(state, static_cast<int>(world.entities.size()) + 1000, [&] {
    engine.ScheduleEvent(event, *world.entities[at]);
    if (++at == world.entities.size()) at = 0;
  });
  InvocationCache::IsSwitchedOff = false;
  benchmark::DoNotOptimize(event.Sum);
}
BENCHMARK(SendToOneEntity)
    ->ArgNames({"entities", "cache"})
    ->Args({1, 1})
    ->Args({1, 0})
    ->Args({2000, 1})
    ->Args({2000, 0})
    ->Args({200000, 1})
    ->Args({200000, 0});

void FrameEventToAll(benchmark::State& state) {
  World world(state.range(0));
  FrameEvent::Instance().DeltaTime = 0.001f;
  Measure(state, 10, [&] { world.engine.Root().Dispatch<FrameFirstHandler>(FrameEvent::Instance()); });
}
BENCHMARK(FrameEventToAll)->ArgName("entities")->Arg(1000)->Arg(200000);

void AddAndRemoveComponent(benchmark::State& state) {
  World world(state.range(0));
  std::shared_ptr<IComponent> part = std::make_shared<Switch>();
  IEntity& entity = *world.entities.back();
  int count = 0;
  Measure(state, 10000, [&] {
    entity.AddComponent(part);
    entity.RemoveComponentOf<Switch>();
    if (++count % 1000 == 0) world.engine.EndFrame();
  });
}
BENCHMARK(AddAndRemoveComponent)->ArgName("entities")->Arg(1)->Arg(2000)->Arg(200000);

void MemoryPerEntity(benchmark::State& state) {
  for (auto _ : state) {
    World world(state.range(0));
    benchmark::DoNotOptimize(world.entities.data());
  }
}
BENCHMARK(MemoryPerEntity)->Arg(2000)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace game
