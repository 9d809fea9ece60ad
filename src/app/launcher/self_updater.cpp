#include "app/launcher/self_updater.h"

#include <sys/stat.h>
#include <unistd.h>

#include "app/launcher/build_info.h"
#include "app/launcher/update_events.h"
#include "framework/engine/engine.h"
#include "framework/needs/config.h"
#include "framework/needs/log.h"
#include "platform/machine/application.h"
#include "platform/machine/files.h"
#include "platform/machine/web.h"
#include "platform/ui/slider.h"
#include "services/application/app_platform.h"
#include "services/application/command_line.h"
#include "services/application/process_control.h"
#include "services/application/relauncher.h"
#include "services/application/single_instance_lock.h"
#include "services/files/archive.h"
#include "services/files/file_transaction.h"
#include "services/web/web_download.h"

namespace game {

void SelfUpdater::Init(std::string version, std::string packageUrl, std::string executableName) {
  this->version = std::move(version);
  this->packageUrl = std::move(packageUrl);
  this->executableName = std::move(executableName);
  unpackFolder = Application::TemporaryPath() / CommandLineKeys::UnpackFolderName;
}

void SelfUpdater::Begin() {
  if (packageUrl.empty()) {
    LogError("version " + version + " has no package address");
    return SendFailure();
  }
  if (const auto folder = AppPlatform::InstallDirectory(); access(folder.c_str(), W_OK) != 0) {
    LogError("cannot write to the folder " + folder.string());
    return SendFailure(folder);
  }
  StartCoroutine(BeginRoutine(0.5f));
}

Routine SelfUpdater::BeginRoutine(float delay) {
  co_await Seconds(delay);
  EngineService->GetEngine().ScheduleEventOfType<UpdateStartedEvent>(Injected<IEngineInternal>()->SharedTarget());
  progress = GetComponentInChildren<Slider>();
  ShowProgress(0);
  download = std::make_shared<WebDownload>(WebRequest::Get(packageUrl));
}

void SelfUpdater::ShowProgress(float share) {
  if (progress) progress->SetValue(share);
}

void SelfUpdater::Update() {
  if (!download) return;
  ShowProgress(download->Progress());
  if (!download->Poll()) return;
  ShowProgress(1);
  OnDownloaded();
  download->Dispose();
  download = nullptr;
}

void SelfUpdater::OnDownloaded() {
  if (std::string error = download->Error(); !error.empty()) {
    SetEnabled(false);
    LogError(FormatText("cannot download {0}: {1}", packageUrl, error));
    return SendFailure();
  }
  try {
    Unpack();
    LaunchNewBuild();
  } catch (const std::exception& error) {
    LogError(error.what(), std::current_exception());
    SendFailure();
  }
}

void SelfUpdater::Unpack() {
  BuildInfo::Current()->VerifyPackage(download->Bytes(), ConfigProvider->GetConfig(KeyPath)->GetString("publicKey"));
  MakeUnpackFolder();
  ArchiveUtil::Extract(download->Bytes(), unpackFolder);
  Relauncher::MakeExecutable(unpackFolder, executableName);
}

/// Creates the folder for the new build. The folder must be new and writable only by this user, because its whole
/// content will be installed.
void SelfUpdater::MakeUnpackFolder() {
  auto makeNew = [this] {
    FileSystemUtil::DeleteTree(unpackFolder);
    Directory::Create(unpackFolder.parent_path());
    if (mkdir(unpackFolder.c_str(), 0700) < 0) throw IoError("cannot create the folder " + unpackFolder.string());
  };
  try {
    makeNew();
  } catch (const Error&) {
    unpackFolder += "-2";
    makeNew();
  }
}

void SelfUpdater::LaunchNewBuild() {
  EngineService->GetEngine().ScheduleEventOfType<UpdateLaunchEvent>(Injected<IEngineInternal>()->SharedTarget());
  auto option = [](std::string_view key, const std::string& value) { return std::string(key) + "=" + value; };
  const std::vector<std::string> arguments{
      option(CommandLineKeys::ApplyUpdate, std::to_string(ProcessControl::CurrentProcessId())),
      option(CommandLineKeys::Version, version),
      option(CommandLineKeys::TargetFolder, AppPlatform::InstallDirectory().string())};
  const auto executable = unpackFolder / Relauncher::PlatformExecutableName(executableName);
  int newBuild = 0;
  try {
    newBuild = Relauncher::Relaunch(executable, arguments);
  } catch (const Error&) {  // tries once more, because a virus scanner may still read the new file
    newBuild = Relauncher::Relaunch(executable, arguments);
  }
  StartCoroutine(QuitAfter(2, newBuild));
}

/// Quits, unless the new build ends with an error first, for example because a library is missing.
Routine SelfUpdater::QuitAfter(float seconds, int newBuild) {
  for (float waited = 0; waited < seconds; waited += Time::DeltaTime()) {
    if (ProcessControl::HasFailed(newBuild)) {
      SingleInstanceLock::Hold();
      LogError("the new version ended with an error when it started");
      SendFailure();
      co_return;
    }
    co_await NextFrame();
  }
  AppPlatform::QuitWithTrace(true);
}

void SelfUpdater::LogError(std::string_view message, std::exception_ptr error) {
  Log::LoggerOf<SelfUpdater>().Error("The game cannot be updated: " + std::string(message), error);
}

void SelfUpdater::SendFailure(const std::filesystem::path& readOnlyFolder) {
  UpdateFailedEvent failure;
  failure.ReadOnlyFolder = readOnlyFolder.string();
  EventBuilder(failure).Schedule();
}

}  // namespace game
