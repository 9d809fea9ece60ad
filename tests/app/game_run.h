#pragma once

#include <gtest/gtest.h>

#include <algorithm>

#include "app/autopilot/self_sign_in.h"
#include "app/launcher/launcher_scene.h"
#include "framework/engine/iengine.h"
#include "menus/home/intro_video.h"
#include "model/options/game_settings.h"
#include "model/session.h"
#include "net/protocol/value_codecs.h"
#include "platform/core/run_state.h"
#include "platform/machine/application.h"
#include "platform/machine/preferences.h"
#include "platform/machine/testing.h"
#include "platform/runtime/runtime.h"
#include "platform/ui/rect_transform.h"
#include "platform/ui/testing.h"
#include "platform/ui/text.h"
#include "practice/practice_server.h"
#include "practice/practice_sign_in.h"
#include "practice/practice_web.h"
#include "services/boot/engine_state.h"
#include "services/scene/scene_names.h"
#include "support/screen_check.h"

namespace test {

class GameRun;

/// The practice server, and the web server with the game's downloads. The test controls their time.
struct PracticeMachine {
  static std::filesystem::path Content() {
    return std::filesystem::read_symlink("/proc/self/exe").parent_path() / "content";
  }
  game::PracticeServer Server;
  game::PracticeWeb Web{Content(), Server.Port()};
  double Now = 0;

  void Frame(float seconds);            // runs a frame of every game on this machine, and then the server
  bool IsConnected();                   // whether all games are
  std::vector<GameRun*> Games = {};     // they always run together, so that no game is ahead of the others
  platform::RunState* State = nullptr;  // null if the server shares its static state with the only game
};

struct ServerState {
  platform::RunState& Before = platform::RunState::Current();
  platform::RunState Statics;
  ServerState() {
    Statics.Enter();
    game::ServiceRegistry::Instance().Register<game::IServerClock>(std::make_shared<game::OwnClock>());
  }
};

/// A practice server for several games. Like the server's program, it shares no static state with a game.
class SharedMachine : ServerState, public PracticeMachine {
 public:
  SharedMachine() {
    State = &Statics;
    Before.Enter();
  }
  ~SharedMachine() { Enter(); }
  void Enter() { Statics.Enter(); }  // call it before you use the server directly
};

/// Runs the whole game from its first scene, in a temporary installation. Static functions, such as `Shown`, mean the
/// game that was entered last: the only one, or the one whose member function was called last.
class GameRun {
 public:
  explicit GameRun(PracticeMachine& machine)
      : machine(machine), runtime({.Arguments = {"game", platform::FormatText("-endpoint={0}", machine.Web.Port())}}) {
    namespace fs = std::filesystem;
    const fs::path data = platform::Application::DataPath(), content = data.parent_path() / "content";
    fs::create_directories(data);
    fs::create_directories(content / "crashes");
    fs::create_directory_symlink(PracticeMachine::Content() / "StreamingAssets", data / "StreamingAssets");
    for (const char* shared : {"config", "catalogue.json"}) {
      fs::create_symlink(PracticeMachine::Content() / shared, content / shared);
    }
    platform::PlayerPrefs::SetInt(game::SettingsKeys::ResolutionConfirmedKey, 1);  // prevents a small window
    platform::PlayerPrefs::SetInt(game::IntroVideoPanel::SeenKey, 1);
    game::PracticeAccess::SignsInByItself() = true;
    platform::SceneManager::LoadScene(game::LauncherScene);
    machine.Games.push_back(this);
  }

  ~GameRun() {
    Enter();
    if (!hasQuit) {
      Run(0.7f);
      LookBefore("end");
    }
    EXPECT_EQ(*game::FloatCodec::DecodedNonFinite, 0) << "the server has sent infinite numbers, which the game ignores";
    platform::Application::Quit();
    runtime.Frame(0.01f);
    std::erase(machine.Games, this);
  }
  GameRun(const GameRun&) = delete;

