#include <gtest/gtest.h>

#include <deque>
#include <random>

#include "account/current_user.h"
#include "account/error_reporter.h"
#include "app/game_run.h"
#include "app/practice/practice_player.h"
#include "platform/core/testing.h"
#include "platform/machine/testing.h"
#include "platform/ui/selectable.h"
#include "services/boot/engine_access.h"

namespace test {

using namespace game;

namespace {

constexpr std::size_t Remembered = 25;  // actions that a failure lists
constexpr EntityId FirstMode = 600;     // from here on stand maps, modes and searches

std::string PathOf(const GameObject& object) {
  std::string path = object.Name();
  for (Ref<Transform> at = object.GetTransform()->Parent(); at; at = at->Parent()) path = at->Name() + "/" + path;
  return path;
}

/// A person who does anything to the game, and a server that takes anything away and gives it back meanwhile.
/// The same seed does the same.
class RandomPlayer {
 public:
  RandomPlayer(GameRun& game, PracticeServer& server, std::mt19937& numbers);

  void Act();  // one thing, and the frames that it takes
  std::string LastActions() const;

 private:
  struct Action {
    int Weight;
    void (RandomPlayer::*Do)();
  };
  struct Withdrawn {
    EntityId Id;
    std::string Name;
    std::vector<ComponentPointer> Components;
  };

  void ClickControl();
  void ClickAnywhere();
  void DragControl();
  void DragAnywhere();
  void ScrollWheel();
  void TypeText();
  void PressKey();
  void HoldKeys();
  void SwitchWindow();
  void ResizeWindow();
  void SearchBattle();
  void LeaveBattle();
  void SignInOrOut();
  void JustWait();
  void WithdrawSomething();
  void GiveBack();

  int Below(int limit) { return static_cast<int>(numbers() % static_cast<unsigned>(limit)); }
  template <class List>
  auto& OneOf(List& list) {
    return list[Below(static_cast<int>(std::size(list)))];
  }
  Vector2 Place();
  Ref<GameObject> Control();  // any that shows, or none
  void Note(std::string action);
  void PressIfShown(std::string_view path);

