// Measures frames of the whole game, with all effects, sounds and displays: the menu, and battles of 6, 20 and 40
// vehicles after the player can drive. Also measures the memory that ten battles leave behind.

#include <benchmark/benchmark.h>
#include <malloc.h>

#include <algorithm>
#include <chrono>

#include "app/autopilot/self_drive.h"
#include "app/game_run.h"
#include "battle/vehicle/body/combined_parts.h"
#include "battle/vehicle/vehicle_state.h"
#include "platform/core/testing.h"
#include "platform/graphics/draw_log.h"
#include "platform/machine/testing.h"
#include "practice/battle/practice_battle.h"
#include "ui/menu/screen_state_manager.h"

using namespace game;
using test::GameRun;
using test::PracticeMachine;

namespace {

constexpr float Step = 1 / 60.0f;

struct OwnVehicleNode : Node {
  Has<DriveInputComponent> Own;
  Has<ControlEnabledComponent> Control;
  Has<PartsShownMarker> Shown;
};

struct Measured {
  PracticeMachine Machine;
  GameRun Game{Machine};
  std::vector<double> Frames;  // microseconds, without the server

  Measured() {
    Game.Await([] { return GameRun::Shown("Home/Play") != nullptr; });
    RecordLog(false);  // as in the real program; the log of tests grows all the time
    DrawLog::Recording = false;
    Clocks().RunsByItself = true;
  }

  void EnterBattle(int vehicles) {
    PracticeBattle::VehicleCount() = vehicles;
    SelfDrive::IsOn() = true;  // also presses the play button
    Game.Await([] { return !IEngine::Select<OwnVehicleNode>().empty(); }, 20000);
  }
  void EndBattle() {
    Machine.Now += PracticeBattle::Length;
    Game.Await([] { return GameRun::Shown("Bar/Home") != nullptr; }, 20000);
    SelfDrive::IsOn() = false;
    ScreenStateManager::Instance()->ClearHistoryAndGoHome();
  }

  void Watch(int frames) {
    for (int frame = 0; frame < frames; ++frame) {
      const auto start = std::chrono::steady_clock::now();
      Game.Runtime().Frame(Step);
      Frames.push_back(std::chrono::duration<double, std::micro>(std::chrono::steady_clock::now() - start).count());
      Machine.Server.Poll(Machine.Now += Step);
    }
  }
  void Report(benchmark::State& state) {
    std::ranges::sort(Frames);
    state.counters["median_us"] = Frames[Frames.size() / 2];
    state.counters["99th_us"] = Frames[Frames.size() * 99 / 100];
    state.counters["longest_us"] = Frames.back();
  }
};

void Menu(benchmark::State& state) {
  Measured measured;
  for (auto _ : state) measured.Watch(3000);
  measured.Report(state);
}
BENCHMARK(Menu)->Iterations(1)->Unit(benchmark::kMillisecond);

void Battle(benchmark::State& state) {
  Measured measured;
  measured.EnterBattle(static_cast<int>(state.range(0)));
  for (auto _ : state) measured.Watch(3600);
  measured.Report(state);
}
BENCHMARK(Battle)->Arg(6)->Arg(20)->Arg(40)->Iterations(1)->Unit(benchmark::kMillisecond);

void TenBattles(benchmark::State& state) {
  Measured measured;
  auto heap = [] {
    const auto use = mallinfo2();
    return static_cast<double>(use.uordblks + use.hblkhd) / 1024;
  };
  auto fight = [&] {
    measured.EnterBattle(6);
    measured.Game.Run(20);
    measured.EndBattle();
    measured.Game.Run(2);
  };
  for (int warmUp = 0; warmUp < 3; ++warmUp) fight();
  const double before = heap();
  for (auto _ : state) {
    for (int battle = 0; battle < 10; ++battle) fight();
  }
  state.counters["growth_KB_each"] = (heap() - before) / 10;
}
BENCHMARK(TenBattles)->Iterations(1)->Unit(benchmark::kMillisecond);

}  // namespace