  /// Makes this game the current one: `second.Enter().TextOf("Home/Name")`.
  GameRun& Enter() {
    runtime.Enter();
    return *this;
  }
  void Frame(float seconds = 1 / 60.0f) {
    machine.Frame(seconds);
    Enter();
  }
  bool HasQuit() const { return hasQuit; }
  /// Runs frames until the condition is true. Frames take no real time, except while the game connects.
  bool Until(const std::function<bool()>& condition, int frames = 3000) {
    Enter();
    for (int i = 0; i < frames; ++i) {
      if (condition()) return true;
      Frame();
      if (!machine.IsConnected()) usleep(500);
    }
    return condition();
  }
  /// Like `Until`, but throws if the condition stays false. For benchmarks, which cannot continue then.
  void Await(const std::function<bool()>& condition, int frames = 3000) {
    if (!Until(condition, frames)) throw platform::InvalidOperationError("the condition was not met in time");
  }
  static bool IsConnected() { return game::EngineState::IsRunning() && !game::IEngine::Select<SessionNode>().empty(); }
  platform::Runtime& Runtime() { return runtime; }

  /// Returns the active object whose path ends with `path`, such as "Store/Buy". Returns null if there is none.
  static platform::Ref<platform::GameObject> Shown(std::string_view path) {
    for (const auto& transform : platform::Object::FindObjectsOfType<platform::RectTransform>()) {
      std::string whole;
      for (platform::Ref<platform::Transform> at = transform; at; at = at->Parent()) whole = "/" + at->Name() + whole;
      if (whole.ends_with("/" + std::string(path))) return transform->GetGameObject();
    }
    return nullptr;
  }
  static std::string TextOf(std::string_view path) {
    auto object = Shown(path);
    return object ? object->GetComponentInChildren<platform::Text>()->Content() : "(not shown)";
  }
  /// Checks the screen for faults that players would notice, in a large and in a small window.
  void Look(std::string_view name, float seconds = 0.3f) {
    Frame();  // handles earlier clicks before the window changes
    for (auto [width, height] : {std::pair{1920, 1080}, {1280, 720}}) {
      platform::Resize(width, height);
      Run(seconds);
      CheckScreen(platform::FormatText("{0}-{1}", name, width), [&] { Frame(); });
    }
  }
  /// Waits until the object is visible, checks the whole screen, and clicks the object with the mouse.
  void Click(std::string_view path) {
    if (!Until([&] { return Shown(path) != nullptr; }, 300)) throw platform::KeyNotFoundError(std::string(path));
    LookBefore(path);
    platform::Click(Shown(path));
    Run(0.1f);
  }
  void Run(float seconds) {
    for (; seconds > 0; seconds -= 1 / 60.0f) Frame();
  }

 private:
  friend struct PracticeMachine;
  struct SessionNode : game::Node {
    game::Has<game::SessionComponent> Session;
  };
  void LookBefore(std::string_view step) {
    const auto* test = testing::UnitTest::GetInstance()->current_test_info();
    if (!test) return;  // null in a benchmark
    Look(platform::FormatText("{0}.{1}-{2:00}-{3}", test->test_suite_name(), test->name(), ++steps,
                              platform::ReplaceAll(step, "/", "_")));
  }

  PracticeMachine& machine;
  platform::Runtime runtime;
  bool hasQuit = false;
  int steps = 0;
};

inline void PracticeMachine::Frame(float seconds) {
  bool isRunning = false;
  for (GameRun* game : Games) {
    game->hasQuit = !game->runtime.Frame(seconds);
    isRunning |= !game->hasQuit;
  }
  if (!isRunning) return;
  if (State) State->Enter();
  Server.Poll(Now += seconds);  // the server uses the games' time
}

inline bool PracticeMachine::IsConnected() {
  platform::RunState& before = platform::RunState::Current();
  platform::ScopeExit back([&] { before.Enter(); });
  return std::ranges::all_of(Games, [](GameRun* game) { return game->hasQuit || game->Enter().IsConnected(); });
}

}  // namespace test
