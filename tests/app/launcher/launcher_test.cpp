/*
 * Checks the launcher step by step: the decision to update, the check after an update, the loading
 * of build information, the progress display, the replacement of files, the start of programs, the
 * desktop entry and the window's display. Tests feed a step through arguments, canned web answers,
 * config files or screen data, and then look at the events, files, settings or objects it leaves
 * behind. Much of this state is static and outlives a single step, so loops over cases set it anew
 * for each case before they run the step.
 */
#include <sys/wait.h>

#include "app/launcher/apply_update.h"
#include "app/launcher/build_info.h"
#include "app/launcher/build_info_loader.h"
#include "app/launcher/launcher_scene.h"
#include "app/launcher/launcher_settings.h"
#include "app/launcher/linux_user_data.h"
#include "app/launcher/self_updater.h"
#include "app/launcher/update_check.h"
#include "app/launcher/window_display_memory.h"
#include "net/downloads/build_info_events.h"
#include "net/downloads/client_settings.h"
#include "net/downloads/client_settings_step.h"
#include "platform/ui/slider.h"
#include "platform/ui/text.h"
#include "services/application/command_line.h"
#include "services/application/process_control.h"
#include "services/application/relauncher.h"
#include "services/application/single_instance_lock.h"
#include "services/scene/scene_names.h"
#include "services/services_test.h"

using namespace game;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

class LauncherTest : public ServicesTest {
 protected:
  // Replaces the whole list. The first entry stands for the program name, as in argv, so real
  // arguments begin at index 1.
  static void Arguments(std::vector<std::string> arguments) {
    arguments.insert(arguments.begin(), "game");
    ApplicationData().Arguments = std::move(arguments);
  }
  static Ref<UpdateCheck> Check(std::string installed, std::string newest) {
    auto check = GameObject::Create("launcher")->AddComponent<UpdateCheck>();
    check->InstalledVersion = std::move(installed);
    check->NewestVersion = std::move(newest);
    // The object is made inactive before the component is added, so the updater does not begin to
    // work by itself and a test can see from ActiveSelf whether the check switched it on.
    check->Updater = GameObject::Create("updater", [](GameObject& object) {
      object.SetActive(false);
      object.AddComponent<SelfUpdater>();
    });
    return check;
  }
};

}  // namespace

TEST_F(LauncherTest, NewerVersionIsInstalledBeforeTheGameStarts) {
  struct Case {
    const char *Installed, *Newest, *Switch;
    bool Updates;
  };
  // The part after "@" does not count: "1.1@eu-1" and "1.1" are the same version. An unknown
  // installed version is updated when a newest one is known, but two empty versions are not a
  // reason to update, and the switch suppresses an update that would otherwise happen.
  const Case cases[] = {{"1.1", "1.2", "", true},
                        {"1.1@eu-1", "1.1", "", false},
                        {"1.1@eu-1", "1.1@local", "", false},
                        {"", "1.1", "", true},
                        {"", "", "", false},
                        {"1.1", "1.2", "-no-self-update", false}};
  // Without an update the check goes on to the game's scene, which is empty here so that nothing
  // of the game has to run.
  SceneManager::Define(SceneNames[0], [] {});
  for (const Case& c : cases) {
    Arguments({c.Switch});
    // The setting is static and would otherwise carry over from the case before.
    ClientSettingsStep::SkipDownload() = false;
    auto check = Check(c.Installed, c.Newest);
    check->Proceed();
    EXPECT_EQ(check->Updater->ActiveSelf(), c.Updates) << c.Installed << " " << c.Newest;
    EXPECT_EQ(ClientSettingsStep::SkipDownload(), !c.Updates);  // the game's scene reuses the loaded settings
  }
}

