#include "app/launcher/launcher_behaviour.h"

#include "account/error_reporter.h"
#include "app/launcher/apply_update.h"
#include "app/launcher/linux_user_data.h"
#include "app/launcher/single_instance_lock.h"
#include "app/launcher/update_check.h"
#include "app/launcher/window_display_memory.h"
#include "app/scene_loader.h"
#include "framework/needs/log.h"
#include "net/protocol/protocol.h"
#include "platform/machine/application.h"
#include "platform/machine/preferences.h"
#include "services/application/app_platform.h"
#include "services/application/command_line.h"
#include "services/boot/boot_loader.h"
#include "services/boot/framework_steps.h"
#include "services/config/config_repository.h"
#include "services/config/yaml_service.h"
#include "services/logging/log_steps.h"
#include "services/loop/frame_tickers.h"

namespace game {

template <class Step>
static std::shared_ptr<ILoadStep> Make() {
  return std::make_shared<Step>();
}

const std::array<LauncherBehaviour::StepFactory, 7> LauncherBehaviour::StepTypes{
    Make<LogResetStep>,         Make<LogConfigStep>, Make<ProtocolServiceStep>, Make<YamlServiceStep>,
    Make<ConfigRepositoryStep>, Make<FrameworkStep>, Make<EmptyLoadStep>};

void LauncherBehaviour::Start() {
  ResetPreferencesIfAsked();
  if (SingleInstanceLock::IsHeldByOther()) return LeaveToOther();
  SceneLoader::ResetStatics();
  if (ApplyUpdateIfAsked()) return;
  if (!SingleInstanceLock::Hold()) return LeaveToOther();
  if (ApplyUpdate::TakeBackUnfinished()) return;
  LinuxUserData::Migrate();
  WindowDisplayMemory::Restore();
  LiteStart();
}

void LauncherBehaviour::ResetPreferencesIfAsked() {
  if (CommandLineArgs::OfProcess().Has(CommandLineKeys::ResetPreferences)) PlayerPrefs::DeleteAll();
}

bool LauncherBehaviour::ApplyUpdateIfAsked() {
  if (!ApplyUpdate::IsRequested()) return false;
  ApplyUpdate::Run();
  return true;
}

void LauncherBehaviour::LeaveToOther() {
  Application::WriteLine("The game in " + AppPlatform::InstallDirectory().string() +
                         " runs already, or is being updated. This second start ends here.");
  AppPlatform::Quit();
}

void LauncherBehaviour::LiteStart() {
  try {
    LiteBootstrap::StepList steps;
    for (StepFactory make : StepTypes) steps.push_back(make());
    LiteBootstrap::Create(std::move(steps))->Start([self = Ref<LauncherBehaviour>(this)] {
      if (self) self->ContinueWithComponents();
    });
  } catch (const std::exception& error) {
    Log::LoggerOf<LauncherBehaviour>().Error(std::string("The game cannot start: ") + error.what(),
                                             std::current_exception());
    ErrorReporter::ShowFatal(ErrorKeys::Start);
  }
}

void LauncherBehaviour::ContinueWithComponents() {
  LiteBootstrap::Create(EnabledSteps())->Start([self = Ref<LauncherBehaviour>(this)] {
    if (self) self->ContinueStart();
  });
}

LiteBootstrap::StepList LauncherBehaviour::EnabledSteps() const {
  return BootLoader::FindLoader(Ref<Component>(const_cast<LauncherBehaviour*>(this)));
}

void LauncherBehaviour::ContinueStart() {
  GetGameObject()->AddComponent<PhaseTicker>();
  GetGameObject()->AddComponent<FrameTicker>();
  GetComponent<UpdateCheck>()->Run();
}

}  // namespace game
