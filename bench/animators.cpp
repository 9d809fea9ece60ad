// Measures what a screen with many animated rows costs per frame.

#include <benchmark/benchmark.h>

#include "platform/animation/animation.h"
#include "platform/runtime/runtime.h"

using namespace platform;

namespace {

struct Fade : Behaviour {
  float Alpha = 0;
};

Controller PanelClips() {
  Controller clips;
  clips.State("Hidden");
  clips.State("Open", 0.3f).When("Shown").Write(&Fade::Alpha, 0, 1);
  clips.State("Closing", 0.2f).From("Open").Unless("Shown").Write(&Fade::Alpha, 1, 0);
  return clips;
}

/// Runs 500 animators: all hidden, all open and at rest, or all opening.
void Animators(benchmark::State& state, bool areShown, bool areMoving) {
  Runtime runtime;
  std::vector<Ref<Animator>> animators;
  Controller clips = PanelClips();
  for (int i = 0; i < 500; ++i) {
    GameObject::Create("Row", [&](GameObject& row) {
      animators.push_back(row.AddComponent<Animator>());
      animators.back()->Controller = clips;
      row.AddComponent<Fade>();
    });
    animators.back()->SetBool("Shown", areShown);
  }
  runtime.Frame(1);
  for (auto _ : state) {
    if (areMoving) {
      state.PauseTiming();
      for (auto& animator : animators) animator->Play("Open");
      state.ResumeTiming();
    }
    runtime.Frame(0.01f);
  }
}

}  // namespace

BENCHMARK_CAPTURE(Animators, hidden, false, false)->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(Animators, open, true, false)->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(Animators, moving, true, true)->Unit(benchmark::kMicrosecond);