TEST_F(LauncherTest, FailedUpdateIsNotRepeatedImmediately) {
  // Quotes, angle brackets, an ampersand and a line break have a meaning in XML, so they come back
  // unchanged only if saving escapes them.
  const std::string damage = "<\"a & b\">\n";
  struct Case {
    LauncherSettings Result;
    const char* Newest;
    bool GoesOn;
  };
  // The installed version is 1.2 in each case. The first result matches the newest version and the
  // launcher goes on; in the second, 1.3 has become the newest, and in the third the update
  // failed.
  const Case cases[] = {{{.Version = "1.2"}, "1.2", true},
                        {{.Version = "1.2"}, "1.3", false},
                        {{.Success = false, .Error = damage}, "1.2", false}};
  // One error for each check that returns false: the one without a file and the last two cases.
  test::ExpectErrors(3);
  const Path file = LauncherSettingsFile::In(AppPlatform::InstallDirectory());
  Arguments({"-after-update"});
  EXPECT_FALSE(Check("1.2", "1.2")->CheckAfterUpdate());  // without a file that has the result
  for (const Case& c : cases) {
    events.clear();
    LauncherSettingsFile::Save(file, c.Result);
    EXPECT_EQ(Check("1.2", c.Newest)->CheckAfterUpdate(), c.GoesOn);
    EXPECT_EQ(events.size(), c.GoesOn ? 0u : 1u);  // one UpdateFailedEvent
  }
  // The file still holds the result of the last case, the one with the damaged text.
  LauncherSettings read;
  read.ReadFrom(File::ReadAllText(file));
  EXPECT_EQ(read.Error, damage);
}

TEST_F(LauncherTest, FailedCheckForANewBuildSendsAnEvent) {
  struct Case {
    WebAnswer Answer;
    const char* Event;
  };
  const std::string text = "version: 1.2\npackageUrl: http://a/b\nexecutableName: game";
  // The last answer carries the valid text but stops partway, so a beginning that looks right must
  // not pass for a complete file.
  const Case cases[] = {{{.Body = text}, ""},
                        {{.Body = ""}, "BuildInfoEmptyEvent"},
                        {{.Body = "version: [1"}, "BuildInfoUnreadableEvent"},
                        {{.Code = 0}, "BuildInfoFailedEvent"},
                        {{.Body = text, .PieceSize = 10, .FailAfter = 30}, "BuildInfoInterruptedEvent"}};
  test::ExpectErrors(4);
  ClientSettings::Current() = std::make_shared<ClientSettings>();
  // The placeholder is replaced by the name of the platform, which is why the answers below are
  // registered under "linux".
  ClientSettings::Current()->BuildInfoUrl = "http://builds.test/{platform}";
  for (const Case& c : cases) {
    Web().Answer("http://builds.test/linux", c.Answer);
    events.clear();
    bool isDone = false;
    auto loader = GameObject::Create("loader")->AddComponent<BuildInfoLoader>();
    loader->Start([&] { isDone = true; });
    // These are 6 seconds of game time, in which the loader either calls back or sends its event,
    // but not both.
    for (int i = 0; i < 60; ++i) runtime.Frame(0.1f);
    EXPECT_EQ(isDone, events.empty()) << c.Event;
    EXPECT_EQ(events.empty() ? "" : events.back(), c.Event);
  }
  // The first case set this, and the four failures after it must not have replaced it.
  EXPECT_EQ(BuildInfo::Current()->Version, "1.2");
}

TEST_F(LauncherTest, LauncherShowsTheProgressOfTheDownload) {
  // Each answer leads to the next: the config names the settings, these name the build
  // information, and that names the package.
  WriteConfig("endpoints/config.yml", "dataUrl: http://test/settings\nstatusUrl: http://test/status\ntag: 1.1");
  WriteConfig("downloads/config.yml", "stallTimeout: 30");
  WriteConfig("language/config.yml", "default: de");
  WriteConfig("localization/config.yml", "launcher.update: {text: New}\nlauncher.restart: {text: Starts again}");
  // The German file lacks the second text, so the title is "Neu" while the note falls back to
  // "Starts again".
  WriteConfig("localization/config_de.yml", "launcher.update: {text: Neu}");
  Directory::Create(Application::StreamingAssetsPath());
  File::WriteAllText(Application::StreamingAssetsPath() / "logging.xml", "<logging/>");
  Web().Answer("http://test/status*", {.Body = "code: 0"});
  Web().Answer("http://test/settings*", {.Body = "buildInfoUrl: http://test/build"});
  Web().Answer("http://test/build", {.Body = "version: 1.2\npackageUrl: http://test/package"});
  // The package comes in 100 pieces, so after 60 short frames the download should be under way but
  // unfinished. The wide bounds below keep the test independent of the exact frame.
  Web().Answer("http://test/package", {.Body = std::string(1000, 'x'), .PieceSize = 10});
  SceneManager::LoadScene(LauncherScene);
  for (int i = 0; i < 60; ++i) runtime.Frame(0.02f);
  auto updater = GameObject::Find("Updater");
  ASSERT_TRUE(updater);
  EXPECT_EQ(GameObject::Find("Title")->GetComponent<Text>()->Content(), "Neu");
  EXPECT_EQ(GameObject::Find("Note")->GetComponent<Text>()->Content(), "Starts again");
  float progress = updater->GetComponentInChildren<Slider>()->Value();
  EXPECT_GT(progress, 0.05f);
  EXPECT_LT(progress, 0.95f);
}

