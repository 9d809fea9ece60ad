/*
 * Plays the game with simulated input and seeded dice, and fails when something unexpected is
 * thrown, logged or shown. PlayAll calls Play for each seed; Play starts a GameRun, lets a
 * RandomPlayer do one action at a time, and then sorts exceptions and logged errors into expected
 * and real ones. Input and the changes by RandomDesk draw from the same Dice, so an added, removed
 * or reordered draw changes everything that a seed does afterwards. The PracticeMachine and the
 * Dice outlive each GameRun, while the RandomPlayer is made anew with every start.
 */
#include <gtest/gtest.h>

#include <deque>
#include <random>

#include "app/game_run.h"
#include "app/random_desk.h"
#include "app/scenes/error_reporter.h"
#include "battle/vehicle/body/combined_parts.h"
#include "battle/vehicle/turret/turret.h"
#include "devtools/console/dev_console.h"
#include "framework/exceptions.h"
#include "model/user/current_user.h"
#include "platform/core/testing.h"
#include "platform/graphics/camera.h"
#include "platform/machine/testing.h"
#include "platform/ui/event_system.h"
#include "platform/ui/input_field.h"
#include "platform/ui/selectable.h"

namespace test {

using namespace game;

namespace {

constexpr std::size_t Remembered = 100;  // number of actions that a failure lists

PRACTICE_DESK(93, RandomDesk);

// Walks up to the root and puts each parent's name in front, so Play inside Home inside Canvas
// gives "Canvas/Home/Play". Objects with equal names under the same parents share one path, and
// therefore one count in `uses`.
std::string PathOf(const GameObject& object) {
  std::string path = object.Name();
  for (Ref<Transform> at = object.GetTransform()->Parent(); at; at = at->Parent()) path = at->Name() + "/" + path;
  return path;
}

/// Plays the game with random actions, while the server makes random changes. The same seed repeats the same actions.
class RandomPlayer {
 public:
  RandomPlayer(GameRun& game, PracticeMachine& machine, Dice& dice);

  void Act();    // does one action, and runs some frames
  void Fight();  // does one action in a battle
  std::string LastActions() const;
  std::string WhatFails();  // restores everything, then tests driving, aiming and firing

 private:
  struct Action {
    int Weight;
    void (RandomPlayer::*Do)();
  };

  template <std::size_t N>
  void DoOneOf(const Action (&all)[N]);
  void ClickControl();
  void ClickAnywhere();
  void DragControl();
  void DragAnywhere();
  void ScrollWheel();
  void TypeText();
  void FillField();
  void UseConsole();
  void PressKey();
  void HoldKeys();
  void SwitchWindow();
  void ResizeWindow();
  void SearchBattle();
  void LeaveBattle();
  void SignInOrOut();
  void JustWait();
  void WaitForServer();
  void AwaitExchange();
  void SkipTime();

  Vector2 Place();
  Ref<GameObject> Control();  // a random control that can be clicked, preferably a rarely used one; or null
  static bool CanBeHit(const Ref<GameObject>& control);
  std::string SomeText();
  void Note(std::string action);
  void PressIfShown(std::string_view path);

