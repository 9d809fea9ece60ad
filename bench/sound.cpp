// Measures a second of sound in the menu and in a battle of 20 vehicles: making the lists of sounds, and mixing them.
// Also measures the clips that are made at the start of the game. SOUNDS=folder saves the sound as WAV files.

#include <benchmark/benchmark.h>

#include <cstdlib>

#include "app/autopilot/self_drive.h"
#include "app/game_run.h"
#include "battle/vehicle/body/combined_parts.h"
#include "battle/vehicle/vehicle_state.h"
#include "platform/core/testing.h"
#include "platform/graphics/draw_log.h"
#include "platform/machine/files.h"
#include "platform/machine/workers.h"
#include "platform/sound/clip_maker.h"
#include "platform/sound/clip_recipe.h"
#include "platform/sound/sound_list.h"
#include "platform/sound/sound_mixer.h"
#include "practice/battle/practice_battle.h"
#include "wave_file.h"

using namespace game;

namespace {

struct OwnVehicleNode : Node {
  Has<DriveInputComponent> Own;
  Has<PartsShownMarker> Shown;
};

const SoundBook& Book() {
  static const SoundBook book =
      SoundBook::Read(File::ReadAllText(test::PracticeMachine::Content() / "StreamingAssets/sounds.txt"));
  return book;
}

/// Returns all clips. The first call creates them.
const std::map<std::string, ClipSamples>& Clips() {
  static const auto clips = [] {
    std::map<std::string, ClipSamples> made;
    std::vector<std::pair<const ClipRecipe*, ClipSamples*>> work;
    for (const auto& [name, recipe] : Book().Clips) work.emplace_back(&recipe, &made[name]);
    Workers::ForEach(static_cast<int>(work.size()), [&](int i) { *work[i].second = MakeClip(*work[i].first); });
    return made;
  }();
  return clips;
}

struct HeardGame {
  static constexpr int Frames = 60, Pairs = SoundMixer::Rate / Frames;
  test::PracticeMachine Machine;
  test::GameRun Game{Machine};
  SoundMixer Mixer{[](const std::string&) {}};
  std::vector<float> Heard;

  HeardGame() {
    for (const auto& [name, clip] : Clips()) Mixer.Add(name, clip);
    RecordLog(false);
    DrawLog::Recording = false;
    Game.Await([] { return test::GameRun::Shown("Home/Play") != nullptr; });
  }

  /// Measures only the sound, not the frames of the game.
  void Listen(benchmark::State& state, const std::string& name) {
    std::size_t most = 0;
    for (auto _ : state) {
      std::chrono::duration<double> spent{};
      for (int frame = 0; frame < Frames; ++frame) {
        Game.Frame(1.0f / Frames);
        Heard.resize(Heard.size() + Pairs * 2);
        const auto start = std::chrono::steady_clock::now();
        const SoundList list = HeardSounds(Book());
        Mixer.Follow(list);
        Mixer.Mix(std::span(Heard).last(Pairs * 2));
        spent += std::chrono::steady_clock::now() - start;
        most = std::max(most, list.Sounds.size());
      }
      state.SetIterationTime(spent.count());
    }
    state.counters["sounds"] = static_cast<double>(most);
    if (const char* folder = std::getenv("SOUNDS"))
      test::WriteWave(std::filesystem::path(folder) / (name + ".wav"), Heard, 2, SoundMixer::Rate);
  }
};

void MenuSound(benchmark::State& state) {
  HeardGame game;
  game.Listen(state, "menu");
}
void BattleSound(benchmark::State& state) {
  HeardGame game;
  PracticeBattle::VehicleCount() = 20;
  SelfDrive::IsOn() = true;
  game.Game.Await([] { return !IEngine::Select<OwnVehicleNode>().empty(); }, 20000);
  game.Game.Run(5);
  game.Listen(state, "battle");
}
BENCHMARK(MenuSound)->Iterations(20)->Unit(benchmark::kMillisecond)->UseManualTime();
BENCHMARK(BattleSound)->Iterations(60)->Unit(benchmark::kMillisecond)->UseManualTime();

/// Runs in one thread, while the game starts.
void ShortClips(benchmark::State& state) {
  for (auto _ : state) {
    for (const auto& [name, recipe] : Book().Clips) {
      if (recipe.Seconds <= 5) benchmark::DoNotOptimize(MakeClip(recipe));
    }
  }
}
BENCHMARK(ShortClips)->Unit(benchmark::kMillisecond);

}  // namespace
