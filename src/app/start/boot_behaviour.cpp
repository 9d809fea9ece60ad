/*
 * Starts the services of the game in a fixed order and releases them at the end. `Start` installs
 * the error handling and passes the steps and modules to `Boot`. `Update` then only serves the
 * callbacks of the presence service, which `OnStop` shuts down.
 */
#include "app/start/boot_behaviour.h"

#include "account/presence/rich_presence.h"
#include "app/scenes/error_reporter.h"
#include "app/scenes/scene_loader.h"
#include "app/start/composition.h"
#include "app/start/startup_services_step.h"
#include "devtools/performance/profiler_switch.h"
#include "net/connection/network_module.h"
#include "net/protocol/protocol.h"
#include "services/application/app_platform.h"
#include "services/boot/framework_steps.h"
#include "services/config/config_repository.h"
#include "services/config/yaml_service.h"
#include "services/logging/crash_reports.h"
#include "services/logging/log_steps.h"
#include "services/web/web_download.h"

namespace game {

// Holds functions that make the steps, in the order in which `CreateSteps` calls them. The header
// fixes their number at 11. Change it with the list, because a missing entry would leave an empty
// maker to be called.
BootBehaviour::BootBehaviour()
    : StepTypes{&CreateStep<LogResetStep>,        &CreateStep<LogConfigStep>,      &CreateStep<CrashReportForwarder>,
                &CreateStep<ProtocolServiceStep>, &CreateStep<YamlServiceStep>,    &CreateStep<ConfigRepositoryStep>,
                &CreateStep<FrameworkStep>,       &CreateStep<EmptyLoadStep>,      &CreateStep<FrameworkHookStep>,
                &CreateStep<BattleTemplatesStep>, &CreateStep<StartupServicesStep>} {}

void BootBehaviour::Start() {
  ProfilerSwitch::Init();
  SceneLoader::ResetStatics();
  ErrorReporter::InstallLogHandler();  // steps and modules of the start can fail
  Boot(CreateSteps(), CreateModules());
  RichPresence::Instance().Start();
}

void BootBehaviour::Update() { RichPresence::Instance().RunCallbacks(); }

void BootBehaviour::OnQuit() {
  // The engine and the downloads are released while the platform still runs, so `Quit` comes last.
  SceneLoader::ReleaseEngine();
  WebDownload::DisposeAll();
  SceneLoader::ResetStatics();
  AppPlatform::Quit();
}

void BootBehaviour::OnStop() { RichPresence::Instance().Shutdown(); }

BootLoader::StepList BootBehaviour::CreateSteps() const {
  StepList steps;
  for (StepMaker make : StepTypes) steps.push_back(make());
  return steps;
}

// The network module goes before the modules found on this object.
BootLoader::StepList BootBehaviour::CreateModules() {
  StepList modules{std::make_shared<NetworkModule>()};
  StepList own = FindLoader(this);
  modules.insert(modules.end(), own.begin(), own.end());
  return modules;
}

}  // namespace game
