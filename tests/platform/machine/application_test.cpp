/*
 * Checks how a game meets the system around it: the addresses and files it opens, quitting, the
 * console log and the folders of a run. Each test builds a Runtime, calls the static functions of
 * Application or runs frames, and then compares what OpenedAddresses, RefusedAddresses,
 * QuitRequests and LogLines have recorded, or what is on the disk. Two tests let a component quit
 * from Update, to see what still runs after it.
 */
#include "platform/machine/application.h"

#include <gtest/gtest.h>

#include <thread>

#include "platform/core/testing.h"
#include "platform/machine/console_log.h"
#include "platform/machine/files.h"
#include "platform/machine/testing.h"
#include "platform/runtime/runtime.h"
#include "support/expected_errors.h"

using namespace platform;

TEST(Application, OpensWebAddressesOnly) {
  Runtime runtime;
  const std::vector<std::string> good = {"https://game.example/shop?id=1", "HTTP://game.example"};
  const std::vector<std::string> bad = {"file:///etc/passwd", "game.example", "https://", "https:///x", "",
                                        "steam://run/1",      "https://a b",  "http",     "https://a\n"};
  for (auto& address : good) Application::OpenURL(address);
  for (auto& address : bad) Application::OpenURL(address);
  EXPECT_EQ(OpenedAddresses(), good);
  EXPECT_EQ(RefusedAddresses(), bad);
  EXPECT_EQ(LogLines().back().Type, LogType::Warning);
  for (const LogLine& line : LogLines())
    EXPECT_EQ(line.Text.find("id=1"), line.Text.npos) << "the query can be a secret, so the log must not have it";
}

TEST(Application, OpensExistingFiles) {
  Runtime runtime;
  // A leading dash could pass for an option and the space could split the name, if the path
  // reached a command line as plain text.
  const auto picture = Application::TemporaryPath() / "-a b.png";
  Application::OpenOwnFile(picture);
  EXPECT_TRUE(OpenedAddresses().empty()) << "the file does not exist yet";
  EXPECT_EQ(LogLines().back().Type, LogType::Warning);
  File::WriteAllText(picture, "picture");
  Application::OpenOwnFile(std::filesystem::relative(picture));
  ASSERT_EQ(OpenedAddresses().size(), 1);
  EXPECT_TRUE(std::filesystem::path(OpenedAddresses()[0]).is_absolute());
  EXPECT_TRUE(std::filesystem::equivalent(OpenedAddresses()[0], picture));
}

TEST(Application, QuitsAfterTheFrame) {
  // Declared before the runtime, so that it outlives the component and the listener that write to
  // it.
  std::vector<std::string> calls;
  struct Leaver : Behaviour {
    void Update() override { Application::Quit(3); }
    void LateUpdate() override { Calls->push_back("late"); }
    void OnApplicationQuit() override { Calls->push_back("quit"); }
    void OnDestroy() override { Calls->push_back("destroyed"); }
    std::vector<std::string>* Calls;
  };
  Runtime runtime;
  GameObject::Create("Leaver", [&](GameObject& o) { o.AddComponent<Leaver>()->Calls = &calls; });
  Application::Quitting().AddListener([&] {
    calls.push_back("quitting");
    // The second call must not start quitting again, and the exception must not keep the objects
    // from being destroyed.
    Application::Quit();
    throw InvalidOperationError("of a listener");
  });
  EXPECT_FALSE(runtime.Frame(0.1f));
  EXPECT_EQ(calls, (std::vector<std::string>{"late", "quit", "quitting", "destroyed"}));
  EXPECT_FALSE(runtime.Frame(0.1f));
  EXPECT_EQ(QuitRequests(), 2);
  test::ExpectErrors(1);
}

TEST(Application, RunsUntilQuitAndWritesALog) {
  struct Counter : Behaviour {
    void Update() override {
      Debug::LogWarning("frame " + std::to_string(++Frames));
      if (Frames == 5) std::this_thread::sleep_for(std::chrono::milliseconds(40));
      if (Frames == 10) Application::Quit(4);
    }
    int Frames = 0;
  };
  Runtime runtime({.Arguments = {"game", "--fast"}});
  EXPECT_EQ(Application::Arguments().at(1), "--fast");
  Application::SetTargetFrameRate(1000);  // ignored while vertical sync is on
  ScreenData().Displays[0].RefreshRate = 200;
  GameObject::Create("Counter")->AddComponent<Counter>();
  File::WriteAllText(Application::ConsoleLogPath(), "of an earlier run");
  Debug::Log("before");
  auto start = std::chrono::steady_clock::now();
  EXPECT_EQ(runtime.Run(), 4);
  auto seconds = std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
  // Nine frames of 5 ms at 200 Hz and one of 40 ms make 85 ms. If the frames after the late one
  // caught up, the run would end after about 4 * 5 + 40 = 60 ms.
  EXPECT_GE(seconds, 0.084) << "the frames after the late one are not shorter than 5 ms";
  auto lines = File::ReadAllLines(Application::ConsoleLogPath());
  // These are "before" and one line for each of ten frames; the text of the earlier run is gone.
  ASSERT_EQ(lines.size(), 11);
  EXPECT_EQ(lines[0], "before");
  EXPECT_EQ(lines[10], "Warning: frame 10");

  // While this stream is open, a second log for the same path must append to the file instead of
  // emptying it.
  FileStream running = File::Open(Application::ConsoleLogPath(), FileMode::Create);
  running.Write("the game that runs keeps its lines\n");
  ConsoleLog second(Application::ConsoleLogPath());
  Debug::Log("second");
  lines = File::ReadAllLines(Application::ConsoleLogPath());
  EXPECT_EQ(lines.front(), "the game that runs keeps its lines");
  EXPECT_EQ(lines.back(), "second");
}

TEST(Application, AnUnwritableLogIsNotAnError) {
  Runtime runtime;
  // A folder in the place of the file makes it impossible to open the log for writing.
  Directory::Create(Application::ConsoleLogPath());
  ConsoleLog log(Application::ConsoleLogPath());
  ASSERT_EQ(LogLines().size(), 1u);
  EXPECT_EQ(LogLines()[0].Type, LogType::Warning);
}

TEST(Application, EachRunHasItsOwnFolders) {
  std::filesystem::path first;
  {
    // The end of this block destroys the runtime, and its temporary folder must go with it
    // although a file is still inside.
    Runtime runtime;
    first = Application::TemporaryPath();
    File::WriteAllText(first / "a", "a");
    EXPECT_EQ(Application::DataPath().filename(), Application::ProductName() + "_Data");
  }
  EXPECT_FALSE(Directory::Exists(first));
  Runtime runtime({.DataFolder = "content"});
  EXPECT_EQ(Application::StreamingAssetsPath(), std::filesystem::absolute("content/StreamingAssets"));
  EXPECT_NE(Application::TemporaryPath(), first);
}
