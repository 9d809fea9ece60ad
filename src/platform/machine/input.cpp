/*
 * Queues input from functions such as Press, Touch and Resize, and turns it into the state that
 * the Input getters read. TakeInput starts a new frame: it clears what lasts one frame, replays
 * the queued events in order, then applies touches, buttons, axes, window size and focus. Between
 * two calls, the keys, pointer and touches that the getters see do not change. Define and
 * SetLabels skip the queue and act at once.
 */
#include "platform/machine/input.h"

#include <algorithm>
#include <bitset>
#include <map>

#include "platform/machine/application.h"
#include "platform/machine/frame_steps.h"
#include "platform/machine/testing.h"

namespace platform {
namespace {

constexpr float AxisPerPixel = 0.05f;  // a slow mouse movement gives about 1 per frame

using Keys = std::bitset<static_cast<std::size_t>(KeyCode::Mouse6) + 1>;

struct NamedAxis {
  InputAxis Sources;
  float SetValue = 0;  // set by a test; added to the value from keys and the mouse
  bool IsSetDown = false;
};

/// Holds the input since the last frame.
struct InputQueue {
  std::vector<InputEvent> Events;
  std::vector<std::string> Buttons;
  std::map<std::string, float, std::less<>> Axes;
  std::map<int, std::optional<Vector2>> Touches;  // null: the touch has ended
  std::optional<bool> HasFocus;
  std::optional<std::pair<int, int>> WindowSize;
};

struct InputState {
  // Held carries over between frames; Down and Up do not. A key pressed and released within one
  // frame is in Down and Up, but not in Held.
  Keys Held, Down, Up;
  Vector2 Pointer, Moved, Scrolled;
  std::string Text;
  std::vector<InputEvent> Events;
  std::map<int, TouchPoint> Touches;
  std::map<std::string, NamedAxis, std::less<>> Axes;
  bool HasFocus = true;
  std::map<KeyCode, std::string> Labels;
  InputQueue Next, AfterNext;
};
PerRun<InputState> state;

bool Contains(const Keys& keys, KeyCode key) {
  auto index = static_cast<std::size_t>(key);
  // None has index 0, which lies inside the bitset, so it needs its own test. The size test is
  // needed because operator[] checks no range.
  return key != KeyCode::None && index < keys.size() && keys[index];
}
bool ContainsAny(const Keys& keys, const std::vector<KeyCode>& list) {
  return std::any_of(list.begin(), list.end(), [&](KeyCode key) { return Contains(keys, key); });
}

KeyCode MouseKey(int button) {
  if (button < 0 || button > 6) throw ArgumentRangeError("there is no mouse button " + std::to_string(button));
  return static_cast<KeyCode>(static_cast<int>(KeyCode::Mouse0) + button);
}

NamedAxis& AxisOf(std::string_view name) {
  auto found = state->Axes.find(name);
  if (found == state->Axes.end()) throw ArgumentError("no axis or button is named " + std::string(name));
  return found->second;
}

// Also completes the event itself, because Input::Events hands it out afterwards.
void Apply(InputEvent& event) {
  InputState& own = *state;
  auto key = static_cast<std::size_t>(event.Key);
  switch (event.What) {
    case InputEvent::Kind::KeyDown:
    case InputEvent::Kind::MouseDown:
      own.Held[key] = own.Down[key] = true;
      break;
    case InputEvent::Kind::KeyUp:
    case InputEvent::Kind::MouseUp:
      own.Held[key] = false;
      own.Up[key] = true;
      break;
    case InputEvent::Kind::KeyRepeat:
      break;
    case InputEvent::Kind::PointerMove:
      if (event.Delta == Vector2()) {  // otherwise the pointer is locked and does not move
        // With the pointer at (10, 10), a move to (15, 10) gives a Delta of (5, 0). A locked
        // pointer brings its own Delta, which adds to Moved but leaves Pointer alone.
        event.Delta = event.Position - own.Pointer;
        own.Pointer = event.Position;
      }
      own.Moved += event.Delta;
      break;
    case InputEvent::Kind::Scroll:
      own.Scrolled += event.Delta;
      break;
    case InputEvent::Kind::Text:
      own.Text += event.Text;
      break;
  }
  // Events are applied in order, so a click between two moves gets the position where it happened.
  event.Position = own.Pointer;
}

void ApplyTouches(const std::map<int, std::optional<Vector2>>& changes) {
  // A resting finger causes no change, so its last movement must be cleared here.
  for (auto& [index, touch] : state->Touches) touch.DeltaPosition = {};
  for (auto& [index, position] : changes) {
    if (!position) {
      state->Touches.erase(index);
      continue;
    }
    auto [touch, isNew] = state->Touches.try_emplace(index);
    if (!isNew) touch->second.DeltaPosition = *position - touch->second.Position;
    touch->second.Position = *position;
  }
}

}  // namespace

void MachineSteps::TakeInput() {
  InputState& own = *state;
  // AfterNext moves up to Next, and the old Next is taken. Both happen before anything is applied,
  // so input queued by the focus handlers below waits for the next call.
  InputQueue queue = std::exchange(own.Next, std::exchange(own.AfterNext, {}));
  own.Down.reset();
  own.Up.reset();
  own.Moved = own.Scrolled = {};
  own.Text.clear();
  own.Events = std::move(queue.Events);
  for (InputEvent& event : own.Events) Apply(event);
  ApplyTouches(queue.Touches);
  for (auto& [name, axis] : own.Axes) axis.IsSetDown = false;
  // AxisOf finds these names: PressButton and SetAxis checked them, and Define adds or replaces
  // axes but removes none.
  for (auto& name : queue.Buttons) AxisOf(name).IsSetDown = true;
  for (auto& [name, value] : queue.Axes) AxisOf(name).SetValue = value;

  if (queue.WindowSize) std::tie(ScreenData().Width, ScreenData().Height) = *queue.WindowSize;
  MachineParts::MoveWindow();
  // Handlers run only for a real change, and last, so they see the input of this frame.
  if (queue.HasFocus && *queue.HasFocus != own.HasFocus) {
    own.HasFocus = *queue.HasFocus;
    Frame::CallFocus(own.HasFocus);
    Guarded({}, [&] { Application::FocusChanged().Invoke(own.HasFocus); });
  }
}

bool Input::GetKey(KeyCode key) { return Contains(state->Held, key); }
bool Input::GetKeyDown(KeyCode key) { return Contains(state->Down, key); }
bool Input::GetKeyUp(KeyCode key) { return Contains(state->Up, key); }
bool Input::GetMouseButton(int button) { return GetKey(MouseKey(button)); }
bool Input::GetMouseButtonDown(int button) { return GetKeyDown(MouseKey(button)); }
bool Input::GetMouseButtonUp(int button) { return GetKeyUp(MouseKey(button)); }
bool Input::GetLetterDown(KeyCode letter) {
  // Searches the events because Down knows only positions. After Press(KeyCode::Q, KeyCode::A), as
  // on a French keyboard, the next frame has both GetKeyDown(Q) and GetLetterDown(A) true.
  return std::ranges::any_of(state->Events, [=](const InputEvent& event) {
    return event.What == InputEvent::Kind::KeyDown && event.Letter == letter;
  });
}
std::string Input::LabelOf(KeyCode key) {
  auto found = state->Labels.find(key);
  return found == state->Labels.end() ? std::string() : found->second;
}
bool Input::AnyKeyDown() { return state->Down.any(); }

bool Input::GetButtonDown(std::string_view name) {
  NamedAxis& axis = AxisOf(name);
  return axis.IsSetDown || ContainsAny(state->Down, axis.Sources.Positive);
}

float Input::GetAxis(std::string_view name) {
  NamedAxis& axis = AxisOf(name);
  float value = axis.SetValue;
  // A bool counts as 0 or 1, so two held positive keys still add 1, and opposite keys cancel out.
  // The sum is not limited: a SetValue of 1 and a held positive key give 2.
  value += ContainsAny(state->Held, axis.Sources.Positive);
  value -= ContainsAny(state->Held, axis.Sources.Negative);
  switch (axis.Sources.From) {
    case InputAxis::Device::None:
      return value;
    case InputAxis::Device::MouseX:
      return value + state->Moved.X * AxisPerPixel;
    case InputAxis::Device::MouseY:
      return value + state->Moved.Y * AxisPerPixel;
    case InputAxis::Device::MouseWheel:
      return value + state->Scrolled.Y;
  }
  return value;
}

Vector3 Input::MousePosition() { return {state->Pointer.X, state->Pointer.Y, 0}; }
const std::string& Input::InputString() { return state->Text; }
const std::vector<InputEvent>& Input::Events() { return state->Events; }
int Input::TouchCount() { return static_cast<int>(state->Touches.size()); }
TouchPoint Input::GetTouch(int index) {
  if (index < 0 || index >= TouchCount()) ThrowIndexError(index, state->Touches.size());
  // The index is a place among the current touches, not the number passed to Touch: with touches 3
  // and 7, GetTouch(1) returns touch 7.
  return std::next(state->Touches.begin(), index)->second;
}

void Input::Define(std::string name, InputAxis axis) { state->Axes[std::move(name)] = {std::move(axis)}; }

namespace {

void AddKey(InputQueue& queue, InputEvent::Kind kind, KeyCode key) { queue.Events.push_back({kind, key}); }
void AddText(std::string text) {
  state->Next.Events.push_back({.What = InputEvent::Kind::Text, .Text = std::move(text)});
}

// The newest press or release in the queue decides; without one, the current state does. Releases
// in AfterNext do not count yet.
bool WillBeHeld(KeyCode key) {  // after all queued events
  for (auto event = state->Next.Events.rbegin(); event != state->Next.Events.rend(); ++event) {
    if (event->Key == key && event->What != InputEvent::Kind::KeyRepeat)
      return event->What == InputEvent::Kind::KeyDown || event->What == InputEvent::Kind::MouseDown;
  }
  return Contains(state->Held, key);
}

bool IsMouse(KeyCode key) { return key >= KeyCode::Mouse0; }

const char* TextOf(KeyCode key) {  // only for keys that write the same text on every keyboard
  switch (key) {
    case KeyCode::Backspace:
      return "\b";
    case KeyCode::Tab:
      return "\t";
    case KeyCode::Return:
    case KeyCode::KeypadEnter:
      return "\r";
    default:
      return "";
  }
}

KeyCode KeyThatWrites(char32_t character) {  // None if no key writes this character
  if (character == '\n') return KeyCode::Return;
  // KeyCode uses the codes of small letters: 'A' (65) becomes 97, which is KeyCode::A.
  if (character >= 'A' && character <= 'Z') character += 'a' - 'A';
  auto key = static_cast<KeyCode>(character);
  // The limit keeps out Delete and characters whose codes would match keypad or function keys; the
  // name test rejects codes without a key, such as '!' (33).
  return character < 127 && !NameOf(key).empty() ? key : KeyCode::None;
}

}  // namespace

void Press(KeyCode key) { Press(key, key); }
void Press(KeyCode key, KeyCode letter) {
  if (key == KeyCode::None) throw ArgumentError("KeyCode::None is not a key");
  if (WillBeHeld(key)) return;
  AddKey(state->Next, IsMouse(key) ? InputEvent::Kind::MouseDown : InputEvent::Kind::KeyDown, key);
  // Must come before AddText, which appends another event.
  state->Next.Events.back().Letter = letter;
  if (*TextOf(key)) AddText(TextOf(key));
}

void Repeat(KeyCode key) { Repeat(key, key); }
void Repeat(KeyCode key, KeyCode letter) {
  AddKey(state->Next, InputEvent::Kind::KeyRepeat, key);
  state->Next.Events.back().Letter = letter;
  if (*TextOf(key)) AddText(TextOf(key));
}

void Release(KeyCode key) {
  // Without this test, GetKeyUp would report keys that were not held.
  if (WillBeHeld(key)) AddKey(state->Next, IsMouse(key) ? InputEvent::Kind::MouseUp : InputEvent::Kind::KeyUp, key);
}

void ReleaseLater(KeyCode key) {
  AddKey(state->AfterNext, IsMouse(key) ? InputEvent::Kind::MouseUp : InputEvent::Kind::KeyUp, key);
}

void Tap(KeyCode key) {
  Press(key);
  ReleaseLater(key);
}

void Type(std::string_view text) {
  while (!text.empty()) {
    char32_t character = NextCharacter(text);
    KeyCode key = KeyThatWrites(character);
    // Does not use Press, which would add its own text for Tab or Return, so that the character
    // would appear twice. Down and up fall in the same frame, so GetKeyDown is true but GetKey is
    // false.
    if (key != KeyCode::None) AddKey(state->Next, InputEvent::Kind::KeyDown, key);
    AddText(ToText(character));
    if (key != KeyCode::None) AddKey(state->Next, InputEvent::Kind::KeyUp, key);
  }
}

void Write(std::string_view text) {
  while (!text.empty()) AddText(ToText(NextCharacter(text)));
}

void PressButton(std::string_view name) {
  // Called for its exception, so that an unknown name fails here and not in TakeInput.
  AxisOf(name);
  state->Next.Buttons.emplace_back(name);
}

void SetAxis(std::string_view name, float value) {
  AxisOf(name);
  state->Next.Axes[std::string(name)] = value;
}

void MovePointer(float x, float y) {
  state->Next.Events.push_back({.What = InputEvent::Kind::PointerMove, .Position = {x, y}});
}
void MovePointerBy(Vector2 delta) {
  // Apply would take a zero Delta for a move to Position, which is not set here, so such an event
  // must not be queued.
  if (delta != Vector2()) state->Next.Events.push_back({.What = InputEvent::Kind::PointerMove, .Delta = delta});
}
void PressMouse(int button) { Press(MouseKey(button)); }
void ReleaseMouse(int button) { Release(MouseKey(button)); }
void Scroll(float delta) { Scroll(Vector2(0, delta)); }
void Scroll(Vector2 delta) { state->Next.Events.push_back({.What = InputEvent::Kind::Scroll, .Delta = delta}); }
void Touch(int index, Vector2 position) { state->Next.Touches[index] = position; }
void ReleaseTouch(int index) { state->Next.Touches[index] = std::nullopt; }
void Focus(bool hasFocus) {
  state->Next.HasFocus = hasFocus;
  if (hasFocus) return;
  // The system may send the key-up events to another window from now on. Release skips the keys
  // that are not held.
  for (std::size_t key = 0; key < state->Held.size(); ++key) Release(static_cast<KeyCode>(key));
}
void SetLabels(std::map<KeyCode, std::string> labels) { state->Labels = std::move(labels); }
void Resize(int width, int height) { state->Next.WindowSize = {width, height}; }

}  // namespace platform
