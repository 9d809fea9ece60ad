#include "services/application/relauncher.h"

#include "platform/machine/application.h"
#include "platform/machine/files.h"
#include "platform/machine/preferences.h"
#include "services/application/app_platform.h"
#include "services/application/command_line.h"
#include "services/application/process_control.h"
#include "services/application/single_instance_lock.h"

namespace game {

int Relauncher::Relaunch(const Path& executable, std::vector<std::string> arguments) {
  for (std::string& carried : CommandLineArgs::OfProcess().BuildArguments(CommandLineKeys::CarriedKeys)) {
    arguments.push_back(std::move(carried));
  }
  PlayerPrefs::Save();  // the new process may read the preferences before this process ends
  bool wasHeld = SingleInstanceLock::Release();
  try {
    return ProcessControl::StartProcess(executable, arguments);
  } catch (...) {
    if (wasHeld) SingleInstanceLock::Hold();
    throw;
  }
}

void Relauncher::Restart() {
  BackupPlayerLog();
  Relaunch(AppPlatform::InstallDirectory() / ProcessControl::ExecutableFileName());
  AppPlatform::Quit();
}

std::string Relauncher::PlatformExecutableName(const Path& name) {
  if (ProcessControl::IsWindows()) {
    bool isComplete = ToLower(name.string()).ends_with(ProcessControl::WindowsSuffix);
    return name.string() + std::string(isComplete ? "" : ProcessControl::WindowsSuffix);
  }
  std::string file = name.filename().string();
  return Application::Platform() == RuntimePlatform::MacPlayer ? std::string(ProcessControl::MacFolder) + file : file;
}

void Relauncher::MakeExecutable(const Path& folder, const Path& executable) {
  if (ProcessControl::IsWindows() || !Directory::Exists(folder)) return;
  for (const Path& file : Directory::Files(folder, "*", true)) {
    std::string path = "/" + file.lexically_relative(folder).generic_string();
    bool isProgram = file.filename() == executable.filename() || path.ends_with(".so") || path.ends_with(".sh") ||
                     path.ends_with(".x86_64") || path.find("/bin/") != path.npos;
    if (!isProgram) continue;
    try {
      File::MakeExecutable(file);
    } catch (const Error& error) {
      Application::WriteLine("Cannot make a file executable: " + error.Message());
    }
  }
}

void Relauncher::BackupPlayerLog() {
  Path log = Application::ConsoleLogPath();
  if (!File::Exists(log)) return;
  try {
    Path backup = log.parent_path() / (log.stem().string() + "-before" + log.extension().string());
    File::WriteAllBytes(backup, File::ReadAllBytes(log));
  } catch (const Error& error) {
    Application::WriteLine(FormatText("Cannot back up the log {0}: {1}", log.string(), error.Message()));
  }
}

}  // namespace game