  GameRun& game;
  PracticeServer& server;
  std::mt19937& numbers;
  std::deque<std::string> actions;
  std::vector<Withdrawn> withdrawn;
};

RandomPlayer::RandomPlayer(GameRun& game, PracticeServer& server, std::mt19937& numbers)
    : game(game), server(server), numbers(numbers) {}

void RandomPlayer::Act() {
  static constexpr Action all[] = {
      {40, &RandomPlayer::ClickControl}, {6, &RandomPlayer::ClickAnywhere}, {5, &RandomPlayer::DragControl},
      {3, &RandomPlayer::DragAnywhere},  {5, &RandomPlayer::ScrollWheel},   {5, &RandomPlayer::TypeText},
      {12, &RandomPlayer::PressKey},     {4, &RandomPlayer::HoldKeys},      {1, &RandomPlayer::SwitchWindow},
      {1, &RandomPlayer::ResizeWindow},  {2, &RandomPlayer::SearchBattle},  {1, &RandomPlayer::LeaveBattle},
      {1, &RandomPlayer::SignInOrOut},   {6, &RandomPlayer::JustWait},      {4, &RandomPlayer::WithdrawSomething},
      {4, &RandomPlayer::GiveBack}};
  int sum = 0;
  for (const Action& action : all) sum += action.Weight;
  int drawn = Below(sum);
  for (const Action& action : all) {
    if ((drawn -= action.Weight) >= 0) continue;
    (this->*action.Do)();
    break;
  }
  for (int frames = 1 + Below(12); frames > 0; --frames) game.Frame();
}

std::string RandomPlayer::LastActions() const {
  std::string list;
  for (const std::string& action : actions) list += "\n  " + action;
  return list;
}

void RandomPlayer::Note(std::string action) {
  actions.push_back(std::move(action));
  if (actions.size() > Remembered) actions.pop_front();
}

Vector2 RandomPlayer::Place() {
  return {static_cast<float>(Below(Screen::Width())), static_cast<float>(Below(Screen::Height()))};
}

Ref<GameObject> RandomPlayer::Control() {
  std::vector<Ref<GameObject>> controls;
  for (const auto& control : Object::FindObjectsOfType<Selectable>()) {
    if (control->IsInteractable()) controls.push_back(control->GetGameObject());
  }
  return controls.empty() ? Ref<GameObject>() : OneOf(controls);
}

void RandomPlayer::ClickControl() {
  const Ref<GameObject> control = Control();
  if (!control) return ClickAnywhere();
  const int count = Below(8) ? 1 : 2;
  Note(FormatText("clicks {0} {1}", PathOf(*control), count == 2 ? "twice" : ""));
  Click(control, 0, count);
}

void RandomPlayer::ClickAnywhere() {
  const Vector2 place = Place();
  const int button = Below(3);
  Note(FormatText("clicks at {0} with button {1}", place, button));
  MovePointer(place.X, place.Y);
  game.Frame();
  PressMouse(button);
  game.Frame();
  ReleaseMouse(button);
}

void RandomPlayer::DragControl() {
  const Ref<GameObject> from = Control(), to = Control();
  if (!from) return;
  Note(FormatText("drags {0} to {1}", PathOf(*from), PathOf(*to)));
  Drag(from, to);
}

void RandomPlayer::DragAnywhere() {
  const Vector2 from = Place(), to = Place();
  Note(FormatText("drags from {0} to {1}", from, to));
  MovePointer(from.X, from.Y);
  PressMouse(0);
  game.Frame();
  MovePointer(to.X, to.Y);
  for (int frame = Below(5); frame > 0; --frame) game.Frame();
  ReleaseMouse(0);
}

void RandomPlayer::ScrollWheel() {
  const int notches = Below(7) - 3;
  Note(FormatText("turns the wheel by {0}", notches));
  platform::Scroll(static_cast<float>(notches));
}

void RandomPlayer::TypeText() {
  static const std::string texts[] = {"",
                                      "a",
                                      "badger",
                                      "practice",
                                      "-1",
                                      "99999999999999999999",
                                      "0.5",
                                      "Grüße, Ωmega 🚙",
                                      "<color=red>b</b><size=9>",
                                      "{0} %s \\ ' \"; --",
                                      "/help",
                                      std::string(5000, 'x'),
                                      "   ",
                                      "line\nbreak"};
  const std::string& text = OneOf(texts);
  const bool isSent = Below(2);
  Note(FormatText("types \"{0}\"{1}", text.substr(0, 30), isSent ? " and Return" : ""));
  Type(text + (isSent ? "\r" : ""));
}

void RandomPlayer::PressKey() {
  const KeyCode key = Below(3) ? OneOf(AllOf<KeyCode>()) : KeyCode::Escape;
  if (key == KeyCode::None) return;
  Note(FormatText("presses {0}", key));
  Tap(key);
}

void RandomPlayer::HoldKeys() {
  static constexpr KeyCode keys[] = {KeyCode::W,     KeyCode::A,      KeyCode::S,      KeyCode::D,
                                     KeyCode::Space, KeyCode::Mouse0, KeyCode::Mouse1, KeyCode::LeftShift};
  const KeyCode first = OneOf(keys), second = OneOf(keys);
  const int frames = 10 + Below(60);
  Note(FormatText("holds {0} and {1} for {2} frames", first, second, frames));
  Press(first);
  Press(second);
  for (int frame = 0; frame < frames; ++frame) game.Frame();
  Release(first);
  Release(second);
}

void RandomPlayer::SwitchWindow() {
  Note("looks at another window");
  Focus(false);
  for (int frame = Below(30); frame > 0; --frame) game.Frame();
  Focus(true);
}

void RandomPlayer::ResizeWindow() {
  static constexpr std::pair<int, int> sizes[] = {{1920, 1080}, {1280, 720}, {1024, 768}, {800, 1200}, {2560, 1080}};
  const auto [width, height] = OneOf(sizes);
  Note(FormatText("makes the window {0} x {1}", width, height));
  Resize(width, height);
}

void RandomPlayer::PressIfShown(std::string_view path) {
  if (const auto button = GameRun::Shown(path)) Click(button);
}

void RandomPlayer::SearchBattle() {
  Note("looks for a battle");
  PressIfShown("Bar/Home");
  game.Frame();
  PressIfShown("Home/Play");
  const int seconds = Below(15);
  for (int frame = 0; frame < seconds * 20; ++frame) game.Frame(0.05f);
}

void RandomPlayer::LeaveBattle() {
  Note("wants to leave the battle");
  Tap(KeyCode::Escape);
  for (int frame = 0; frame < 30; ++frame) game.Frame();
  PressIfShown("Leave");
}

void RandomPlayer::SignInOrOut() {
  if (CurrentUser::Entity()) {
    Note("signs out");
    PressIfShown("Bar/SignOut");
    for (int frame = 0; frame < 30; ++frame) game.Frame();
    return PressIfShown("SignOutDialog/Answers/Yes");
  }
  Note("signs in");
  if (!GameRun::Shown("SignIn/Password")) return;
  PressIfShown("SignIn/Password");
  game.Frame();
  Type("practice\r");
}

void RandomPlayer::JustWait() {
  const int frames = 20 + Below(60);
  Note(FormatText("waits for {0} frames", frames));
  for (int frame = 0; frame < frames; ++frame) game.Frame();
}

/// Items, offers, players; not what the practice server counts with itself.
void RandomPlayer::WithdrawSomething() {
  ServerClient& client = server.Player().Client;
  std::vector<EntityId> ids;
  for (EntityId id = PracticePlayer::UserId + 1; id < FirstMode; ++id) {
    if (const ServerEntity* entity = client.Find(id); entity && entity->Name() != "module data") ids.push_back(id);
  }
  if (ids.empty()) return;
  ServerEntity& entity = client.Get(OneOf(ids));
  Note(FormatText("the server takes away {0} {1}", entity.Name(), entity.Id()));
  withdrawn.push_back({entity.Id(), std::string(entity.Name()), entity.Components()});
  client.Unshare(entity.Id());
}

void RandomPlayer::GiveBack() {
  if (withdrawn.empty() || !CurrentUser::Entity()) return;
  const Withdrawn entity = withdrawn.back();
  withdrawn.pop_back();
  ServerClient& client = server.Player().Client;
  if (client.Find(entity.Id)) return;
  Note(FormatText("the server gives back {0} {1}", entity.Name, entity.Id));
  client.Share(entity.Id, entity.Components, entity.Name);
}

int Setting(const char* name, int otherwise) {
  const char* text = std::getenv(name);
  return text ? std::stoi(text) : otherwise;
}

/// The player starts the game again when he has quit it. Empty when all went well.
std::string Play(unsigned seed, int length) {
  PracticeMachine machine;
  std::mt19937 numbers(seed);
  int action = 0;
  while (action < length) {
    GameRun game(machine);
    RandomPlayer player(game, machine.Server, numbers);
    if (!game.Until([] { return GameRun::Shown("Home/Play") != nullptr; })) return "the game does not start";
    for (; action < length && !game.HasQuit(); ++action) {
      std::string thrown;
      try {
        player.Act();
      } catch (const std::exception& error) {
        if (!game.HasQuit()) thrown = error.what();
      }
      for (const std::string& error : TakeLoggedErrors()) thrown += error + "\n";
      if (!thrown.empty() || ErrorReporter::Shown())
        return FormatText("seed {0}, action {1}:{2}\n{3}", seed, action, player.LastActions(), thrown);
    }
  }
  return {};
}

/// Longer: `RANDOM_FIRST=1 RANDOM_SEEDS=300 RANDOM_ACTIONS=600 build/dev/app_tests --gtest_filter=RandomPlayer.*`
TEST(RandomPlayer, FindsNoError) {
  const int first = Setting("RANDOM_FIRST", 1), seeds = Setting("RANDOM_SEEDS", 3);
  for (int seed = first; seed < first + seeds; ++seed) {
    EXPECT_EQ(Play(static_cast<unsigned>(seed), Setting("RANDOM_ACTIONS", 150)), "");
  }
}

}  // namespace
}  // namespace test
