/*
 * Decides at program start whether this process leaves, installs an update, restores an
 * interrupted one, or starts the launcher. A normal start runs in two stages: LiteStart runs the
 * fixed steps of StepTypes, then ContinueWithComponents runs the steps found on the launcher's
 * object and its children. When both lists are done, ContinueStart adds the tickers and hands
 * control to UpdateCheck. Each stage begins in the callback of the one before, so later steps can
 * rely on the logging and configuration set up earlier.
 */
#include "app/launcher/launcher_behaviour.h"

#include "app/launcher/apply_update.h"
#include "app/launcher/linux_user_data.h"
#include "app/launcher/update_check.h"
#include "app/launcher/window_display_memory.h"
#include "app/launcher/window_sign.h"
#include "app/scenes/error_reporter.h"
#include "app/scenes/scene_loader.h"
#include "framework/needs/log.h"
#include "net/protocol/protocol.h"
#include "platform/audio/audio_settings.h"
#include "platform/machine/application.h"
#include "platform/machine/preferences.h"
#include "platform/machine/window.h"
#include "services/application/app_platform.h"
#include "services/application/command_line.h"
#include "services/application/single_instance_lock.h"
#include "services/boot/framework_steps.h"
#include "services/config/config_repository.h"
#include "services/config/yaml_service.h"
#include "services/logging/log_steps.h"
#include "services/loop/frame_tickers.h"

namespace game {

// The steps run in this order, so the two log steps come before the others that may want to write
// to the log.
const std::array<StepMaker, 7> LauncherBehaviour::StepTypes{
    &CreateStep<LogResetStep>,    &CreateStep<LogConfigStep>,        &CreateStep<ProtocolServiceStep>,
    &CreateStep<YamlServiceStep>, &CreateStep<ConfigRepositoryStep>, &CreateStep<FrameworkStep>,
    &CreateStep<EmptyLoadStep>};

void LauncherBehaviour::Start() {
  // This comes before the early exits, so the preferences are also reset when this start goes on
  // to leave or to install an update.
  ResetPreferencesIfAsked();
  if (SingleInstanceLock::IsHeldByOther()) return LeaveToOther();
  SceneLoader::ResetStatics();
  if (ApplyUpdateIfAsked()) return;
  // Another start can take the lock after the check above, so the result of Hold decides. Taking
  // back an update comes after it, because only the holder may change the installation.
  if (!SingleInstanceLock::Hold()) return LeaveToOther();
  if (ApplyUpdate::TakeBackUnfinished()) return;
  try {
    LinuxUserData::Migrate();
  } catch (const Error& error) {  // the game also starts without its entry in the menu
    Debug::LogWarning("Cannot add the game to the desktop's menu: " + error.Message());
  }
  WindowDisplayMemory::Restore();
  WindowSign::Show();
  Window::MinimizedChanged().AddListener([](bool isMinimized) { AudioListener::Muted = isMinimized; });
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
                         " is already running or being updated. This second start ends here. "
                         "For a second player: ./run --second");
  SingleInstanceLock::CallOther();
  AppPlatform::Quit();
}

void LauncherBehaviour::LiteStart() {
  try {
    LiteBootstrap::StepList steps;
    for (StepMaker make : StepTypes) steps.push_back(make());
    // The callback can come after this object is gone, so it holds a Ref and tests it before use.
    // The catch below covers only what is thrown before Start returns.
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
  // Ref needs a pointer to a non-const component, hence the cast in this const method.
  return BootLoader::FindLoader(Ref<Component>(const_cast<LauncherBehaviour*>(this)));
}

void LauncherBehaviour::ContinueStart() {
  GetGameObject()->AddComponent<PhaseTicker>();
  GetGameObject()->AddComponent<FrameTicker>();
  // UpdateCheck must be on the same object as this behaviour; the scene's Build puts it there.
  GetComponent<UpdateCheck>()->Run();
}

}  // namespace game
