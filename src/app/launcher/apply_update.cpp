/*
 * Installs the running copy of the program over an older installation. `Run` copies the files
 * inside a transaction, takes them back if something throws, and in both cases ends with `Finish`,
 * which records the result and starts the installed game. An empty `targetFolder` means that there
 * is no installation this process may touch. A mark file in the target covers a run that is cut
 * off: `TakeBackUnfinished` finds it at a later start and restores the previous version.
 */
#include "app/launcher/apply_update.h"

#include "platform/machine/application.h"
#include "services/application/app_platform.h"
#include "services/application/command_line.h"
#include "services/application/process_control.h"
#include "services/application/relauncher.h"
#include "services/application/single_instance_lock.h"

namespace game {

bool ApplyUpdate::IsRequested() { return CommandLineArgs::OfProcess().Has(CommandLineKeys::ApplyUpdate); }

void ApplyUpdate::Run() {
  ApplyUpdate update;
  try {
    update.Install();
  } catch (const std::exception& error) {
    update.TakeBack(error);
  }
  update.Finish();
}

void ApplyUpdate::Install() {
  ReadArguments();
  TakeLock();
  // The old game must have ended before its files are replaced, because it may still hold them
  // open.
  ProcessControl::WaitForExit(oldProcess, WaitTimeoutMs);
  FileTransaction::DeleteLeftovers(targetFolder);  // a later restore must not use old backups
  const Path source = AppPlatform::InstallDirectory();
  // Written before the first file changes, while the list can still tell new files from existing
  // ones. After copying, none would count as added.
  File::WriteAllText(MarkOf(targetFolder), AddedFiles(source));
  SaveExecutable();
  CopyTree(source);
  // From here on the new version counts as complete, and an interruption no longer leads to a
  // restore.
  File::Delete(MarkOf(targetFolder));
  files.Commit();
  // Comes after the commit, because these deletions are not part of the transaction.
  DeleteObsoleteFiles();
  Relauncher::MakeExecutable(targetFolder, executable);
}

void ApplyUpdate::ReadArguments() {
  auto arguments = CommandLineArgs::OfProcess();
  oldProcess = ParseInt32(arguments.GetRequired(CommandLineKeys::ApplyUpdate));
  // If an argument before this one is bad, the folder is still empty and `Finish` just quits. If
  // the version is missing, the folder and the program are known, and the old game can be started
  // again.
  targetFolder = arguments.GetRequired(CommandLineKeys::TargetFolder);
  if (targetFolder.empty()) throw ArgumentError("the update has no target folder");
  executable = targetFolder / ProcessControl::ExecutableFileName();
  result.Version = arguments.GetRequired(CommandLineKeys::Version);
}

void ApplyUpdate::TakeLock() {
  try {
    lock = File::Open(SingleInstanceLock::FileOf(targetFolder), FileMode::OpenOrCreate, FileShare::None);
  } catch (const FileInUseError&) {
    // Another process holds this installation. Clearing the folder keeps `TakeBack` from deleting
    // that process's mark and `Finish` from starting the game.
    targetFolder.clear();
    throw;
  }
}

std::string ApplyUpdate::AddedFiles(const Path& source) const {
  std::string lines;
  for (const Path& file : Directory::Files(source, "*", true)) {
    const Path name = file.lexically_relative(source);
    // Names are relative to the source, one per line; `TakeBackUnfinished` reads them back in this
    // form.
    if (!File::Exists(targetFolder / name)) lines += name.string() + "\n";
  }
  return lines;
}

/// Saves the old program before it is replaced. The old file stays until the new one is complete, so that the player
/// can always start the game.
void ApplyUpdate::SaveExecutable() {
  if (!File::Exists(executable)) return;
  Application::WriteLine("Saving the old program " + executable.string());
  files.Save(executable);
  Application::WriteLine("The old program is saved");
}

void ApplyUpdate::CopyTree(const Path& source) {
  std::vector<Path> others, executables;
  for (const Path& file : Directory::Files(source, "*", true)) {
    // Compares names without extension and case, so "Game.exe" and "game.dat" both count as the
    // program. These are copied last, after the files they depend on.
    bool isExecutable = ToLower(file.stem().string()) == ToLower(executable.stem().string());
    (isExecutable ? executables : others).push_back(file);
  }
  auto copy = [&](const std::vector<Path>& list, std::string_view what) {
    for (const Path& file : list) {
      Path target = targetFolder / file.lexically_relative(source);
      Application::WriteLine(FormatText("{0} {1} to {2}", what, file.string(), target.string()));
      CopyWithRetry(file, target);
    }
  };
  copy(others, "Copying");
  copy(executables, "Copying the program");
}

void ApplyUpdate::CopyWithRetry(const Path& source, const Path& target) {
  constexpr int pause = 500;
  // Adds up the pauses, not the time that copying takes. With a limit of 2000 ms there would be
  // five attempts, at 0, 500, 1000, 1500 and 2000. Other kinds of error end the update at once.
  for (int elapsed = 0;; elapsed += pause) {
    try {
      return files.Replace(source, target);
    } catch (const IoError&) {
      if (elapsed >= RetryTimeoutMs) throw;
    } catch (const AccessDeniedError&) {
      if (elapsed >= RetryTimeoutMs) throw;
    }
    Application::WriteLine("Copying again, because the file is in use: " + target.string());
    ProcessControl::Sleep(pause);
  }
}

void ApplyUpdate::DeleteObsoleteFiles() {
  for (const char* name : ObsoleteFiles) {
    try {
      File::Delete(targetFolder / name);
    } catch (const Error& error) {
      // A file that stays behind does not fail the update, and the rest of the list is still
      // tried.
      Debug::LogWarning(FormatText("Cannot delete the obsolete file {0}: {1}", name, error.Message()));
    }
  }
}

void ApplyUpdate::TakeBack(const std::exception& error) {
  Application::WriteLine(std::string("The update failed: ") + error.what());
  result.Success = false;
  result.Error = error.what();
  result.Details = "\n" + Debug::StackTrace();
  try {
    files.Rollback();
    // Deleted only after the rollback has succeeded. If that throws, the mark remains and the next
    // start can try the restore again.
    if (!targetFolder.empty()) File::Delete(MarkOf(targetFolder));
  } catch (const Error& failure) {
    result.Error += ". " + failure.Message();
  }
}

void ApplyUpdate::Finish() {
  // Quits on each way out, including the early return and an exception below.
  ScopeExit quit([] { AppPlatform::Quit(); });
  if (targetFolder.empty()) return;
  LauncherSettingsFile::Save(LauncherSettingsFile::In(targetFolder), result);
  // The lock is given up before the relaunch, so that the new process can take it; the result is
  // saved earlier for the same process to find.
  if (lock.IsOpen()) File::Delete(SingleInstanceLock::FileOf(targetFolder));
  lock.Close();
  Relauncher::Relaunch(executable, {std::string(CommandLineKeys::AfterUpdate)});
}

ApplyUpdate::Path ApplyUpdate::MarkOf(const Path& installation) { return installation / "update-unfinished"; }

// Returns true when it has restored the old version and asked for a restart, so the caller should
// not go on starting the game.
bool ApplyUpdate::TakeBackUnfinished() {
  const Path folder = AppPlatform::InstallDirectory();
  if (!File::Exists(MarkOf(folder))) return false;
  Application::WriteLine("An update was interrupted. The previous version is restored, and the game restarts");
  FileTransaction::RestoreSaved(folder);
  for (const std::string& added : File::ReadAllLines(MarkOf(folder))) {
    // Added files have no backup to restore, so they are deleted by name. Some may be absent, if
    // the copying stopped before them.
    if (File::Exists(folder / added)) File::Delete(folder / added);
  }
  // The mark goes last: if this restore is interrupted too, the next start repeats it.
  File::Delete(MarkOf(folder));
  auto arguments = Application::Arguments();
  if (!arguments.empty()) arguments.erase(arguments.begin());  // the first argument is the program
  Relauncher::Relaunch(folder / ProcessControl::ExecutableFileName(), arguments);
  AppPlatform::Quit();
  return true;
}

}  // namespace game
