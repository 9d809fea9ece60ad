// Measures configuration and logging.

#include <benchmark/benchmark.h>

#include "framework/needs/log.h"
#include "platform/machine/files.h"
#include "platform/machine/testing.h"
#include "platform/runtime/runtime.h"
#include "services/config/config_folder.h"
#include "services/config/config_repository.h"
#include "services/config/yaml_service.h"
#include "services/logging/appender.h"

using namespace game;

namespace {

struct Services {
  Services() {
    YamlServiceStep().Start(nullptr);
    ConfigRepositoryStep().Start(nullptr);
  }
  ~Services() { ServiceRegistry::Reset(); }

  /// Writes 5,000 documents with 20 settings each, 50 in a folder.
  std::filesystem::path WriteDocuments() {
    auto folder = Application::TemporaryPath() / "config";
    for (int i = 0; i < 5000; ++i) {
      auto path = folder / ("group" + std::to_string(i / 50)) / ("item" + std::to_string(i));
      Directory::Create(path);
      std::string text = "# an item of the game\nname: Item number " + std::to_string(i) + "\nsizes: [1, 2, 3]\n";
      for (int setting = 0; setting < 17; ++setting) {
        text += FormatText("setting{0}: {1}   # a number\n", setting, setting * 0.25);
      }
      File::Open(path / "config.yml", FileMode::Create).Write(text + "turret:\n  speed: 12\n");
    }
    return folder;
  }

  Runtime Engine;
};

void LoadsFiveThousandDocuments(benchmark::State& state) {
  Services services;
  auto folder = services.WriteDocuments();
  for (auto _ : state) {
    ConfigScanner scanner;
    for (int pass = 0; pass < state.range(0); ++pass) {
      benchmark::DoNotOptimize(scanner.Load(folder, ConfigFileFilter()));
    }
  }
}
BENCHMARK(LoadsFiveThousandDocuments)->Arg(1)->Arg(2)->Unit(benchmark::kMillisecond);  // the start reads them twice

void FindsAKnownDocument(benchmark::State& state) {
  Services services;
  Injected<IConfigProvider> config;
  auto& root = Cast<ConfigRepository>(*config).Root;
  std::vector<std::string> paths;
  for (int i = 0; i < 5000; ++i) {
    paths.push_back(FormatText("battle/vehicles/group{0}/item{1}", i / 50, i));
    root->GetOrCreateChild(paths.back()).Value = ConfigData::Create(std::make_shared<ConfigMap>());
    config->GetConfig(paths.back());
  }
  std::size_t next = 0;
  for (auto _ : state) benchmark::DoNotOptimize(config->GetConfig(paths[next = (next + 7) % 64]));
}
BENCHMARK(FindsAKnownDocument);

void IgnoresARecordBelowTheLevel(benchmark::State& state) {
  Runtime engine;
  LogOutput::ConfigureWithAppender(EngineConsoleAppenderBuilder().WithThreshold(LogLevel::Info));
  ILog& log = Log::LoggerOf<Services>();
  for (auto _ : state) log.Debug("nobody reads this");
}
BENCHMARK(IgnoresARecordBelowTheLevel);

void FormatsARecordForTheServer(benchmark::State& state) {
  Runtime engine;
  JsonRecordLayout layout;
  for (auto _ : state)
    benchmark::DoNotOptimize(layout.Format({"Log", LogLevel::Error, "something broke", nullptr, WallClock::Now()}));
}
BENCHMARK(FormatsARecordForTheServer);

}  // namespace
