/*
 * Keeps the player's settings and the desktop's menu entry in step with the installation on Linux.
 * Migrate copies old settings into the user's folder, then either writes a new menu entry or
 * adjusts the existing one. RepairDesktopEntry compares the folder stored in the entry with the
 * current one, and after a move rewrites the lines while keeping the player's own changes. The
 * helpers above it take a command line apart and quote it again.
 */
#include "app/launcher/linux_user_data.h"

#include <algorithm>

#include "app/launcher/window_sign.h"
#include "platform/machine/application.h"
#include "platform/machine/files.h"
#include "services/application/app_platform.h"
#include "services/application/command_line.h"
#include "services/application/process_control.h"

namespace game {
namespace {

using Path = std::filesystem::path;

// The "Path=" line is also the entry's record of where the game was installed; RepairDesktopEntry
// reads the old folder from it.
constexpr std::string_view FolderLine = "Path=", CommandLine = "Exec=";

/// Quotes an argument for a desktop entry, where a per cent sign has a special meaning.
std::string Quote(const std::string& argument) { return ReplaceAll(LinuxUserData::ShellQuote(argument), "%", "%%"); }

std::string GameProgram() { return (AppPlatform::InstallDirectory() / ProcessControl::ExecutableFileName()).string(); }

/// Returns the program that starts the game together with a practice server. Empty if the game uses other servers.
std::string Starter() { return CommandLineArgs::OfProcess().GetValueOrDefault(CommandLineKeys::Starter, ""); }

// A starter receives the installation folder as its argument, so the result looks like
// "/opt/start" "/games/a".
std::string Command() {
  const std::string starter = Starter();
  return starter.empty() ? Quote(GameProgram())
                         : Quote(starter) + " " + Quote(AppPlatform::InstallDirectory().string());
}

/// Removes the program from the start of a command line, and returns its path without quotes.
std::string TakeProgram(std::string_view& command, std::string_view folder) {
  // For example, "/a/100%%/game" -x with its quotes gives the program /a/100%/game and leaves "
  // -x". The leading space stays, so the caller can append the rest directly.
  std::string program;
  if (command.starts_with(folder)) {  // the folder's name may contain spaces
    program = folder;
    command.remove_prefix(folder.size());
  }
  const bool isQuoted = command.starts_with('"');
  if (isQuoted) command.remove_prefix(1);
  while (!command.empty() && command[0] != (isQuoted ? '"' : ' ')) {
    // Dropping the backslash here lets the next character be added without the loop testing it, so
    // an escaped quote does not end the program.
    if (isQuoted && command.size() > 1 && command[0] == '\\') command.remove_prefix(1);
    if (command.starts_with("%%")) command.remove_prefix(1);
    program += command[0];
    command.remove_prefix(1);
  }
  if (isQuoted && !command.empty()) command.remove_prefix(1);
  return program;
}

/// Replaces the old folder in a command. Arguments that the player has added are kept.
std::string MovedCommand(std::string_view command, const std::string& old, const std::string& now) {
  std::string program = TakeProgram(command, old);
  // A program inside the old folder keeps its relative path: with a move from /a to /b,
  // /a/bin/game becomes /b/bin/game. Another program is replaced by the starter only if it no
  // longer exists, so a player's own wrapper survives.
  if (program.starts_with(old)) {
    program = now + program.substr(old.size());
  } else if (!Starter().empty() && !File::Exists(program)) {
    program = Starter();
  }
  return Quote(program) + ReplaceAll(command, old, now);
}

}  // namespace

void LinuxUserData::Migrate() {
  if (Application::Platform() != RuntimePlatform::LinuxPlayer) return;
  Path old = Application::DataPath() / "settings/settings.xml";
  Path settings = UserDataDirectory() / "game/settings.xml";
  // Settings already in the user's folder win, so the copy does not overwrite newer choices. The
  // old file stays in place.
  if (File::Exists(old) && !File::Exists(settings)) {
    Directory::Create(settings.parent_path());
    File::Copy(old, settings);
  }
  Path entry = DesktopEntry();
  // An entry that starts the game without a server does not work for a practice game.
  if (File::Exists(entry)) {
    // The line break at the end makes the search match only a command without further arguments,
    // so one that the player has extended stays as it is.
    const std::string text = File::ReadAllText(entry), plain = std::string(CommandLine) + Quote(GameProgram()) + "\n";
    const std::string better =
        Starter().empty() ? text : ReplaceAll(text, plain, std::string(CommandLine) + Command() + "\n");
    if (better != text) File::WriteAllText(entry, better);
    // The repair reads the file again, so the improved text must be written before this.
    return RepairDesktopEntry(entry);
  }
  WriteText(entry, DesktopEntryText());
  Application::WriteLine("The game was added to the desktop's menu: " + entry.string());
}

Path LinuxUserData::UserDataDirectory() { return Application::LocalDataPath(); }
Path LinuxUserData::DesktopEntry() { return UserDataDirectory() / "applications/game.desktop"; }

// Only the command is quoted; the folder after "Path=" is written as plain text, which is the form
// RepairDesktopEntry compares. StartupWMClass lets the desktop match the game's window to this
// entry.
std::string LinuxUserData::DesktopEntryText() {
  return "[Desktop Entry]\nType=Application\nName=" + std::string(WindowSign::Name) + "\nCategories=Game;\n" +
         std::string(CommandLine) + Command() + "\n" + std::string(FolderLine) +
         AppPlatform::InstallDirectory().string() + "\nIcon=" + WindowSign::Icon().string() +
         "\nStartupWMClass=" + ProcessControl::ExecutableFileName() + "\nTerminal=false\n";
}

void LinuxUserData::RepairDesktopEntry(const Path& entry) {
  std::vector<std::string> lines = File::ReadAllLines(entry);
  auto line = std::find_if(lines.begin(), lines.end(), [](auto& line) { return line.starts_with(FolderLine); });
  if (line == lines.end()) return;
  const std::string old = Trim(line->substr(FolderLine.size())), now = AppPlatform::InstallDirectory().string();
  // If the old folder still contains the game, the entry belongs to another copy and is left
  // alone. An empty folder must stop here too, because MovedCommand would take it as the start of
  // any program.
  if (old.empty() || old == now || File::Exists(Path(old) / ProcessControl::ExecutableFileName())) return;
  std::string text;
  for (const std::string& line : lines) {
    const bool isCommand = line.starts_with(CommandLine);
    // The command needs its program unquoted, moved and quoted again; in other lines, such as the
    // icon's, replacing the folder is enough.
    text += isCommand
                ? std::string(CommandLine) + MovedCommand(std::string_view(line).substr(CommandLine.size()), old, now)
                : ReplaceAll(line, old, now);
    text += "\n";
  }
  File::WriteAllText(entry, text);
  Application::WriteLine(
      FormatText("The game was moved from {0} to {1}; its entry in the desktop's menu is updated", old, now));
}

void LinuxUserData::WriteText(const Path& file, std::string_view text) {
  Directory::Create(file.parent_path());
  File::WriteAllText(file, text);
}

std::string LinuxUserData::ShellQuote(std::string_view text) {
  std::string quoted = "\"";
  for (char c : text) {
    // A shell still interprets these four characters inside double quotes, so a$b becomes "a\$b".
    if (c == '\\' || c == '"' || c == '$' || c == '`') quoted += '\\';
    quoted += c;
  }
  return quoted + "\"";
}

}  // namespace game
