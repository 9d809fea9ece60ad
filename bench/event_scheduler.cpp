// Measures what delayed events cost per frame.

#include <benchmark/benchmark.h>

#include "framework/engine/engine.h"

using namespace game;

namespace {

struct Alarm : EcsEvent {};

/// Each frame sends one event, while the others keep waiting.
void TicksWithEventsThatWait(benchmark::State& state) {
  Engine engine(nullptr, std::make_shared<GroupRegistry>());
  engine.Start();
  IEngine& world = engine.GetEngine();
  for (int i = 0; i < state.range(0); ++i) world.NewEventOfType<Alarm>().ScheduleDelayed(1e6f);
  for (auto _ : state) {
    world.NewEventOfType<Alarm>().ScheduleDelayed(0);
    engine.Scheduler().Tick(0);
  }
}
BENCHMARK(TicksWithEventsThatWait)->Arg(0)->Arg(1000)->Arg(100'000);

}  // namespace
