// Measures pictures of the screen at 1920 x 1080: a menu, a battle of six vehicles, and a burning wreck in front of the
// camera. PICTURES=folder saves them as PNG files.

#include <benchmark/benchmark.h>

#include <cstdlib>

#include "app/autopilot/self_drive.h"
#include "app/game_run.h"
#include "battle/vehicle/body/combined_parts.h"
#include "battle/vehicle/vehicle_state.h"
#include "platform/core/testing.h"
#include "platform/graphics/draw_log.h"
#include "platform/graphics/image_file.h"
#include "platform/machine/files.h"
#include "platform/machine/testing.h"
#include "platform/picture/rasteriser.h"
#include "platform/picture/screen_picture.h"
#include "practice/battle/practice_battle.h"

using namespace game;

namespace {

constexpr int Width = 1920, Height = 1080;

struct OwnVehicleNode : Node {
  Has<DriveInputComponent> Own;
  Has<PartsShownMarker> Shown;
};
struct WreckNode : OwnVehicleNode {
  Has<DestroyedComponent> Destroyed;
};

struct ShownGame {
  test::PracticeMachine Machine;
  test::GameRun Game{Machine};

  ShownGame() {
    Resize(Width, Height);
    Game.Await([] { return test::GameRun::Shown("Home/Play") != nullptr; });
    RecordLog(false);
    DrawLog::Recording = false;
  }
  void EnterBattle() {
    PracticeBattle::VehicleCount() = 6;
    SelfDrive::IsOn() = true;
    Game.Await([] { return !IEngine::Select<OwnVehicleNode>().empty(); }, 20000);
  }
};

/// Measures only the pictures, not the frames between them.
void TakePictures(benchmark::State& state, ShownGame& shown, const std::string& name) {
  Rasteriser rasteriser;
  const Picture* picture = nullptr;
  double collecting = 0;
  std::size_t triangles = 0;
  for (auto _ : state) {
    state.PauseTiming();
    shown.Game.Frame();
    state.ResumeTiming();
    const auto start = std::chrono::steady_clock::now();
    const DrawList list = ScreenList();
    collecting += std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count();
    picture = &rasteriser.Draw(list, Width, Height);
    triangles = list.Vertices.size() / 3;
  }
  state.counters["list_ms"] = benchmark::Counter(collecting, benchmark::Counter::kAvgIterations);
  state.counters["triangles"] = static_cast<double>(triangles);
  if (const char* folder = std::getenv("PICTURES")) {
    File::WriteAllBytes(std::filesystem::path(folder) / (name + ".png"),
                        WritePng({Width, Height, false, picture->Pixels}));
  }
}

void Menu(benchmark::State& state) {
  ShownGame shown;
  shown.Game.Run(1);
  TakePictures(state, shown, "menu");
}
void Battle(benchmark::State& state) {
  ShownGame shown;
  shown.EnterBattle();
  shown.Game.Run(5);
  TakePictures(state, shown, "battle");
}
void Wreck(benchmark::State& state) {
  ShownGame shown;
  shown.EnterBattle();
  SelfDrive::IsOn() = false;  // the player's vehicle stands still, so that it is destroyed
  shown.Game.Await([] { return !IEngine::Select<WreckNode>().empty(); }, 20000);
  shown.Game.Run(1);
  TakePictures(state, shown, "wreck");
}
BENCHMARK(Menu)->Iterations(60)->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK(Battle)->Iterations(60)->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK(Wreck)->Iterations(60)->Unit(benchmark::kMillisecond)->UseRealTime();

}  // namespace
