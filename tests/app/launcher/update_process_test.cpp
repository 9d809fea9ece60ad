// Tests whole updates with real processes. This test program is also the game that is installed.

#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <signal.h>
#include <sys/stat.h>
#include <sys/wait.h>
#include <unistd.h>

#include <thread>

#include "app/launcher/build_info.h"
#include "app/launcher/launcher_scene.h"
#include "app/scenes/error_reporter.h"
#include "platform/machine/files.h"
#include "platform/machine/testing.h"
#include "platform/runtime/runtime.h"
#include "services/application/app_platform.h"
#include "services/application/command_line.h"
#include "services/application/process_control.h"
#include "services/crypto/ciphers.h"
#include "services/crypto/signature.h"
#include "services/files/archive.h"
#include "services/scene/scene_names.h"
#include "support/http_server.h"
#include "support/signing_key.h"

using namespace game;
using testing::ElementsAre;
using testing::HasSubstr;
using Path = std::filesystem::path;

namespace {

const char* const SandboxVariable = "UPDATED_GAME_SANDBOX";  // set for processes of the game

Path SandboxFile(std::string_view name) { return Path(std::getenv(SandboxVariable)) / name; }

// The process id in front lets the fixture end processes that are still running; Await removes it
// before lines are compared.
void Tell(const std::string& line) {
  File::AppendText(SandboxFile("history"), std::to_string(ProcessControl::CurrentProcessId()) + " " + line + "\n");
}

// The builds contain the same program code, so the version is read from the installed files. It
// therefore tells which content is really in place after a copy or an undo.
std::string InstalledVersion() {
  return File::ReadAllText(AppPlatform::InstallDirectory() / "content/config/endpoints/version");
}

/// Runs the game with the real launcher. The other scenes only record that they were reached.
int RunGame(int argc, char** argv) {
  if (std::getenv("HAS_NO_RIGHTS") && geteuid() == 0) setuid(65534);  // root may write everywhere
  const Path sandbox = std::getenv(SandboxVariable);
  // The path of the running program, so a copy started from the unpacked package uses the data
  // folder beside itself, not the installed one.
  const Path program = std::filesystem::read_symlink("/proc/self/exe");
  bool hasFailed = false;
  // Builds the action for a scene. The name and the flag are copied because the returned function
  // outlives this call, whereas hasFailed belongs to RunGame, which is still running when a scene
  // is reached.
  auto end = [&](std::string scene, bool isFailure) {
    return [&hasFailed, scene, isFailure] {
      hasFailed = isFailure;
      bool isUpdated = CommandLineArgs::OfProcess().Has(CommandLineKeys::AfterUpdate);
      // Written before the history line, because a test that waits for that line may read the
      // message at once.
      if (const auto& error = ErrorRecord::Current()) File::WriteAllText(SandboxFile("message"), error->Message);
      Tell(scene + " " + InstalledVersion() + (isUpdated ? " after an update" : ""));
      if (!std::getenv("PLAYS_ON")) Application::Quit();
    };
  };
  SceneManager::Define(SceneNames[0], end("plays", false));
  SceneManager::Define(SceneNames[1], end("shows an error", true));
  Runtime runtime({.Arguments = {argv, argv + argc},
                   .FirstScene = LauncherScene,
                   .DataFolder = program.parent_path() / "game_Data"});
  // Keeps temporary files, user data and logs inside the sandbox. The process id in the log's name
  // separates the processes of one update.
  ApplicationTable& machine = ApplicationData();
  machine.TemporaryPath = sandbox / "temporary";
  machine.LocalDataPath = sandbox / "local";
  machine.ConsoleLogPath = sandbox / (std::to_string(ProcessControl::CurrentProcessId()) + ".log");
  // The folder name shows which copy is running: "install" is the installed game, "update" the
  // unpacked package that replaces it.
  Tell("starts in " + program.parent_path().filename().string());
  int tries = 0;
  // A pause of 500 ms is taken as a retry and shortened to 1 ms. Forty of them stand for 40 x 500
  // ms = 20 seconds, and the line is recorded once, at the fortieth. Other pauses keep their
  // length.
  ProcessControl::Sleep = [&](int milliseconds) {
    bool isRetry = milliseconds == 500;
    if (isRetry && ++tries == 40) Tell("has tried for 20 seconds");
    if (std::getenv("DIES_WHILE_COPYING") && isRetry) {
      Tell("dies");
      // This signal cannot be handled, so no cleanup runs, as in a power cut. The history line has
      // to come first.
      raise(SIGKILL);
    }
    ProcessControl::SleepFor(isRetry ? 1 : milliseconds);
  };
  int result = runtime.Run();
  // A second start ends without reaching a scene, so its explanation is passed on to the history
  // for the test to see.
  for (const std::string& line : WrittenLines()) {
    if (line.find("second start") != line.npos) Tell(line);
  }
  return hasFailed ? 1 : result;
}

// Sets up a sandbox with an installed 1.1, a package of 1.2 and a local server. Games started by a
// test inherit the sandbox variable and report through the history file. Nothing is offered for
// download until PublishSigned has run.
class UpdateProcessTest : public testing::Test {
 protected:
  UpdateProcessTest() {
    // mkdtemp writes the final name into the buffer it gets, so this has to be a modifiable
    // string.
    std::string pattern = std::filesystem::temp_directory_path() / "update-XXXXXX";
    sandbox = mkdtemp(pattern.data());
    install = sandbox / "install";
    Directory::Create(sandbox / "temporary");
    setenv(SandboxVariable, sandbox.c_str(), 1);
    MakeBuild(install, "1.1");
    // This file exists only in 1.1, while "added" and "new" exist only in 1.2, so the builds
    // differ in their sets of files as well as in contents.
    File::WriteAllText(install / "content/config/old", "1.1");
    MakeBuild(sandbox / "new", "1.2");
    for (const char* name : {"added", "new"}) File::WriteAllText(sandbox / "new/content/config" / name, "1.2");
    ArchiveUtil::Pack(sandbox / "new", sandbox / "package.tar.gz", ArchiveCompression::Gzip);
    auto package = File::ReadAllBytes(sandbox / "package.tar.gz");
    info.Version = "1.2";
    info.PackageUrl = server.Url("/package");
    info.ExecutableName = "game";
    info.PackageDigest = Sha256(package);
    server.Answer("/status", test::HttpAnswer::Text("code: 0"));
    // The game replaces the placeholder, and therefore asks for "/linux", which PublishSigned
    // answers.
    server.Answer("/settings", test::HttpAnswer::Text("buildInfoUrl: " + server.Url("/{platform}")));
    server.Answer("/package", {.Body = std::string(package.begin(), package.end())});
  }
  // Clears the variables so that the next test's processes do not inherit them, then ends the
  // recorded processes, and deletes the sandbox last, after the logs of a failed test have been
  // printed.
  ~UpdateProcessTest() override {
    unsetenv(SandboxVariable);
    unsetenv("DIES_WHILE_COPYING");
    unsetenv("PLAYS_ON");
    unsetenv("HAS_NO_RIGHTS");
    // stoi stops at the space behind the process id, so the rest of the line does not matter.
    for (const std::string& line : History()) kill(std::stoi(line), SIGKILL);
    while (waitpid(-1, nullptr, WNOHANG) > 0) {
    }
    if (HasFailure()) {
      for (auto& log : Directory::Files(sandbox, "*.log")) std::cerr << log << "\n" << File::ReadAllText(log) << "\n";
    }
    Directory::DeleteTree(sandbox);
  }

