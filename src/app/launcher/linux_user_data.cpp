#include "app/launcher/linux_user_data.h"

#include <algorithm>

#include "app/launcher/window_sign.h"
#include "platform/machine/application.h"
#include "platform/machine/files.h"
#include "services/application/app_platform.h"
#include "services/application/process_control.h"

namespace game {
namespace {

using Path = std::filesystem::path;

constexpr std::string_view FolderLine = "Path=", CommandLine = "Exec=";

/// A per cent sign has a meaning of its own there.
std::string StartLine() {
  const Path executable = AppPlatform::InstallDirectory() / ProcessControl::ExecutableFileName();
  return std::string(CommandLine) + ReplaceAll(LinuxUserData::ShellQuote(executable.string()), "%", "%%");
}

}  // namespace

void LinuxUserData::Migrate() {
  if (Application::Platform() != RuntimePlatform::LinuxPlayer) return;
  Path old = Application::DataPath() / "settings/settings.xml";
  Path settings = UserDataDirectory() / "game/settings.xml";
  if (File::Exists(old) && !File::Exists(settings)) {
    Directory::Create(settings.parent_path());
    File::Copy(old, settings);
  }
  Path entry = DesktopEntry();
  if (File::Exists(entry)) return RepairDesktopEntry(entry);
  WriteText(entry, DesktopEntryText());
  Application::WriteLine("The desktop's menu has the game now: " + entry.string());
}

Path LinuxUserData::UserDataDirectory() { return Application::LocalDataPath(); }
Path LinuxUserData::DesktopEntry() { return UserDataDirectory() / "applications/game.desktop"; }

std::string LinuxUserData::DesktopEntryText() {
  return "[Desktop Entry]\nType=Application\nName=" + std::string(WindowSign::Name) + "\nCategories=Game;\n" +
         StartLine() + "\n" + std::string(FolderLine) + AppPlatform::InstallDirectory().string() +
         "\nIcon=" + WindowSign::Icon().string() + "\nStartupWMClass=" + ProcessControl::ExecutableFileName() +
         "\nTerminal=false\n";
}

void LinuxUserData::RepairDesktopEntry(const Path& entry) {
  std::vector<std::string> lines = File::ReadAllLines(entry);
  auto line = std::find_if(lines.begin(), lines.end(), [](auto& line) { return line.starts_with(FolderLine); });
  if (line == lines.end()) return;
  const std::string old = Trim(line->substr(FolderLine.size())), now = AppPlatform::InstallDirectory().string();
  if (old.empty() || old == now || File::Exists(Path(old) / ProcessControl::ExecutableFileName())) return;
  std::string text;
  for (const std::string& line : lines) {
    bool isCommand = line.starts_with(CommandLine);  // its folder is quoted
    text += (isCommand ? StartLine() : ReplaceAll(line, old, now)) + "\n";
  }
  File::WriteAllText(entry, text);
  Application::WriteLine(FormatText("The game has moved from {0} to {1}", old, now));
}

void LinuxUserData::WriteText(const Path& file, std::string_view text) {
  Directory::Create(file.parent_path());
  File::WriteAllText(file, text);
}

std::string LinuxUserData::ShellQuote(std::string_view text) {
  std::string quoted = "\"";
  for (char c : text) {
    if (c == '\\' || c == '"' || c == '$' || c == '`') quoted += '\\';
    quoted += c;
  }
  return quoted + "\"";
}

}  // namespace game