TEST_F(LauncherTest, UpdateWithAnInvalidTargetChangesNothing) {
  const std::string target = "-target-folder=" + (folder / "target").string();
  Directory::Create(folder / "target");
  // Stays open without sharing during the loop, so the target counts as in use. It is also the one
  // file that the target may contain afterwards.
  FileStream other = File::Open(SingleInstanceLock::FileOf(folder / "target"), FileMode::Create, FileShare::None);
  // In turn: no target, a process id that is not a number, a target switch without a value, and
  // complete arguments for a folder that is locked.
  const std::vector<std::string> cases[] = {{"-apply-update=999999999"},
                                            {"-apply-update=x", target, "-update-version=1"},
                                            {"-apply-update=999999999", "-target-folder", "-update-version=1"},
                                            {"-apply-update=999999999", target, "-update-version=1"}};  // in use
  for (auto& arguments : cases) {
    Arguments(arguments);
    ApplyUpdate::Run();
    EXPECT_THAT(Directory::Files(folder / "target"), ElementsAre(SingleInstanceLock::FileOf(folder / "target")));
    EXPECT_FALSE(File::Exists("update-status.xml"));
  }
  // The requests add up over the loop, one for each case.
  EXPECT_EQ(QuitRequests(), 4);
}

TEST_F(LauncherTest, ProgramsAreStartedWithoutAShell) {
  const std::string odd = "$(touch broken) `a` \"b\" ; c";
  // The path has a space, a dollar sign and a semicolon, which a shell would interpret. The script
  // writes its arguments to a partial file and renames it at the end, so the output file is
  // complete as soon as it exists.
  Path program =
      Write("a $HOME; b/program", "#!/bin/sh\nprintf '%s\\n' \"$@\" > \"$0.partial\"; mv \"$0.partial\" \"$0.out\"\n");
  // The script exists but may not be executed yet. A missing file raises a different error.
  EXPECT_THROW(ProcessControl::StartProcess(program, {}), InvalidOperationError);
  EXPECT_THROW(ProcessControl::StartProcess(folder / "missing", {}), FileMissingError);
  Relauncher::MakeExecutable(program.parent_path(), program);
  Arguments({"-endpoint=eu 1", "-after-update"});
  // The endpoint is handed on after the given argument, but "-after-update" is not, as it
  // describes just the current start.
  Relauncher::Relaunch(program, {odd});
  // The script must have ended before its output is read.
  wait(nullptr);
  EXPECT_THAT(File::ReadAllLines(program.string() + ".out"), ElementsAre(odd, "-endpoint=eu 1"));
}

TEST_F(LauncherTest, WaitingForAProcessHasATimeLimit) {
  int waited = 0;
  // The replacement only adds up the pauses, so 15 seconds pass without real waiting.
  auto real = std::exchange(ProcessControl::Sleep, [&](int milliseconds) { waited += milliseconds; });
  // A process that does not exist counts as ended. With a limit of 0, a running one gives false
  // without a pause.
  EXPECT_TRUE(ProcessControl::WaitForExit(999999999, 15000));
  EXPECT_FALSE(ProcessControl::WaitForExit(ProcessControl::CurrentProcessId(), 0));
  EXPECT_EQ(waited, 0);
  EXPECT_FALSE(ProcessControl::WaitForExit(ProcessControl::CurrentProcessId(), 15000));
  EXPECT_EQ(waited, 15000);
  // The function is static, and the replacement refers to a local variable of this test.
  ProcessControl::Sleep = real;
}