  void MakeBuild(const Path& folder, const std::string& version) {
    Directory::Create(folder / "content/config/endpoints");
    Directory::Create(folder / "content/config/updates");
    Directory::Create(folder / "content/config/language");
    File::WriteAllText(folder / "content/config/language/config.yml", "default: en");
    Directory::Create(folder / "game_Data/StreamingAssets");
    File::WriteAllText(folder / "game_Data/StreamingAssets/logging.xml",
                       "<logging><appender name='c' type='EngineConsoleAppender'/>"
                       "<root level='Info'><appender name='c'/></root></logging>");
    // The game is a copy of this test program, which main turns into RunGame when the sandbox
    // variable is set.
    File::Copy(std::filesystem::read_symlink("/proc/self/exe"), folder / "game");
    // Bytes behind the end of an executable do not stop it from running, but they give each
    // version's program its own digest, so Tree can tell them apart.
    File::AppendText(folder / "game", version);
    File::WriteAllText(folder / "content/config/endpoints/config.yml", "dataUrl: " + server.Url("/settings") +
                                                                           "\nstatusUrl: " + server.Url("/status") +
                                                                           "\ntag: " + version + "@test");
    File::WriteAllText(folder / "content/config/endpoints/version", version);
    // The installed game checks signatures with this half. A test that later changes the key signs
    // with one that the installation does not know.
    File::WriteAllText(folder / "content/config/updates/config.yml", "publicKey: " + key.PublicHalf());
  }

