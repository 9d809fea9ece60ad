/*
 * Measures how long it takes until an entity with a session appears. A system sets a shared flag
 * when that happens, and a monitor on its own object polls the flag in each frame, logs the result
 * and then destroys its object. `Awake` must register the system before it creates the monitor,
 * because the registration supplies the flag.
 */
#include "app/start/server_ready_watchdog.h"

#include "framework/system.h"
#include "model/session.h"
#include "net/downloads/client_settings.h"
#include "services/boot/engine_access.h"
#include "services/scene/scene_names.h"

namespace game {
namespace {

class ServerReadyWatchdogSystem : public EntityLookup {
 public:
  struct SessionNode : Node {
    Has<SessionComponent> Session;
  };
  ServerReadyWatchdogSystem() { On<&ServerReadyWatchdogSystem::SetDone>(); }
  void SetDone(ComponentAddedEvent&, SessionNode&) { *Done = true; }

  const std::shared_ptr<bool> Done = std::make_shared<bool>(false);
};

ILog& Logger() { return Log::LoggerOf<ServerReadyWatchdogMonitor>(); }

}  // namespace

void ServerReadyWatchdog::Awake() {
  RegisterSystem();
  SpawnMonitor();
}

void ServerReadyWatchdog::RegisterSystem() {
  done = EngineAccess::EngineService->RegisterSystem<ServerReadyWatchdogSystem>().Done;
}

void ServerReadyWatchdog::SpawnMonitor() {
  Ref<GameObject> object = GameObject::Create("ServerReadyWatchdogMonitor", [&](GameObject& monitor) {
    monitor.AddComponent<PersistentObjectMarker>();
    Ref<ServerReadyWatchdogMonitor> watch = monitor.AddComponent<ServerReadyWatchdogMonitor>();
    watch->Done = done;
    // Replaces the monitor's own default, so the limit is 15 s and not 30 s unless the scene sets
    // another.
    watch->Timeout = Timeout;
  });
  Object::DontDestroyOnLoad(object);
}

void ServerReadyWatchdogMonitor::Start() {
  Logger().Info("Waiting for the game server");
  StartTime = Time::RealtimeSinceStartup();
}

void ServerReadyWatchdogMonitor::Update() {
  // Without a flag nothing can be reported, so the monitor stays idle.
  if (!Done) return;
  const float waited = Time::RealtimeSinceStartup() - StartTime;
  if (waited > Timeout) {
    // Reads the flag again, because one long frame can pass the limit although the session has
    // arrived. Then only the success below is logged.
    if (!*Done) Logger().Error(TimeoutMessage(), std::make_exception_ptr(ServerReadyTimeoutException()));
    Destroy(GetGameObject());
  }
  if (*Done) {
    Logger().Info(FormatText("The game server was ready after {0} s", waited));
    Destroy(GetGameObject());
  }
}

std::string ServerReadyWatchdogMonitor::TimeoutMessage() const {
  std::string message = FormatText("The game server was not ready within {0} s", Timeout);
  // The settings may not be loaded at the timeout; the message then leaves out host and port.
  if (auto& settings = ClientSettings::Current()) {
    message += FormatText(": host {0}, port {1}", settings->Host, settings->Port);
  }
  return message;
}

}  // namespace game