  // Only references are kept, so the game, the machine and the dice must outlive the player.
  GameRun& game;
  PracticeMachine& machine;
  Dice& dice;
  std::deque<std::string> actions;
  // Control() raises the count as soon as it chooses a control, even if the caller then does
  // something else.
  std::map<std::string, int> uses;  // of controls, by path
};

RandomPlayer::RandomPlayer(GameRun& game, PracticeMachine& machine, Dice& dice)
    : game(game), machine(machine), dice(dice) {}

void RandomPlayer::Act() {
  // The weights add up to 125, so ClickControl gets 40 of 125 draws, or 32 percent. A new row
  // lowers the share of all others.
  static constexpr Action all[] = {
      {40, &RandomPlayer::ClickControl}, {4, &RandomPlayer::ClickAnywhere},  {5, &RandomPlayer::DragControl},
      {3, &RandomPlayer::DragAnywhere},  {5, &RandomPlayer::ScrollWheel},    {3, &RandomPlayer::TypeText},
      {6, &RandomPlayer::FillField},     {1, &RandomPlayer::UseConsole},     {10, &RandomPlayer::PressKey},
      {5, &RandomPlayer::HoldKeys},      {1, &RandomPlayer::SwitchWindow},   {1, &RandomPlayer::ResizeWindow},
      {2, &RandomPlayer::SearchBattle},  {2, &RandomPlayer::LeaveBattle},    {1, &RandomPlayer::SignInOrOut},
      {5, &RandomPlayer::JustWait},      {30, &RandomPlayer::WaitForServer}, {1, &RandomPlayer::SkipTime}};
  DoOneOf(all);
}

void RandomPlayer::Fight() {
  static constexpr Action all[] = {
      {10, &RandomPlayer::AwaitExchange}, {10, &RandomPlayer::HoldKeys}, {2, &RandomPlayer::JustWait}};
  // AwaitExchange uses Latest without a check of its own and relies on this one. SearchBattle runs
  // its own frames, so the extra frames of DoOneOf are not needed here.
  if (!RandomDesk::Latest || !RandomDesk::Latest->IsInBattle()) return SearchBattle();
  DoOneOf(all);
}

template <std::size_t N>
void RandomPlayer::DoOneOf(const Action (&all)[N]) {
  int sum = 0;
  for (const Action& action : all) sum += action.Weight;
  int drawn = dice.Below(sum);
  for (const Action& action : all) {
    // The weights are subtracted until the draw falls below zero. In Fight, with the weights 10,
    // 10 and 2, a draw of 12 becomes 2 and then -8, which picks HoldKeys; 0 to 9 pick the first
    // row, 20 and 21 the last.
    if ((drawn -= action.Weight) >= 0) continue;
    (this->*action.Do)();
    break;
  }
  for (int frames = 1 + dice.Below(12); frames > 0; --frames) game.Frame();
}

std::string RandomPlayer::WhatFails() {
  struct OwnNode : Node {
    Has<DriveInputComponent> Driver;
    Has<ControlEnabledComponent> Control;
    Has<PartsShownMarker> IsThere;
    Has<RigidbodyComponent> Body;
  };
  struct VehicleNode : Node {
    Has<PartsShownMarker> IsThere;
    Has<RigidbodyComponent> Body;
  };
  const auto isWedged = [](const Vector3& place) {  // another vehicle is so close that there may be no room to drive
    const auto vehicles = IEngine::NodesOfType<VehicleNode>();
    // The count includes the player's own vehicle while it is still near `place`, hence more than
    // one. If it has driven 6 or more away it drops out, but then the way is long enough anyway.
    return std::count_if(vehicles.begin(), vehicles.end(), [&](const VehicleNode& vehicle) {
             return Vector3::Distance(vehicle.Body->Rigidbody->Position(), place) < 6;
           }) > 1;
  };
  RandomDesk& desk = *RandomDesk::Latest;
  const auto drives = [] { return !IEngine::Select<OwnNode>().empty(); };
  // Having no battle also counts as ready, as waiting for a vehicle would be pointless then. The
  // loop below returns without a fault in that case, because drives() is false.
  const auto isReady = [&] {
    desk.Restore();
    return drives() || !desk.IsInBattle();
  };
  if (!game.Until(isReady, 600)) return "the vehicle does not appear";
  game.Run(3);

  // Shots keeps counting over the whole battle, so only the difference from this value tells
  // whether the gun fires now.
  const int shots = desk.Shots;
  float way = 0, turn = 0, distance = 0;
  bool hasRoom = true;
  // Place and angle are read anew for each key, and the largest way and turn are kept, so one key
  // that has an effect is enough. The pause after the release lets the effect of a key show before
  // it is measured.
  for (KeyCode key : {KeyCode::W, KeyCode::S, KeyCode::X, KeyCode::Space, KeyCode::Space, KeyCode::Space}) {
    if (!drives()) return {};  // the vehicle was destroyed, or the battle is over
    const OwnNode& own = IEngine::NodesOfType<OwnNode>()[0];
    // The id of a gun is the id of its vehicle plus 100.
    const IEntity& gun = EntityLookup::GetEntityById(own.Entity->Id() + 100);
    const Ref<Rigidbody> body = own.Body->Rigidbody;
    const Vector3 place = body->Position();
    const float angle = gun.GetComponentOf<TurretState>().Angle;
    Press(key);
    game.Run(1.5f);
    Release(key);
    game.Run(0.5f);
    if (!drives()) return {};
    way = std::max(way, Vector3::Distance(body->Position(), place));
    // One crowded starting place is enough to drop the fault about driving for the whole test,
    // since a blocked vehicle proves nothing.
    hasRoom &= !isWedged(place);
    turn = std::max(turn, std::fabs(gun.GetComponentOf<TurretState>().Angle - angle));
    // Unlike the way and the turn, this keeps only the value after the last key, so the camera has
    // had the whole test to reach the vehicle.
    distance = Vector3::Distance(Camera::Main()->GetTransform()->Position(), body->Position());
  }
  std::string faults;
  if (way < 0.5f && hasRoom) faults += "the vehicle does not drive; ";
  if (turn < 1) faults += "the turret does not turn; ";
  if (desk.Shots == shots) faults += "the gun does not fire; ";
  if (distance > 40) faults += "the camera is elsewhere; ";
  return faults;
}

std::string RandomPlayer::LastActions() const {
  std::string list;
  for (const std::string& action : actions) list += "\n  " + action;
  return list;
}

// Actions are noted before they are done, so an exception in the middle still leaves them in the
// list. Only the server's deeds are noted afterwards, because their text is the result of doing
// them. Beyond `Remembered` entries the oldest one goes.
void RandomPlayer::Note(std::string action) {
  actions.push_back(std::move(action));
  if (actions.size() > Remembered) actions.pop_front();
}

Vector2 RandomPlayer::Place() {
  // Braces evaluate their elements from left to right, so X is drawn before Y with each compiler.
  // Arguments in parentheses would have no fixed order, and a seed could then mean different
  // places.
  return {static_cast<float>(dice.Below(Screen::Width())), static_cast<float>(dice.Below(Screen::Height()))};
}

bool RandomPlayer::CanBeHit(const Ref<GameObject>& control) {
  const Ref<EventSystem> events = EventSystem::Current();
  if (!events) return false;
  PointerEventData pointer;
  pointer.Position = ScreenPointOf(control);
  std::vector<RaycastResult> hits;
  events->RaycastAll(pointer, hits);
  // Only the first hit counts, and it may be a child such as the label of a button. A control
  // behind a dialog is therefore refused, just as a real click would not reach it.
  return !hits.empty() && hits[0].GameObject->GetTransform()->IsChildOf(*control->GetTransform());
}

Ref<GameObject> RandomPlayer::Control() {
  std::vector<Ref<GameObject>> controls;
  for (const auto& control : Object::FindObjectsOfType<Selectable>()) {
    if (control->IsInteractable()) controls.push_back(control->GetGameObject());
  }
  Ref<GameObject> best;
  int leastUses = 0;
  // Draws up to 30 times, possibly the same control again, until 6 draws have been hittable, and
  // keeps the least used of them. The raycast is done only for drawn controls, not for all. Null
  // means that nothing hittable was drawn, which can happen even if such a control exists.
  for (int tries = 0, found = 0; !controls.empty() && tries < 30 && found < 6; ++tries) {
    const Ref<GameObject> control = dice.OneOf(controls);
    if (!CanBeHit(control)) continue;
    ++found;
    const std::string path = PathOf(*control);
    // A control in the bar that was used twice counts as 10 and loses to another one that was used
    // 9 times. An unused one still counts as 0, so each screen gets its turn.
    const int count =
        uses[path] * (path.find("/Bar/") != std::string::npos ? 5 : 1);  // the player rarely changes the screen
    if (!best || count < leastUses) best = control, leastUses = count;
  }
  if (best) ++uses[PathOf(*best)];
  return best;
}

void RandomPlayer::ClickControl() {
  const Ref<GameObject> control = Control();
  if (!control) return ClickAnywhere();
  // In a battle, three of four calls do something else: 5/8 of all calls hold keys, 1/8 leave the
  // battle, and only 1/4 click the control.
  if (RandomDesk::Latest && RandomDesk::Latest->IsInBattle() && dice.Below(4)) {  // a battle has few controls
    return dice.Below(6) ? HoldKeys() : LeaveBattle();
  }
  if (!CurrentUser::Entity() && dice.Below(3) == 0) return SignInOrOut();
  // Eleven of twelve clicks use button 0, the others 1 or 2. Seven of eight are single, the others
  // are repeated 2 to 4 times.
  const int button = dice.Below(12) ? 0 : 1 + dice.Below(2), count = dice.Below(8) ? 1 : 2 + dice.Below(3);
  Note(FormatText("clicks {0} {1} times with button {2}", PathOf(*control), count, button));
  Click(control, button, count);
}

void RandomPlayer::ClickAnywhere() {
  const Vector2 place = Place();
  const int button = dice.Below(3);
  Note(FormatText("clicks at {0} with button {1}", place, button));
  MovePointer(place.X, place.Y);
  // The frames between moving, pressing and releasing let the game see each as a separate step.
  game.Frame();
  PressMouse(button);
  game.Frame();
  ReleaseMouse(button);
}

void RandomPlayer::DragControl() {
  // Both draws may give the same control, which makes a drag onto itself.
  const Ref<GameObject> from = Control(), to = Control();
  if (!from || !to) return;
  const int steps = dice.Below(6);
  Note(FormatText("drags {0} to {1} in {2} steps", PathOf(*from), PathOf(*to), steps));
  if (steps == 0) return Drag(from, to);
  const Vector2 start = ScreenPointOf(from), end = ScreenPointOf(to);
  MovePointer(start.X, start.Y);
  PressMouse(0);
  for (int step = 1; step <= steps; ++step) {
    game.Frame();
    // The pointer moves in equal parts and ends exactly on the target: from 100 to 500 in 4 steps
    // it visits 200, 300, 400 and 500. Each frame runs before the move, so the release follows the
    // last move without a frame between them.
    const Vector2 place = start + (end - start) * (static_cast<float>(step) / static_cast<float>(steps));
    MovePointer(place.X, place.Y);
  }
  ReleaseMouse(0);
}

void RandomPlayer::DragAnywhere() {
  const Vector2 from = Place(), to = Place();
  Note(FormatText("drags from {0} to {1}", from, to));
  MovePointer(from.X, from.Y);
  PressMouse(0);
  game.Frame();
  MovePointer(to.X, to.Y);
  for (int frame = dice.Below(5); frame > 0; --frame) game.Frame();
  ReleaseMouse(0);
}

void RandomPlayer::ScrollWheel() {
  // Gives -3 to 3, and 0 is a turn without any effect.
  const int notches = dice.Below(7) - 3;
  const Ref<GameObject> under = Control();
  Note(FormatText("turns the wheel by {0} over {1}", notches, under ? PathOf(*under) : "nothing"));
  if (under) MoveTo(under);
  platform::Scroll(static_cast<float>(notches));
}

std::string RandomPlayer::SomeText() {
  // These are inputs that often break programs: nothing, blanks, a number too large for 64 bits,
  // letters outside ASCII, tags that do not match, format placeholders, quotes, a very long text
  // and a line break.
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
  return dice.OneOf(texts);
}

void RandomPlayer::TypeText() {
  const std::string text = SomeText();
  const bool isSent = dice.Below(2);
  // Only the first 30 bytes are listed, or the text of 5000 letters would swamp the failure.
  Note(FormatText("types \"{0}\"{1}", text.substr(0, 30), isSent ? " and Return" : ""));
  Type(text + (isSent ? "\r" : ""));
}

void RandomPlayer::FillField() {
  std::vector<Ref<InputField>> fields;
  for (const auto& field : Object::FindObjectsOfType<InputField>()) {
    if (field->IsInteractable() && CanBeHit(field->GetGameObject())) fields.push_back(field);
  }
  // Without a field to fill, the action still does something useful.
  if (fields.empty()) return ClickControl();
  const Ref<InputField> field = dice.OneOf(fields);
  Note(FormatText("chooses {0}", PathOf(*field->GetGameObject())));
  Click(field);
  game.Frame();
  // The first factor is 0 half of the time, so the old text often stays and the new text is added
  // to it. Otherwise up to 9 characters go.
  for (int deletions = dice.Below(2) * dice.Below(10); deletions > 0; --deletions) {
    Tap(KeyCode::Backspace);
    game.Frame();
  }
  TypeText();
}

void RandomPlayer::UseConsole() {
  static const std::string commands[] = {"help",
                                         "variables",
                                         "money.add Primary 99999999999",
                                         "money.take Secondary 250",
                                         "points.add 1000",
                                         "points.add -99999",
                                         "level.set 5",
                                         "announce <b>all",
                                         "battle.finish",
                                         "tutorial.reset",
                                         "user.ban a b c",
                                         "battle.mode Nothing"};
  // One of four commands is an arbitrary text, which the console has to reject or ignore without
  // an error.
  const std::string command = dice.Below(4) ? dice.OneOf(commands) : SomeText();
  Note(FormatText("tells the console \"{0}\"", command.substr(0, 30)));
  Tap(KeyCode::BackQuote);
  for (int frame = 0; frame < 5; ++frame) game.Frame();
  Type(command + "\r");
  for (int frame = dice.Below(20); frame > 0; --frame) game.Frame();
  // One time in ten an open console stays open, so that later actions also run with it.
  if (DevConsole::IsOpen() && dice.Below(10)) Tap(KeyCode::BackQuote);
}

void RandomPlayer::PressKey() {
  // Escape gets a third of the draws, because among all key codes it would hardly ever come up.
  const KeyCode key = dice.Below(3) ? dice.OneOf(AllOf<KeyCode>()) : KeyCode::Escape;
  if (key == KeyCode::None) return;
  Note(FormatText("presses {0}", key));
  Tap(key);
}

void RandomPlayer::HoldKeys() {
  // W and Space stand here twice and so come up twice as often as the others.
  static constexpr KeyCode keys[] = {
      KeyCode::W,      KeyCode::W,         KeyCode::A,         KeyCode::S, KeyCode::D, KeyCode::Space, KeyCode::Space,
      KeyCode::Mouse0, KeyCode::Mouse1,    KeyCode::LeftShift, KeyCode::Z, KeyCode::X, KeyCode::F,     KeyCode::Tab,
      KeyCode::Alpha1, KeyCode::Backslash, KeyCode::Q,         KeyCode::E, KeyCode::R, KeyCode::C};
  // Both may be the same key, which is then pressed twice before it is released.
  const KeyCode first = dice.OneOf(keys), second = dice.OneOf(keys);
  const int frames = 10 + dice.Below(60);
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
  for (int frame = dice.Below(30); frame > 0; --frame) game.Frame();
  // The focus returns within the same action, so no other action runs without it.
  Focus(true);
}

void RandomPlayer::ResizeWindow() {
  static constexpr std::pair<int, int> sizes[] = {{1920, 1080}, {1280, 720}, {1024, 768}, {800, 1200}, {2560, 1080}};
  const auto [width, height] = dice.OneOf(sizes);
  Note(FormatText("makes the window {0} x {1}", width, height));
  Resize(width, height);
}

// Does nothing if the control is not shown, so callers can name a path without knowing which
// screen is open.
void RandomPlayer::PressIfShown(std::string_view path) {
  if (const auto button = GameRun::Shown(path)) Click(button);
}

void RandomPlayer::SearchBattle() {
  Note("looks for a battle");
  PressIfShown("Bar/Home");
  game.Frame();
  PressIfShown("Home/Play");
  const int seconds = dice.Below(15);
  // Frames of 0.05 seconds pass the time with 20 frames per second: 14 seconds take 280 frames.
  // With 0 seconds the search is left to the actions that follow.
  for (int frame = 0; frame < seconds * 20; ++frame) game.Frame(0.05f);
}

void RandomPlayer::LeaveBattle() {
  Note("wants to leave the battle");
  Tap(KeyCode::Escape);
  // The dialog needs some frames to appear before its button can be found.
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
  PressIfShown("RegisterLinks/HaveAccount");
  // The return character after the password sends the form. The frames before each field give it
  // time to appear, and if it does not, nothing is typed, since the text would land elsewhere.
  for (const auto& [field, text] : {std::pair("SignIn/Name", "player"), {"SignIn/Password", "practice\r"}}) {
    for (int frame = 0; frame < 10; ++frame) game.Frame();
    if (!GameRun::Shown(field)) return;
    PressIfShown(field);
    game.Frame();
    Type(text);
  }
}

void RandomPlayer::JustWait() {
  const int frames = 20 + dice.Below(60);
  Note(FormatText("waits for {0} frames", frames));
  for (int frame = 0; frame < frames; ++frame) game.Frame();
}

void RandomPlayer::WaitForServer() {
  for (int deeds = 1 + dice.Below(3); deeds > 0; --deeds) {
    const std::string deed = RandomDesk::Latest ? RandomDesk::Latest->Act(dice) : "";
    if (!deed.empty()) Note("the server " + deed);
    // A frame follows only half of the deeds, so up to three changes can reach the game together.
    if (dice.Below(2)) game.Frame();
  }
}

void RandomPlayer::AwaitExchange() {
  const std::string deed = RandomDesk::Latest->Exchange(dice);
  if (!deed.empty()) Note("the server " + deed);
  for (int frames = dice.Below(60); frames > 0; --frames) game.Frame();
}

void RandomPlayer::SkipTime() {
  const int seconds = 1 + dice.Below(320);
  Note(FormatText("the server's clock moves {0} seconds forward", seconds));
  // The clock jumps at once, without frames in between, so countdowns may find their end long
  // past.
  machine.Now += seconds;
}

int Setting(const char* name, int otherwise) {
  const char* text = std::getenv(name);
  // A text that does not start with a number makes std::stoi throw, which fails the test instead
  // of silently using the default.
  return text ? std::stoi(text) : otherwise;
}

/// Whether the error only reports wrong data from the server. The game continues after such errors.
bool IsReport(const std::string& error) {
  return error.find("has the unknown section") != std::string::npos ||
         error.find("A banner cannot show the asset") != std::string::npos ||
         error.find("The purchase has failed") != std::string::npos;
}

/// Whether the practice server has disconnected the player because of a component or an entity that RandomDesk has
/// added or removed.
bool HasServerGivenUp() {
  // The names must match the start of the exception's text exactly as the server logs it.
  for (const std::string error :
       {"ComponentNotFoundException", "ComponentAlreadyPresentException", "KeyNotFoundError"}) {
    const std::string message = "Player disconnected after an exception: " + error;
    const auto contains = [&](const LogLine& line) { return line.Text.find(message) != std::string::npos; };
    if (std::ranges::any_of(LogLines(), contains)) return true;
  }
  return false;
}

/// Runs the random player for `length` actions, and restarts the game if the player has quit. Returns an empty text, or
/// the failure.
std::string Play(unsigned seed, int length, void (RandomPlayer::*act)()) {
  // These stay outside the loop, so after a restart the player meets the same server, and the dice
  // continue instead of repeating the first actions.
  PracticeMachine machine;
  Dice dice{std::mt19937(seed)};
  int action = 0;
  while (action < length) {
    GameRun game(machine);
    const std::filesystem::path program = Application::DataPath().parent_path() / "game";
    std::filesystem::create_symlink("/bin/true", program);  // the program that a restart from the settings runs
    // A new player starts with an empty list, so a failure names only actions since the last start
    // of the game.
    RandomPlayer player(game, machine, dice);
    if (!game.Until([] { return GameRun::Shown("Home/Play") != nullptr; })) return "the game does not start";
    for (; action < length && !game.HasQuit(); ++action) {
      std::string thrown;
      try {
        (player.*act)();
        // Checks the vehicle after actions 49, 99, 149 and so on, which is three times in 150
        // actions. The check on Latest is needed because WhatFails uses it directly.
        if (act == &RandomPlayer::Fight && action % 50 == 49 && RandomDesk::Latest) thrown = player.WhatFails();
      } catch (const ComponentNotFoundException&) {  // the practice server misses what RandomDesk has removed
      } catch (const ComponentAlreadyPresentException&) {
      } catch (const KeyNotFoundError&) {
      } catch (const std::exception& error) {
        // Handlers are tried in order, so this general one has to stay last. What is thrown while
        // the game quits is not counted.
        if (!game.HasQuit()) thrown = error.what();
      }
      for (const std::string& error : TakeLoggedErrors()) {
        if (!IsReport(error)) thrown += error + "\n";
      }
      // An error window alone is a failure too, even if nothing was thrown or logged.
      if (thrown.empty() && !ErrorReporter::Shown()) continue;
      if (thrown.find("The game server did not send") != std::string::npos) break;  // RandomDesk has removed the answer
      // Leaving the loop here starts a new game. The action is not counted, so its number is used
      // again there.
      if (HasServerGivenUp()) break;
      return FormatText("seed {0}, action {1}:{2}\n{3}", seed, action, player.LastActions(), thrown);
    }
    Application::Quit();  // works with any open window
    game.Frame();
  }
  return {};
}

/// For a longer run: `RANDOM_FIRST=1 RANDOM_SEEDS=300 RANDOM_ACTIONS=600 build/dev/app_tests
/// --gtest_filter=RandomPlayer.*`
void PlayAll(void (RandomPlayer::*act)()) {
  const int first = Setting("RANDOM_FIRST", 1), seeds = Setting("RANDOM_SEEDS", 3);
  for (int seed = first; seed < first + seeds; ++seed) {
    // EXPECT_EQ continues after a failure, so one run reports every failing seed. The failure text
    // appears because it is compared with the empty one.
    EXPECT_EQ(Play(static_cast<unsigned>(seed), Setting("RANDOM_ACTIONS", 150), act), "");
  }
}

TEST(RandomPlayer, RandomActionsCauseNoError) { PlayAll(&RandomPlayer::Act); }
TEST(RandomPlayer, RandomActionsInBattlesCauseNoError) { PlayAll(&RandomPlayer::Fight); }

}  // namespace
}  // namespace test
