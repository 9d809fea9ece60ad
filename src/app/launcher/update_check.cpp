#include "app/launcher/update_check.h"

#include "app/launcher/build_info.h"
#include "app/launcher/launcher_settings.h"
#include "app/launcher/self_updater.h"
#include "app/launcher/update_events.h"
#include "app/scenes/scene_loader.h"
#include "framework/engine/engine.h"
#include "framework/needs/config.h"
#include "framework/needs/log.h"
#include "net/downloads/client_settings_step.h"
#include "platform/machine/files.h"
#include "services/application/app_platform.h"
#include "services/application/command_line.h"
#include "services/config/config_repository.h"
#include "services/scene/scene_names.h"

namespace game {

static PerRun<Ref<UpdateCheck>> instance;

Ref<UpdateCheck>& UpdateCheck::Instance() { return instance; }

void UpdateCheck::Run() {
  LoadVersions();
  if (CheckAfterUpdate()) Proceed();
}

void UpdateCheck::LoadVersions() {
  InstalledVersion = ConfigProvider->GetConfig(ConfigPaths::Endpoints)->GetString("tag");
  if (!BuildInfo::Current()) ThrowNullReference("build information");
  const BuildInfo& newest = *BuildInfo::Current();
  NewestVersion = newest.Version;
  PackageUrl = newest.PackageUrl;
  ExecutableName = newest.ExecutableName;
}

bool UpdateCheck::VersionsDiffer() const {
  if (InstalledVersion == NewestVersion) return false;
  if (InstalledVersion.empty() || NewestVersion.empty()) return true;
  auto number = [](const std::string& version) { return version.substr(0, version.find('@')); };
  return number(InstalledVersion) != number(NewestVersion);
}

bool UpdateCheck::CheckAfterUpdate() {
  if (!CommandLineArgs::OfProcess().Has(CommandLineKeys::AfterUpdate)) return true;
  LauncherSettings result;
  std::string failure;
  try {
    result.ReadFrom(File::ReadAllText(LauncherSettingsFile::In(AppPlatform::InstallDirectory())));
    failure = result.Error + result.Details;
  } catch (const std::exception& error) {
    result.Success = false;
    failure = DescribeError(error);
  }
  if (result.Success && !VersionsDiffer()) return true;
  ILog& log = Log::LoggerOf<UpdateCheck>();
  if (result.Success) {
    log.Error(FormatText("After an update to version {0}, version {1} is installed, but {2} is the newest",
                         result.Version, InstalledVersion, NewestVersion));
  } else {
    log.Error("The update failed: " + failure);
  }
  EngineService->GetEngine().NewEventOfType<UpdateFailedEvent>().Schedule();
  return false;
}

void UpdateCheck::Proceed() { VersionsDiffer() && UpdateAllowed() ? StartUpdater() : LoadNextScene(); }

bool UpdateCheck::UpdateAllowed() { return !CommandLineArgs::OfProcess().Has(CommandLineKeys::NoSelfUpdate); }

void UpdateCheck::StartUpdater() {
  Updater->SetActive(true);
  Updater->GetComponent<SelfUpdater>()->Init(NewestVersion, PackageUrl, ExecutableName);
}

void UpdateCheck::LoadNextScene() {
  EngineService->GetEngine().CreateEntity("Launcher");
  SceneLoader::LoadScene(SceneNames[0]);
  ClientSettingsStep::SkipDownload() = true;
}

}  // namespace game
