/*
 * Keeps the folders, settings and events of the current run in one shared `state` and carries out
 * requests to the desktop and the standard output. BeginRun fills the table in `state`, the
 * methods of Application read it, and EndRun saves the preferences and deletes the run's temporary
 * folder. The flag `usesScratchFolders` splits most paths: a scratch run creates its folders on
 * first use and records output and addresses, while a normal run uses the person's folders and
 * really writes and opens. UseScratchFolders must therefore be called before BeginRun.
 */
#include "platform/machine/application.h"

#include <fcntl.h>
#include <pwd.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <cstdio>
#include <cstdlib>

#include "platform/machine/files.h"
#include "platform/machine/frame_steps.h"
#include "platform/machine/locale.h"
#include "platform/machine/preferences.h"
#include "platform/machine/testing.h"

namespace platform {
namespace {

namespace fs = std::filesystem;

// Written, Opened and Refused only receive entries in scratch runs. QuitRequests counts in both
// kinds of run.
struct ApplicationState {
  ApplicationTable Values;
  EngineEvent<> Quitting;
  EngineEvent<bool> FocusChanged;
  std::vector<std::string> Written, Opened, Refused;
  int QuitRequests = 0;
  fs::path ScratchFolder;
};
PerRun<ApplicationState> state;

// Lies outside `state` and is never set back, so it holds for the rest of the process.
bool usesScratchFolders = false;

// A relative value of the variable is ignored. With HOME=/home/me, XDG_CONFIG_HOME=/data/cfg gives
// /data/cfg, but "cfg" or no value gives /home/me/.config.
fs::path PersonFolder(const char* variable, const char* belowHome) {
  if (const char* set = std::getenv(variable); set && fs::path(set).is_absolute()) return set;
  const char* home = std::getenv("HOME");
  if (!home || !*home) {
    // Without a usable HOME, the user database decides. A user without an entry gets "/", so that
    // the result stays absolute.
    const passwd* person = getpwuid(getuid());
    home = person ? person->pw_dir : "/";
  }
  return fs::path(home) / belowHome;
}

SystemLanguage LanguageOfEnvironment() {
  const std::string name = Locale::Name();
  const std::string_view locale = name;
  // Must come before the table, where "zh" would also match these two and give simplified Chinese.
  if (locale.starts_with("zh_TW") || locale.starts_with("zh_HK")) return SystemLanguage::ChineseTraditional;
  constexpr std::pair<std::string_view, SystemLanguage> languages[] = {
      {"zh", SystemLanguage::ChineseSimplified}, {"de", SystemLanguage::German},  {"es", SystemLanguage::Spanish},
      {"hu", SystemLanguage::Hungarian},         {"it", SystemLanguage::Italian}, {"pl", SystemLanguage::Polish},
      {"pt", SystemLanguage::Portuguese},        {"ru", SystemLanguage::Russian}, {"tr", SystemLanguage::Turkish},
      {"uk", SystemLanguage::Ukrainian}};
  for (auto [code, language] : languages) {
    // Only the first two characters count: "de_AT.UTF-8" gives German. "C" or an empty name
    // matches nothing and ends as English.
    if (locale.substr(0, 2) == code) return language;
  }
  return SystemLanguage::English;
}

void CreatePrivateFolder(const fs::path& folder) {
  Guarded({}, [&] {
    Directory::Create(folder);
    // Replaces the permissions, also those of a folder that existed before. Parents that were
    // created on the way keep their default permissions.
    fs::permissions(folder, fs::perms::owner_all);
  });
}

void UseFoldersOfPerson(ApplicationTable& values) {
  // The link names the real executable, whatever the working directory or the first argument is.
  // /opt/game/run gives the data folder /opt/game/run_Data.
  fs::path program = fs::read_symlink("/proc/self/exe");
  values.DataPath = program.parent_path() / (program.filename().string() + "_Data");
  values.LocalDataPath = PersonFolder("XDG_DATA_HOME", ".local/share");
  values.RoamingDataPath = PersonFolder("XDG_CONFIG_HOME", ".config");
  // ProductName must already be in the table. Only this path contains it; the local and roaming
  // paths are the shared roots, to which users of them add the name.
  values.TemporaryPath = PersonFolder("XDG_CACHE_HOME", ".cache") / values.ProductName;
  values.ConsoleLogPath = values.LocalDataPath / values.ProductName / "console.log";
  for (auto& path : {values.LocalDataPath, values.RoamingDataPath, values.TemporaryPath}) {
    Guarded({}, [&] { Directory::Create(path); });
  }
  CreatePrivateFolder(values.LocalDataPath / values.ProductName);
}

/// Returns the temporary folder of this run. Creates the folder on the first call, because most tests need none.
const fs::path& ScratchFolder() {
  fs::path& folder = state->ScratchFolder;
  if (folder.empty()) {
    // mkdtemp replaces the six X in place, so the text must be writable. The unique name keeps
    // runs at the same time apart.
    std::string path = fs::temp_directory_path() / "game-XXXXXX";
    if (!mkdtemp(path.data())) throw IoError("cannot create a temporary folder at " + path);
    folder = path;
  }
  return folder;
}

// Stores the new path through the reference, so that later calls return the same folder. A path
// that is already set is returned without creating anything.
fs::path FolderOr(fs::path& set, const char* scratchName) {
  if (set.empty()) Directory::Create(set = ScratchFolder() / scratchName);
  return set;
}

bool IsWebAddress(std::string_view address) {
  std::string lower = ToLower(address);
  std::size_t host = lower.starts_with("https://") ? 8 : lower.starts_with("http://") ? 7 : lower.npos;
  return host < lower.size() && lower[host] != '/' &&
         std::none_of(lower.begin(), lower.end(), [](unsigned char c) { return c <= ' ' || c == 127; });
}

/// Removes the query, because it can be a secret and the address is logged.
std::string_view WithoutQuery(std::string_view address) { return address.substr(0, address.find_first_of("?#")); }

/// Opens the target from a second child process. The first child ends at once, so the game does not have to wait.
void OpenOnDesktop(const std::string& target) {
  Debug::Log("Opening " + std::string(WithoutQuery(target)) + " on the desktop");
  // Records the full target, including the query that the log leaves out.
  if (usesScratchFolders) return state->Opened.push_back(target);
  // No shell is involved: the target stays one argument, whatever characters it contains.
  const char* arguments[] = {"xdg-open", target.c_str(), nullptr};
  pid_t between = fork();
  if (between == 0) {
    // Otherwise the opened program could inherit files and sockets of the game and keep them open
    // after the game has closed them.
    close_range(3, ~0u, 0);
    if (const int nothing = open("/dev/null", O_RDONLY | O_CLOEXEC); nothing >= 0) dup2(nothing, STDIN_FILENO);
    if (fork() == 0) execvp(arguments[0], const_cast<char**>(arguments));
    // Also reached if execvp fails. Unlike exit, _exit does not flush the output buffers copied
    // from the game, which would print their text twice.
    _exit(0);
  }
  // Collects the first child, so that no zombie remains. The check matters: after a failed fork,
  // waitpid(-1) would wait for any child of the game.
  if (between > 0) waitpid(between, nullptr, 0);
}

}  // namespace

void UseScratchFolders() { usesScratchFolders = true; }
bool IsScratchRun() { return usesScratchFolders; }

void MachineSteps::BeginRun(std::vector<std::string> arguments, const fs::path& dataFolder,
                            const fs::path& preferencesFile) {
  ApplicationTable& values = state->Values;
  values.Arguments = std::move(arguments);
  if (!usesScratchFolders) {
    UseFoldersOfPerson(values);
    values.SystemLanguage = LanguageOfEnvironment();
    MachineParts::DescribeMachine();
  }
  // Must follow UseFoldersOfPerson, which would overwrite the path. Making it absolute now keeps
  // it valid if the working directory changes later.
  if (!dataFolder.empty()) values.DataPath = fs::absolute(dataFolder);
  // A given file is loaded in scratch runs too. Without one, a scratch run loads no preferences.
  if (!preferencesFile.empty()) {
    MachineParts::LoadPreferences(fs::absolute(preferencesFile));
  } else if (!usesScratchFolders) {
    const fs::path folder = values.RoamingDataPath / values.ProductName;
    CreatePrivateFolder(folder);
    MachineParts::LoadPreferences(folder / "preferences");
  }
}

void MachineSteps::EndRun() {
  PlayerPrefs::Save();
  // Tests the field, because calling ScratchFolder() here would create a folder just to delete it.
  if (!state->ScratchFolder.empty()) Guarded({}, [] { Directory::DeleteTree(state->ScratchFolder); });
}

ApplicationTable& ApplicationData() { return state->Values; }

const std::vector<std::string>& Application::Arguments() { return ApplicationData().Arguments; }
RuntimePlatform Application::Platform() { return ApplicationData().Platform; }
bool Application::IsEditor() { return ApplicationData().IsEditor; }
bool Application::IsPlaying() { return ApplicationData().IsPlaying; }
bool Application::IsMobile() { return ApplicationData().IsMobile; }
std::string Application::ProductName() { return ApplicationData().ProductName; }
std::string Application::BuildGuid() { return ApplicationData().BuildGuid; }
SystemLanguage Application::SystemLanguage() { return ApplicationData().SystemLanguage; }
int Application::TargetFrameRate() { return ApplicationData().TargetFrameRate; }
void Application::SetTargetFrameRate(int framesPerSecond) { ApplicationData().TargetFrameRate = framesPerSecond; }
fs::path Application::DataPath() { return FolderOr(ApplicationData().DataPath, "install/game_Data"); }
fs::path Application::StreamingAssetsPath() { return DataPath() / "StreamingAssets"; }
fs::path Application::TemporaryPath() { return FolderOr(ApplicationData().TemporaryPath, "temporary"); }
fs::path Application::ConsoleLogPath() {
  fs::path& set = ApplicationData().ConsoleLogPath;
  // Only the path is made here, not the file.
  if (set.empty()) set = LocalDataPath() / "console.log";
  return set;
}
fs::path Application::LocalDataPath() { return FolderOr(ApplicationData().LocalDataPath, "local"); }
fs::path Application::RoamingDataPath() { return FolderOr(ApplicationData().RoamingDataPath, "roaming"); }

void Application::OpenURL(std::string_view address) {
  std::string text(address);
  if (!IsWebAddress(address)) {
    Debug::LogWarning("Address not opened, because it is not a web address: " + std::string(WithoutQuery(text)));
    if (usesScratchFolders) state->Refused.push_back(text);
    return;
  }
  OpenOnDesktop(text);
}

void Application::OpenOwnFile(const fs::path& file) {
  // Folders are refused too, because File::Exists is false for them.
  if (!File::Exists(file)) return Debug::LogWarning("File not opened, because it does not exist: " + file.string());
  OpenOnDesktop(fs::absolute(file));  // an absolute path cannot look like an option
}

void Application::WriteLine(std::string_view text) {
  if (usesScratchFolders) {
    state->Written.emplace_back(text);
  } else {
    // The precision limits the output to the view, which need not end with a null character.
    std::fprintf(stdout, "%.*s\n", static_cast<int>(text.size()), text.data());
    // Output to a pipe or file is buffered in blocks; without this, a reader would see lines late.
    std::fflush(stdout);
  }
}

void Application::Quit(int exitCode) {
  ++state->QuitRequests;
  Frame::RequestQuit(exitCode);
}

EngineEvent<>& Application::Quitting() { return state->Quitting; }
EngineEvent<bool>& Application::FocusChanged() { return state->FocusChanged; }

std::vector<std::string>& WrittenLines() { return state->Written; }
std::vector<std::string>& OpenedAddresses() { return state->Opened; }
std::vector<std::string>& RefusedAddresses() { return state->Refused; }
int QuitRequests() { return state->QuitRequests; }

}  // namespace platform
