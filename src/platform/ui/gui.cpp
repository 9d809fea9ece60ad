/*
 * Passes the input of a frame to the OnGUI listeners and records what they draw. CallGui converts
 * the input events, appends one Repaint and calls the enabled listeners for one event after the
 * other. The drawing functions are static and find the current event and window in the shared
 * state, which is filled only for the time of a call. They record during Repaint alone, while
 * DragWindow reacts to the mouse events before it. A listener gets no calls until NoteGuiListeners
 * has marked it.
 */
#include "platform/ui/gui.h"

#include <algorithm>

#include "platform/core/behaviour.h"
#include "platform/core/debug.h"
#include "platform/core/per_run.h"
#include "platform/graphics/draw_log.h"
#include "platform/graphics/texture.h"
#include "platform/machine/input.h"
#include "platform/machine/screen.h"
#include "platform/ui/frame_steps.h"

namespace platform {

PerRun<Color> Gui::Color = platform::Color::White;
PerRun<int> Gui::HotControl;
PerRun<GuiStyle> Gui::LabelStyle;

namespace {

std::vector<GuiListener*>& Listeners() {  // all existing listeners; a destroyed listener removes itself
  static PerRunState<std::vector<GuiListener*>> listeners;
  return *listeners;
}

struct GuiWindow {
  int Id;
  Rect Place;
};

// Both pointers refer to local variables: Event to the list in CallGui, Window to the window in
// Gui::Window. They must be reset before those functions end.
struct GuiState {
  const GuiEvent* Event = nullptr;
  GuiWindow* Window = nullptr;  // window whose content is being drawn
  Vector2 Grip;                 // point of the window by which the mouse drags it
  Vector2 LastPointer;
  std::vector<GuiDrawing> Drawings;
};
PerRun<GuiState> state;

}  // namespace

GuiListener::GuiListener() { Listeners().push_back(this); }
GuiListener::~GuiListener() { std::erase(Listeners(), this); }

const GuiEvent* GuiEvent::Current() { return state->Event; }
const std::vector<GuiDrawing>& Gui::Drawings() { return state->Drawings; }

namespace {

// Input counts y from the bottom and the GUI counts it from the top: at a height of 1080, y = 1000
// becomes 80.
Vector2 FromTop(const Vector2& position) { return {position.X, static_cast<float>(Screen::Height()) - position.Y}; }

bool IsOnScreen(const Vector2& position) {
  return Rect(0, 0, static_cast<float>(Screen::Width()), static_cast<float>(Screen::Height())).Contains(position);
}

/// Converts an input event to the events that listeners get. Typed texts and repeated keys give none.
std::vector<GuiEvent> EventsFor(const InputEvent& input) {
  GuiEvent event{.KeyCode = input.Key, .MousePosition = FromTop(input.Position)};
  bool isMouse = input.What == InputEvent::Kind::MouseDown || input.What == InputEvent::Kind::MouseUp;
  // The distance from Mouse0 is the button number. Releasing button 1 also gives a ContextClick
  // below.
  if (isMouse) event.Button = static_cast<int>(input.Key) - static_cast<int>(KeyCode::Mouse0);
  auto as = [&event](EventType type) {
    GuiEvent typed = event;
    typed.Type = type;
    return typed;
  };
  switch (input.What) {
    case InputEvent::Kind::KeyDown:
      return {as(EventType::KeyDown)};
    case InputEvent::Kind::KeyUp:
      return {as(EventType::KeyUp)};
    case InputEvent::Kind::MouseDown:
      return {as(EventType::MouseDown)};
    case InputEvent::Kind::MouseUp:
      if (event.Button == 1) return {as(EventType::MouseUp), as(EventType::ContextClick)};
      return {as(EventType::MouseUp)};
    case InputEvent::Kind::Scroll:
      return {as(EventType::ScrollWheel)};
    case InputEvent::Kind::PointerMove: {
      // The last position is replaced on each move, so that one crossing of the screen edge is
      // reported once. The crossing takes the place of the move or drag event.
      bool wasInside = IsOnScreen(std::exchange(state->LastPointer, input.Position));
      if (wasInside != IsOnScreen(input.Position)) {
        return {as(wasInside ? EventType::MouseLeaveWindow : EventType::MouseEnterWindow)};
      }
      // Any of the three buttons makes the move a drag. Button stays 0, whichever is held.
      bool isHeld = Input::GetMouseButton(0) || Input::GetMouseButton(1) || Input::GetMouseButton(2);
      return {as(isHeld ? EventType::MouseDrag : EventType::MouseMove)};
    }
    case InputEvent::Kind::KeyRepeat:
    case InputEvent::Kind::Text:
      break;
  }
  return {};
}

// The reference to the owner tells whether the behaviour still exists; the plain pointer to the
// listener cannot.
struct Listening {
  Ref<Behaviour> Owner;
  GuiListener* Listener;
};

// Returns a sorted copy, so listeners can be created or destroyed during the calls without
// disturbing the loop. Listeners that are not behaviours are left out.
std::vector<Listening> EnabledListeners() {
  std::vector<Listening> enabled;
  for (GuiListener* listener : Listeners()) {
    auto* owner = dynamic_cast<Behaviour*>(listener);
    if (owner && owner->IsActiveAndEnabled()) enabled.push_back({owner, listener});
  }
  std::sort(enabled.begin(), enabled.end(),
            [](const Listening& a, const Listening& b) { return a.Owner->ComesBefore(*b.Owner); });
  return enabled;
}

}  // namespace

void UiFrame::NoteGuiListeners() {
  for (auto& each : EnabledListeners()) each.Listener->isStarted = true;
}

void UiFrame::CallGui() {
  // Cleared before the early return, so that a frame without listeners does not keep the drawings
  // of the frame before.
  state->Drawings.clear();
  std::vector<Listening> listeners = EnabledListeners();
  if (listeners.empty()) return;
  std::vector<GuiEvent> events;
  for (const InputEvent& input : Input::Events()) {
    for (GuiEvent& event : EventsFor(input)) events.push_back(event);
  }
  events.push_back(
      {.Type = EventType::Repaint, .MousePosition = FromTop(static_cast<Vector2>(Input::MousePosition()))});
  // Resets the event on every way out, because it points into the local list.
  ScopeExit leave([] { state->Event = nullptr; });
  for (const GuiEvent& event : events) {
    for (auto& [owner, listener] : listeners) {
      // Tested again for each event, because an earlier OnGUI can have destroyed or disabled the
      // owner. The owner must be tested first: once it is gone, the listener pointer is dangling.
      if (!owner || !owner->IsActiveAndEnabled() || !listener->isStarted) continue;
      state->Event = &event;
      // Each call starts with white, so that a tint set by one listener does not reach the next.
      Gui::Color = Color::White;
      Guarded(owner, [&] { listener->OnGUI(); });
    }
  }
}

// Places inside a window are relative to it: a label at (10, 20) in a window at (100, 50) lands at
// (110, 70).
static Rect OnScreen(Rect place) {
  if (!state->Window) return place;
  return {state->Window->Place.Position() + place.Position(), place.Size()};
}

static bool IsRepainting() { return state->Event && state->Event->Type == EventType::Repaint; }

void Gui::Label(const Rect& place, const std::string& text, const GuiStyle& style) {
  // OnGUI runs once per event, so without this test a frame with three input events would record
  // the same text four times.
  if (!IsRepainting()) return;
  state->Drawings.push_back({OnScreen(place), style.TextColor * *Color, text, style});
  DrawLog::Add({.Kind = DrawKind::Gui, .Label = text, .Color = style.TextColor * *Color, .Area = OnScreen(place)});
}

void Gui::DrawTexture(const Rect& place, const Ref<Texture>& texture, ScaleMode mode, bool alphaBlend) {
  if (!IsRepainting()) return;
  state->Drawings.push_back({.Area = OnScreen(place), .Color = *Color, .Texture = texture});
  DrawLog::Add({.Kind = DrawKind::Gui, .Source = texture, .Color = *Color, .Area = OnScreen(place)});
}

// The window is a local copy that DragWindow moves during `draw`. The caller has to pass the
// returned place in the next call, or the window jumps back.
Rect Gui::Window(int id, const Rect& place, const std::function<void(int)>& draw, const std::string& title) {
  const platform::Color words = std::exchange(*Color, {0.03f, 0.04f, 0.06f, 0.9f});
  DrawTexture(place, Texture2D::White());  // a dark background keeps the texts readable
  Color = words;
  if (!title.empty()) Label(place, title);
  GuiWindow window{id, place};
  GuiWindow* outer = std::exchange(state->Window, &window);
  // Restores the outer window even when `draw` throws, so that the state never keeps a pointer to
  // the local window.
  ScopeExit leave([outer] { state->Window = outer; });
  draw(id);
  return window.Place;
}

void Gui::DragWindow(const Rect& handle) {
  GuiWindow* window = state->Window;
  const GuiEvent* event = state->Event;
  if (!window || !event) return;
  constexpr int firstWindowControl = 1 << 16;
  // The offset keeps the window with id 0 from getting control 0, which means that nothing is
  // held.
  int control = firstWindowControl + window->Id;
  Vector2 point = event->MousePosition - window->Place.Position();
  // A press counts only while no other control is held, and only where the handle lies within the
  // window.
  if (event->Type == EventType::MouseDown && HotControl == 0 && handle.Contains(point) &&
      Rect({}, window->Place.Size()).Contains(point)) {
    HotControl = control;
    // The grip keeps the window from jumping to the pointer: pressed at (130, 60) in a window at
    // (100, 50), it is (30, 10), and a drag to (200, 100) moves the window to (170, 90).
    state->Grip = point;
  } else if (event->Type == EventType::MouseDrag && HotControl == control) {
    window->Place = {event->MousePosition - state->Grip, window->Place.Size()};
  } else if (event->Type == EventType::MouseUp && HotControl == control) {
    HotControl = 0;
  }
}

}  // namespace platform