  // Signs the current state of info with the current key. A change to either has no effect on the
  // server's answer until this is called again.
  void PublishSigned() {
    info.Signature = key.Sign(info.SignedText());
    server.Answer("/linux", test::HttpAnswer::Text("version: " + info.Version + "\npackageUrl: " + info.PackageUrl +
                                                   "\nexecutableName: game\npackageDigest: " + info.PackageDigest +
                                                   "\nsignature: " + info.Signature));
  }

  std::vector<std::string> History() const {
    return File::Exists(sandbox / "history") ? File::ReadAllLines(sandbox / "history") : std::vector<std::string>();
  }
  /// Starts the game, and waits until a process has recorded `last`. Returns all new lines, without the ids of the
  /// processes.
  std::vector<std::string> PlayUntil(const std::string& last, const std::vector<std::string>& arguments = {}) {
    // Counted before the start, so lines of earlier starts are left out of the result.
    told = History().size();
    ProcessControl::StartProcess(install / "game", arguments);
    return Await(last);
  }
  // Looks up to 1500 times with pauses of 10 ms, so for at least 15 seconds before it gives up. It
  // then returns what has been recorded so far, and the caller's comparison shows how far the game
  // came.
  std::vector<std::string> Await(const std::string& last) {
    std::vector<std::string> lines;
    for (int i = 0; i < 1500; ++i) {
      // An ended child keeps its process id until it is collected, so an updater waiting for that
      // id could still take it for running.
      while (waitpid(-1, nullptr, WNOHANG) > 0) {
      }
      lines = History();
      lines.erase(lines.begin(), lines.begin() + static_cast<std::ptrdiff_t>(told));
      // Removes the id and the space: "4711 plays 1.1" becomes "plays 1.1".
      for (std::string& line : lines) line.erase(0, line.find(' ') + 1);
      if (!lines.empty() && lines.back() == last) break;
      std::this_thread::sleep_for(std::chrono::milliseconds(10));
    }
    return lines;
  }
  // Maps the relative path of each installed file to its digest, so two calls can be compared. The
  // lock and the status file are left out because starting and updating the game write them even
  // when the installation itself stays the same.
  std::map<std::string, std::string> Tree() const {
    std::map<std::string, std::string> files;
    for (const Path& file : Directory::Files(install, "*", true)) {
      if (file.filename() == "game.lock" || file.filename() == "update-status.xml") continue;
      files[file.lexically_relative(install)] = Sha256(File::ReadAllBytes(file));
    }
    return files;
  }
  std::size_t told = 0;  // number of lines from earlier starts
  Path sandbox, install;
  test::SigningKey key;
  test::HttpServer server;
  BuildInfo info;
  Runtime runtime;
};

}  // namespace

int main(int argc, char** argv) {
  // Decided before GoogleTest sees the arguments, which belong to the game in such a process.
  if (std::getenv(SandboxVariable)) return RunGame(argc, argv);
  testing::InitGoogleTest(&argc, argv);
  return RUN_ALL_TESTS();
}

TEST_F(UpdateProcessTest, UpdateReplacesTheOldVersionAndStartsTheGame) {
  PublishSigned();
  // The installed game unpacks the package and starts the copy in it; that copy replaces the files
  // and starts the installed game again.
  EXPECT_THAT(PlayUntil("plays 1.2 after an update"),
              ElementsAre("starts in install", "starts in update", "starts in install", "plays 1.2 after an update"));
  auto files = Tree();
  for (const Path& file : Directory::Files(sandbox / "new", "*", true)) {
    // A file missing from the installation gives an empty digest here, so it fails like a wrong
    // one.
    EXPECT_EQ(files[file.lexically_relative(sandbox / "new")], Sha256(File::ReadAllBytes(file))) << file;
  }
  EXPECT_THAT(File::ReadAllText(install / "update-status.xml"), HasSubstr("<Success>true</Success>"));
  // No backup copies of replaced files may remain.
  for (auto& [name, _] : files) EXPECT_THAT(name, Not(HasSubstr("before-update")));
}

