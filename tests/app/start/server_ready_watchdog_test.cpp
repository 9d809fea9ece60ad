/*
 * Checks how the watchdog reports a server that gets ready in time and one that does not, by
 * passing exact frame times and reading the last log line. The monitor is gone after either
 * report.
 */
#include "app/start/server_ready_watchdog.h"

#include "app/app_test.h"
#include "app/scenes/scene_loader.h"
#include "model/session.h"
#include "net/downloads/client_settings.h"
#include "platform/core/testing.h"
#include "services/logging/appender.h"

using namespace game;
using testing::HasSubstr;

namespace {

class ServerReady : public AppTest {
 protected:
  ServerReady() {
    auto watchdog = GameObject::Create(
        "Watchdog", [](GameObject& object) { object.AddComponent<ServerReadyWatchdog>()->Timeout = 1; });
    StartWith({});
    LogOutput::ConfigureWithAppender(*std::make_unique<EngineConsoleAppenderBuilder>());
  }
  static bool IsWatching() { return Object::FindObjectOfType<ServerReadyWatchdogMonitor>() != nullptr; }
};

}  // namespace

TEST_F(ServerReady, WatchdogLogsHowLongTheServerNeeded) {
  Run(1);
  SceneLoader::DestroySceneRoots();  // must not destroy the monitor
  runtime.Frame(0.5f);
  EXPECT_TRUE(IsWatching());
  // The session entity marks the server as ready; the 0.5 s before it and the 0.25 s after it make
  // the logged 0.75 s.
  world.CreateEntity("session").AddComponentOf<SessionComponent>();
  runtime.Frame(0.25f);
  EXPECT_THAT(LogLines().back().Text, HasSubstr("ready after 0.75 s"));
  EXPECT_FALSE(IsWatching());
}

TEST_F(ServerReady, WatchdogLogsWhichServerDoesNotAnswer) {
  // The timeout logs one error, which has to be announced beforehand.
  test::ExpectErrors(1);
  ClientSettings::Current() = std::make_shared<ClientSettings>();
  ClientSettings::Current()->Host = "game.example.com";
  ClientSettings::Current()->Port = "5090";
  Run(1);
  runtime.Frame(1);  // exactly the allowed time
  EXPECT_TRUE(IsWatching());
  runtime.Frame(0.1f);
  EXPECT_THAT(LogLines().back().Text, HasSubstr("within 1 s: host game.example.com, port 5090"));
  EXPECT_FALSE(IsWatching());
}