TEST_F(LauncherTest, DesktopEntryIsUpdatedWhenTheGameMoves) {
  const std::string now = AppPlatform::InstallDirectory().string();
  const Path entry = LinuxUserData::DesktopEntry();
  LinuxUserData::Migrate();
  EXPECT_THAT(File::ReadAllText(entry), HasSubstr("Exec=\"" + now + "/game\"\nPath=" + now + "\n"));

  // The program exists in this folder, so an entry that points there belongs to another
  // installation and stays as it is. The old folders in the cases do not exist, which marks their
  // entries as moved.
  Write("other/game", "");
  const std::string other = "Path=" + (folder / "other").string() + "\n";
  // The old folder is taken from the Path line and replaced wherever it occurs, while spaces, own
  // arguments and further actions are kept. An unquoted program gets quotes. Without a usable Path
  // there is nothing to replace.
  const std::pair<std::string, std::string> cases[] = {
      {"Exec=\"/old $x/game\"\nPath= /old $x \nIcon=/old $x/icon\n",
       "Exec=\"" + now + "/game\"\nPath= " + now + " \nIcon=" + now + "/icon\n"},
      {"Path=/old/x\nExec=\"/old/x/game\" -endpoint=mine\n[Desktop Action Reset]\nExec=/old/x/game "
       "-reset-preferences\n",
       "Path=" + now + "\nExec=\"" + now + "/game\" -endpoint=mine\n[Desktop Action Reset]\nExec=\"" + now +
           "/game\" -reset-preferences\n"},
      {other, other},  // the entry of another installation
      {"Path=\nIcon=a\n", "Path=\nIcon=a\n"},
      {"Icon=a\n", "Icon=a\n"}};
  for (auto& [before, after] : cases) {
    File::WriteAllText(entry, before);
    LinuxUserData::Migrate();
    EXPECT_EQ(File::ReadAllText(entry), after);
  }
  // A percent sign starts a field code in an Exec line, so it has to be doubled there.
  ApplicationData().DataPath = folder / "100% games/game_Data";
  EXPECT_THAT(LinuxUserData::DesktopEntryText(), HasSubstr("/100%% games/game\"\nPath="));
  // Backslash, quote, dollar sign and backtick keep a meaning inside double quotes, so each gets a
  // backslash.
  EXPECT_EQ(LinuxUserData::ShellQuote("a\\\"$`b"), "\"a\\\\\\\"\\$\\`b\"");
}

TEST_F(LauncherTest, DesktopEntryOfAPracticeGameStartsItsServer) {
  const std::string now = AppPlatform::InstallDirectory().string();
  LinuxUserData::Migrate();  // creates the entry of a game without a starter
  ApplicationData().Arguments = {"game", "-starter=/tools/play"};
  // The folder has not moved, yet the command must change: the starter becomes the program and
  // gets the installation folder as its argument.
  LinuxUserData::Migrate();
  EXPECT_THAT(File::ReadAllText(LinuxUserData::DesktopEntry()), HasSubstr("Exec=\"/tools/play\" \"" + now + "\"\n"));
}

TEST_F(LauncherTest, WindowOpensOnItsLastDisplay) {
  ScreenData().Displays = {{"left", 1920, 1080}, {"right", 1920, 1080}};
  WindowDisplayMemory::Restore();
  ScreenData().Display = 1;
  // Losing the focus is the moment at which display 1 is remembered.
  Focus(false);
  runtime.Frame(0.1f);
  ScreenData().Display = 0;
  Focus(true);  // must not save the display again
  runtime.Frame(0.1f);
  WindowDisplayMemory::Restore();
  runtime.Frame(0.1f);
  EXPECT_EQ(Screen::MainWindowDisplayInfo().Name, "right");
}