namespace {

/// Releases versions with the release tool, as a developer does.
struct ReleaseToolTest : UpdateProcessTest {
  ReleaseToolTest() {
    namespace fs = std::filesystem;
    const Path tests = fs::read_symlink("/proc/self/exe").parent_path();
    fs::rename(build / "content", content);  // as in a build folder, which has links to the content
    fs::rename(build / "game_Data/StreamingAssets", content / "StreamingAssets");
    fs::create_directory_symlink(content, build / "content");
    fs::create_directory_symlink(content / "StreamingAssets", build / "game_Data/StreamingAssets");
    fs::create_symlink(tests / "practice_server", build / "practice_server");
    Directory::Create(content / "bundles/maps");
    // Not part of the package: the first release test checks that an updated game has no such
    // folder.
    File::WriteAllText(content / "bundles/maps/large", "is downloaded");
    File::WriteAllText(sandbox / "key.pem", key.Pem());
    server.Serve("/released", released);
    // Resolving the links of the content folder leads to the place where it really lies, and the
    // tool is found relative to that.
    tool = fs::canonical(tests / "content").parent_path() / "tools/release";
  }

  /// Returns whether the tool has made a release.
  bool Release(const std::string& version) {
    const Path endpoints = content / "config/endpoints";
    // Needs the old version from the version file, so it comes before that file is overwritten.
    // With 1.2 installed there, "tag: 1.2@test" becomes "tag: 1.3@test"; the ending is kept.
    File::WriteAllText(endpoints / "config.yml",
                       ReplaceAll(File::ReadAllText(endpoints / "config.yml"),
                                  "tag: " + File::ReadAllText(endpoints / "version"), "tag: " + version));
    File::WriteAllText(endpoints / "version", version);
    // The exit status is 0 only if the tool succeeded. Its output is appended to a log, which
    // tests print or search.
    return std::system(FormatText("'{0}' '{1}/key.pem' '{2}' {3} '{4}' >>'{1}/release.log' 2>&1", tool.string(),
                                  sandbox.string(), released.string(), server.Url("/released"), build.string())
                           .c_str()) == 0;
  }
  // The parameter is the name of a file in the release folder and hides the fixture's member of
  // the same name. The game receives exactly what the tool wrote.
  std::vector<std::string> PlayAfterPublishing(const std::string& info, const std::string& last) {
    server.Answer("/linux", test::HttpAnswer::Text(File::ReadAllText(released / info)));
    return PlayUntil(last);
  }

  // Initialised after the base class has chosen the sandbox and before the constructor body, which
  // uses these paths.
  const Path build = sandbox / "new", content = sandbox / "content", released = sandbox / "released";
  Path tool;
};

}  // namespace

TEST_F(ReleaseToolTest, GamesFollowAReleaseAndItsWithdrawal) {
  ASSERT_TRUE(Release("1.2")) << File::ReadAllText(sandbox / "release.log");
  EXPECT_THAT(PlayAfterPublishing("build-info.yml", "plays 1.2 after an update"),
              ElementsAre("starts in install", "starts in update", "starts in install", "plays 1.2 after an update"));
  EXPECT_FALSE(Directory::Exists(install / "content/bundles"));

  ASSERT_TRUE(Release("1.3"));
  EXPECT_EQ(PlayAfterPublishing("build-info.yml", "plays 1.3 after an update").size(), 4u);
  // An older version is installed in the same way, in four lines, so withdrawing 1.3 means
  // publishing the information of 1.2 again.
  EXPECT_EQ(PlayAfterPublishing("build-info-1.2.yml", "plays 1.2 after an update").size(), 4u);
}

TEST_F(ReleaseToolTest, SymbolsOfAReleaseTellWhereItCrashed) {
  ASSERT_TRUE(Release("1.2")) << File::ReadAllText(sandbox / "release.log");
  // The mangled name stands for RunGame(int, char**) in the unnamed namespace, at offset 0x10.
  // Renaming that function, changing its parameters or moving it out of the namespace requires a
  // change here.
  File::WriteAllText(sandbox / "error.log", "install/game(_ZN12_GLOBAL__N_17RunGameEiPPc+0x10)[0x55a42fda4a26]\n");
  std::system(FormatText("'{0}/read_crash' '{1}/symbols-1.2' <'{2}/error.log' >'{2}/lines'",
                         tool.parent_path().string(), released.string(), sandbox.string())
                  .c_str());
  // Compares the file but no line number, so edits to this file do not break the test.
  EXPECT_THAT(File::ReadAllText(sandbox / "lines"), HasSubstr("launcher/update_process_test.cpp:"));
}

