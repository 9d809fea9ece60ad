#pragma once

#include <sys/prctl.h>

#include <csignal>

#include "app/game_run.h"
#include "platform/core/testing.h"
#include "support/child_process.h"

namespace test {

/// Runs a whole game in a process of its own, which the test can end like a crash. The test decides when a frame runs.
/// Create all games before a Runtime or a server exists: their processes are copies of this one, so that they can call
/// the test's functions.
class GameProcess {
 public:
  GameProcess() : lines(), process([this](const auto& ready) { ready(), Serve(); }) {
    close(lines.In[0]);
    close(lines.Out[1]);
  }
  ~GameProcess() { End(); }
  GameProcess(const GameProcess&) = delete;

  /// Calls a function without captures in the game's process: `first.Is([] { return GameRun::Shown("Login") != nullptr;
  /// })`.
  bool Is(bool (*question)()) { return Ask(&AnswerBool, question) == "yes"; }
  std::string Read(std::string (*question)()) { return Ask(&AnswerText, question); }
  void Do(void (*action)()) { Ask(&Act, action); }

  void Start(int webPort) {
    Send({.Kind = Order::Start, .Port = webPort});
    isRunning = true;
    folder = Await();
  }
  /// `EndFrame` waits for the end of the frame, and returns whether the game is connected.
  void BeginFrame(float seconds) { Send({.Kind = Order::Frame, .Seconds = seconds}); }
  bool EndFrame() { return Await() == "yes"; }
  bool IsRunning() const { return isRunning; }

  void Kill() {
    isRunning = false;
    process.Kill();
    std::filesystem::remove_all(folder);
  }
  /// Ends the game as a player does. Expects that it has logged no error.
  void End() {
    if (!std::exchange(isRunning, false)) return;
    Send({.Kind = Order::End});
    EXPECT_TRUE(process.Finish()) << "the game has logged errors, or crashed";
  }

 private:
  struct Order {
    enum { Start, Frame, Call, End } Kind;
    int Port = 0;
    float Seconds = 0;
    std::string (*Answer)(void (*)()) = nullptr;
    void (*Function)() = nullptr;
  };
  struct Pipes {
    int In[2], Out[2];
    Pipes() {
      if (pipe(In) < 0 || pipe(Out) < 0) throw platform::InvalidOperationError("no further pipe can be opened");
    }
    ~Pipes() { close(In[1]), close(Out[0]); }
  };

  static std::string AnswerBool(void (*question)()) { return reinterpret_cast<bool (*)()>(question)() ? "yes" : "no"; }
  static std::string AnswerText(void (*question)()) { return reinterpret_cast<std::string (*)()>(question)(); }
  static std::string Act(void (*action)()) { return action(), ""; }
  template <class Result>
  std::string Ask(std::string (*answer)(void (*)()), Result (*function)()) {
    Send({.Kind = Order::Call, .Answer = answer, .Function = reinterpret_cast<void (*)()>(function)});
    return Await();
  }

  void Send(const Order& order) { WriteAll(lines.In[1], &order, sizeof order); }
  std::string Await() {
    std::size_t length = 0;
    ReadAll(lines.Out[0], &length, sizeof length);
    std::string text(length, ' ');
    ReadAll(lines.Out[0], text.data(), length);
    return text;
  }
  static void WriteAll(int line, const void* data, std::size_t size) {
    if (write(line, data, size) != static_cast<ssize_t>(size)) throw platform::IoError("the other process has ended");
  }
  static void ReadAll(int line, void* data, std::size_t size) {
    for (auto* at = static_cast<char*>(data); size > 0;) {
      const ssize_t count = read(line, at, size);
      if (count <= 0) throw platform::IoError("the other process has ended");
      at += count, size -= count;
    }
  }

  /// The game, in a temporary installation.
  struct Game {
    explicit Game(int webPort) : Runtime({.Arguments = {"game", platform::FormatText("-endpoint={0}", webPort)}}) {
      namespace fs = std::filesystem;
      const fs::path data = platform::Application::DataPath(), content = data.parent_path() / "content";
      fs::create_directories(data);
      fs::create_directories(content / "crashes");
      fs::create_directory_symlink(PracticeMachine::Content() / "StreamingAssets", data / "StreamingAssets");
      for (const char* shared : {"config", "catalogue.json"})
        fs::create_symlink(PracticeMachine::Content() / shared, content / shared);
      platform::PlayerPrefs::SetInt(game::SettingsKeys::ResolutionConfirmedKey, 1);  // prevents a small window
      game::PracticeAccess::SignsInByItself() = true;
      platform::SceneManager::LoadScene(game::LauncherScene);
    }
    ~Game() {
      platform::Application::Quit();
      Runtime.Frame(0.01f);
    }
    platform::Runtime Runtime;
  };

  /// The code of the game's process.
  void Serve() {
    prctl(PR_SET_PDEATHSIG, SIGKILL);
    close(lines.In[1]);
    close(lines.Out[0]);
    std::optional<Game> game;
    for (Order order; ReadAll(lines.In[0], &order, sizeof order), order.Kind != Order::End;) {
      std::string answer;
      if (order.Kind == Order::Start) {
        game.emplace(order.Port);
        answer = platform::Application::DataPath().parent_path().parent_path().string();  // deleted after a crash
      }
      if (order.Kind == Order::Call) answer = order.Answer(order.Function);
      if (order.Kind == Order::Frame) {
        game->Runtime.Frame(order.Seconds);
        answer = GameRun::IsConnected() ? "yes" : "no";
      }
      const std::size_t length = answer.size();
      WriteAll(lines.Out[1], &length, sizeof length);
      WriteAll(lines.Out[1], answer.data(), length);
    }
    game.reset();
    const std::vector<std::string> errors = platform::TakeLoggedErrors();
    for (const std::string& error : errors) std::fprintf(stderr, "error in a game: %s\n", error.c_str());
    if (!errors.empty()) throw platform::InvalidOperationError("the game has logged errors");
  }

  Pipes lines;
  std::string folder;  // temporary files of the game
  bool isRunning = false;
  ChildProcess process;
};

}  // namespace test
