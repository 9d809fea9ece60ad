// Measures the entity framework. Also counts allocations: after the warm-up there must be none.

#include <benchmark/benchmark.h>
#include <malloc.h>

#include <cstdlib>
#include <new>

#include "framework/engine/engine.h"
#include "framework/engine/invocation_cache.h"

namespace {

std::size_t allocations = 0, allocatedBytes = 0;

void Free(void* memory) {
  allocatedBytes -= malloc_usable_size(memory);
  std::free(memory);
}

}  // namespace

void* operator new(std::size_t size) {
  void* memory = std::malloc(size);
  if (!memory) throw std::bad_alloc();
  ++allocations;
  allocatedBytes += malloc_usable_size(memory);
  return memory;
}
void operator delete(void* memory) noexcept { Free(memory); }
void operator delete(void* memory, std::size_t) noexcept { Free(memory); }

namespace game {
namespace {

template <int>
struct Part : PlainComponent {
  float Value = 1;
};
struct Switch : PlainComponent {};

class Side : public GroupComponent {
 public:
  using GroupComponent::GroupComponent;
};

struct HitEvent : EcsEvent {
  float Sum = 0;
};
struct CallEvent : EcsEvent {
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
    On<&HitSystem::Call>();
    On<&HitSystem::Step>();
    On<&HitSystem::TurnedOn>();
    On<&HitSystem::TurnedOff>();
  }
  void Hit(HitEvent& event, HitNode& node) { event.Sum += node.First->Value + node.Second->Value; }
  void Call(CallEvent& event, HitNode& node, Joined<Side, NodeList<HitNode>> mates) {
    for (HitNode& mate : mates) event.Sum += mate.First->Value;
  }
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
      entity.AddComponentOf<Part<6>>();  // the framework adds an eighth component
      entities.push_back(&entity);
    }
    engine.EndFrame();
  }
  Engine engine{nullptr, std::make_shared<GroupRegistry>()};
  std::vector<IEntity*> entities;
};

/// Runs the action `warmUp` times, then measures it and counts its allocations.
template <class Action>
void Measure(benchmark::State& state, int warmUp, Action&& action) {
  for (int i = 0; i < warmUp; ++i) action();
  std::size_t before = allocations;
  for (auto _ : state) action();
  state.counters["allocations"] = static_cast<double>(allocations - before);
}

void SendToOneEntity(benchmark::State& state) {
  World world(state.range(0));
  IEngine& engine = world.engine.GetEngine();
  HitEvent event;
  std::size_t at = 0;
  Measure(state, static_cast<int>(world.entities.size()) + 1000, [&] {
    engine.ScheduleEvent(event, *world.entities[at]);
    if (++at == world.entities.size()) at = 0;
  });
  benchmark::DoNotOptimize(event.Sum);
}
BENCHMARK(SendToOneEntity)->ArgName("entities")->Arg(1)->Arg(2000)->Arg(200000);

void SendToAGroupOfNine(benchmark::State& state) {
  World world(9);
  for (IEntity* entity : world.entities) entity->JoinGroup<Side>(1);
  InvocationCache::IsSwitchedOff = state.range(0) == 0;
  CallEvent event;
  Measure(state, 1000, [&] { world.engine.GetEngine().ScheduleEvent(event, *world.entities.front()); });
  InvocationCache::IsSwitchedOff = false;
  benchmark::DoNotOptimize(event.Sum);
}
BENCHMARK(SendToAGroupOfNine)->ArgName("prepared")->Arg(1)->Arg(0);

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

void EntityWithEightComponents(benchmark::State& state) {
  for (auto _ : state) {
    std::size_t before = allocatedBytes;
    World world(state.range(0));
    state.counters["bytes each"] = static_cast<double>(allocatedBytes - before) / state.range(0);
  }
}
BENCHMARK(EntityWithEightComponents)
    ->ArgName("entities")
    ->Arg(2000)
    ->Arg(200000)
    ->Unit(benchmark::kMillisecond)
    ->Iterations(1);

}  // namespace
}  // namespace game