TEST_F(ReleaseToolTest, ToolRefusesUsedVersionsAndGamesThatCannotStart) {
  ASSERT_TRUE(Release("1.2")) << File::ReadAllText(sandbox / "release.log");
  // Digests of everything released so far, to show that a refused release leaves no trace.
  const auto files = [this] {
    std::map<std::string, std::string> digests;
    for (const Path& file : Directory::Files(released, "*", true))
      digests[file.lexically_relative(released)] = Sha256(File::ReadAllBytes(file));
    return digests;
  };
  const auto before = files();
  // Makes the content differ from the published 1.2, so a second release under that version would
  // change what players already have.
  File::AppendText(content / "config/new", "changed");
  EXPECT_FALSE(Release("1.2"));
  EXPECT_EQ(files(), before);

  Directory::Create(content / "config/damaged");
  // The quote is not closed, so the game cannot read its configuration. Version 1.3 is still
  // unused, so the refusal can only come from the trial start.
  File::WriteAllText(content / "config/damaged/config.yml", "text: \"no end");
  EXPECT_FALSE(Release("1.3"));
  EXPECT_EQ(files(), before);
  EXPECT_THAT(File::ReadAllText(sandbox / "release.log"), HasSubstr("No release: the packed game fails"));
}

TEST_F(UpdateProcessTest, UpdateIsUndoneWhenAFileCannotBeReplaced) {
  PublishSigned();
  // A folder with something in it stands where the package has a file, so the copying is retried
  // until the updater gives up.
  Directory::Create(install / "content/config/new/in the way");
  // A file blocks the usual folder for unpacking, which is why the copy is expected to start in
  // "update-2".
  File::WriteAllText(sandbox / "temporary/update", "cannot be emptied like a folder");
  const auto before = Tree();
  EXPECT_THAT(PlayUntil("shows an error 1.1 after an update"),
              ElementsAre("starts in install", "starts in update-2", "has tried for 20 seconds", "starts in install",
                          "shows an error 1.1 after an update"));
  // Files that had already been replaced are back, and added ones are gone.
  EXPECT_EQ(Tree(), before);
  EXPECT_THAT(File::ReadAllText(install / "update-status.xml"), HasSubstr("<Success>false</Success>"));
  EXPECT_THAT(PlayUntil("plays 1.1", {"-no-self-update"}), ElementsAre("starts in install", "plays 1.1"));
}

TEST_F(UpdateProcessTest, OnlyASignedPackageIsUnpacked) {
  const auto before = Tree();
  const std::string digest = info.PackageDigest;
  // Keeps the key that the installation knows, since the loop replaces the fixture's key.
  const test::SigningKey maker = key;
  // Fault 0 signs a wrong digest with the right key, fault 1 signs the right digest with a foreign
  // key, and fault 2 signs correctly but has no package to deliver. The other values are reset in
  // each round.
  for (int fault = 0; fault < 3; ++fault) {
    info.PackageDigest = fault == 0 ? Sha256({}) : digest;
    key = fault == 1 ? test::SigningKey() : maker;
    if (fault == 2) server.Answer("/package", test::HttpAnswer::Error(404, "Not Found"));
    PublishSigned();
    EXPECT_THAT(PlayUntil("shows an error 1.1"), ElementsAre("starts in install", "shows an error 1.1"));
    EXPECT_FALSE(Directory::Exists(sandbox / "temporary/update"));
    EXPECT_EQ(Tree(), before);
  }
}

TEST_F(UpdateProcessTest, IncompletePackageIsNotInstalled) {
  auto bytesOf = [&](const char* archive) {
    const auto bytes = File::ReadAllBytes(sandbox / archive);
    return std::string(bytes.begin(), bytes.end());
  };
  // Packs the content folder alone, so the archive has no program at its top.
  ArchiveUtil::Pack(sandbox / "new/content", sandbox / "no program.tar.gz", ArchiveCompression::Gzip);
  // Stands for a program that cannot be loaded. The intact package was packed by the constructor
  // and is not affected.
  File::WriteAllText(sandbox / "new/game", "#!/bin/sh\necho cannot load a shared library\nexit 127");
  ArchiveUtil::Pack(sandbox / "new", sandbox / "no library.tar.gz", ArchiveCompression::Gzip);
  const std::string whole = bytesOf("package.tar.gz");
  // The first answer breaks off, and the server does not support ranges, so the rest cannot be
  // fetched separately.
  const std::pair<const char*, test::HttpAnswer> faults[] = {
      {"the line breaks", {.Body = whole, .KnowsRanges = false, .CutAfter = 1000}},
      {"its maker has signed half an archive", {.Body = whole.substr(0, whole.size() / 2)}},
      {"the program is missing", {.Body = bytesOf("no program.tar.gz")}},
      {"the program ends at once", {.Body = bytesOf("no library.tar.gz")}}};
  const auto before = Tree();
  for (const auto& [fault, package] : faults) {
    SCOPED_TRACE(fault);
    server.Answer("/package", package);
    // The digest is taken from the body of the answer and then signed, so signature and digest
    // agree with each other. The refusal must come from the broken transfer or from what the
    // archive contains.
    info.PackageDigest = Sha256(BytesOf(package.Body));
    PublishSigned();
    EXPECT_THAT(PlayUntil("shows an error 1.1"), ElementsAre("starts in install", "shows an error 1.1"));
    EXPECT_EQ(Tree(), before);
  }
  EXPECT_THAT(PlayUntil("plays 1.1", {"-no-self-update"}), ElementsAre("starts in install", "plays 1.1"));
}

TEST_F(UpdateProcessTest, UpdateIsNotDownloadedForAReadOnlyFolder) {
  PublishSigned();
  // The builds of the fixture have no error texts. They are copied so that the message can name
  // the folder.
  const Path texts = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "content/config/errors";
  std::filesystem::copy(texts, install / "content/config/errors", std::filesystem::copy_options::recursive);
  // mkdtemp creates a folder for its owner alone. The game gives up root rights in this test and
  // still has to write its history and temporary files, so only the installation stays read-only.
  for (const Path& folder : {sandbox, sandbox / "temporary"}) chmod(folder.c_str(), 0777);
  chmod(install.c_str(), 0555);
  setenv("HAS_NO_RIGHTS", "yes", 1);
  const std::string error = "shows an error 1.1";
  EXPECT_THAT(PlayUntil(error), ElementsAre("starts in install", error));
  EXPECT_THAT(File::ReadAllText(sandbox / "message"), HasSubstr(install.string()));
  // The folder has to be checked before the download, not when the files are copied.
  for (const HttpRequest& request : server.Requests()) EXPECT_NE(request.Target, "/package");
}

TEST_F(UpdateProcessTest, InterruptedUpdateIsUndoneAtTheNextStart) {
  PublishSigned();
  const auto before = Tree();
  // The obstacle forces a retry while files are being copied, and at the first retry the process
  // kills itself. The installation is then left half replaced.
  Directory::Create(install / "content/config/new/in the way");
  setenv("DIES_WHILE_COPYING", "yes", 1);
  PlayUntil("dies");
  EXPECT_TRUE(File::Exists(install / "content/config/added"));
  EXPECT_EQ(Tree()["game"], before.at("game"));  // the program is copied last
  // Otherwise the following starts would inherit it and die as well.
  unsetenv("DIES_WHILE_COPYING");
  // The first start puts the old files back and starts the game again, even though updates are
  // switched off; the second one plays.
  EXPECT_THAT(PlayUntil("plays 1.1", {"-no-self-update"}),
              ElementsAre("starts in install", "starts in install", "plays 1.1"));
  EXPECT_EQ(Tree(), before);
  Directory::DeleteTree(install / "content/config/new");
  EXPECT_EQ(PlayUntil("plays 1.2 after an update").size(), 4u);
}

TEST_F(UpdateProcessTest, SecondStartExplainsWhyItEnds) {
  // The published version equals the installed one, so the launcher goes straight to the game.
  info.Version = "1.1";
  PublishSigned();
  // Keeps the first game running after it has reached its scene. The destructor ends it later.
  setenv("PLAYS_ON", "yes", 1);
  PlayUntil("plays 1.1");
  // Await compares whole lines, so this text has to match the game's message exactly.
  std::string line = "The game in " + install.string() +
                     " is already running or being updated. This second start ends here. "
                     "For a second player: ./run --second";
  EXPECT_THAT(PlayUntil(line), ElementsAre("starts in install", line));
}
