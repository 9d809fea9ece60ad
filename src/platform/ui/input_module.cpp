/*
 * Turns the input of a frame into calls of handler interfaces on game objects. Keys go to the
 * selected object, in the order update, move, submit and cancel, and a used event stops the later
 * key steps but not the pointers. The state of each pointer is kept in `pointers` between frames,
 * so that presses, drags and hovering can be compared with what was there before. `MoveTo` has to
 * run before the press, move and drag steps, because they read the position, delta and raycast it
 * writes.
 */
#include "platform/ui/input_module.h"

#include <algorithm>

#include "platform/core/debug.h"
#include "platform/core/game_object.h"
#include "platform/core/time.h"
#include "platform/machine/cursor.h"
#include "platform/machine/input.h"
#include "platform/ui/event_system.h"
#include "platform/ui/execute_events.h"
#include "platform/ui/move_capture.h"
#include "platform/ui/pointer_reach.h"

namespace platform {
namespace {

// A null target is skipped, so callers can pass the result of a handler search or an emptied field
// without a check.
template <class Handler>
void Tell(const Ref<GameObject>& target, HandlerDataOf<Handler> data) {
  if (target) Guarded(target, [&] { ExecuteEvents::Execute<Handler>(target, data); });
}

/// Returns the object and its ancestors, nearest first.
std::vector<Ref<GameObject>> WithParents(const Ref<GameObject>& object) {
  std::vector<Ref<GameObject>> chain;
  if (!object) return chain;
  for (Ref<Transform> place = object->GetTransform(); place; place = place->Parent()) {
    chain.push_back(place->GetGameObject());
  }
  return chain;
}

/// Offers the arrow key to the list around the selected object. Returns whether the list has used the key.
bool IsTakenByList(const Ref<GameObject>& selected, MoveDirection direction) {
  const auto list = selected ? selected->GetComponentInParent<IMoveCapture>() : nullptr;
  return list && list->TakeMove(direction);
}

bool Contains(const std::vector<Ref<GameObject>>& list, const Ref<GameObject>& object) {
  return std::find(list.begin(), list.end(), object) != list.end();
}

}  // namespace

Ref<EventSystem> BaseInputModule::GetEventSystem() const { return GetComponent<EventSystem>(); }

void PointerInputModule::Process() {
  bool isUsed = SendUpdateEventToSelectedObject();
  if (isUsed) lastMove = MoveDirection::None;                  // the next arrow key counts as newly pressed
  if (IsActive() && GetEventSystem()->SendNavigationEvents) {  // a handler may have disabled this module
    if (!isUsed) isUsed = SendMoveEvent();
    if (!isUsed && IsActive()) SendSubmitEvent();
  }
  if (IsActive()) ProcessPointers();
}

bool PointerInputModule::SendUpdateEventToSelectedObject() {
  BaseEventData data(GetEventSystem());
  Tell<IUpdateSelectedHandler>(data.System->CurrentSelectedGameObject(), &data);
  return data.Used;
}

bool PointerInputModule::SendMoveEvent() {
  constexpr float firstPause = 0.5f, nextPause = 0.1f;  // seconds between two moves while a key is held
  Vector2 way{Input::GetAxis("SelectionX"), Input::GetAxis("SelectionY")};
  MoveDirection direction = MoveDirection::None;
  if (std::max(std::fabs(way.X), std::fabs(way.Y)) > 0.6f) {
    if (std::fabs(way.X) > std::fabs(way.Y)) {
      direction = way.X > 0 ? MoveDirection::Right : MoveDirection::Left;
    } else {
      direction = way.Y > 0 ? MoveDirection::Up : MoveDirection::Down;
    }
  }
  // Stores the direction even when it is None, so releasing the key makes the next press new.
  // Turning directly from Left to Up is new as well and doesn't wait for `nextMove`.
  bool isNew = std::exchange(lastMove, direction) != direction;
  if (direction == MoveDirection::None || (!isNew && Time::UnscaledTime() < nextMove)) return false;
  // A key held from second 0 moves at about 0, 0.5, 0.6 and 0.7, each time in the first frame that
  // reaches `nextMove`.
  nextMove = Time::UnscaledTime() + (isNew ? firstPause : nextPause);
  AxisEventData data(GetEventSystem());
  // Arrow keys turn this on and a pointer press turns it off. `SendSubmitEvent` reads it, so after
  // a press Submit does nothing until an arrow key is used, unless `SubmitsUnseen` is set.
  data.System->ShowsSelection = true;
  data.MoveVector = way;
  data.MoveDir = direction;
  const Ref<GameObject> selected = data.System->CurrentSelectedGameObject();
  if (IsTakenByList(selected, direction)) return data.Used;
  if (selected && !PointerReach::Includes(*selected)) {
    data.System->SetSelectedGameObject(nullptr, &data);  // a window has opened in front of the control
  } else {
    Tell<IMoveHandler>(selected, &data);
  }
  return data.Used;
}

bool PointerInputModule::SendSubmitEvent() {
  BaseEventData data(GetEventSystem());
  const Ref<GameObject> selected = data.System->CurrentSelectedGameObject();
  const bool submits = data.System->ShowsSelection || data.System->SubmitsUnseen;
  if (submits && selected && Input::GetButtonDown("Submit") && PointerReach::Includes(*selected)) {
    Tell<ISubmitHandler>(selected, &data);
  }
  // Reads the selection again, because the submit handler may have changed it. Cancel doesn't
  // depend on `ShowsSelection` or on the reach of the pointer.
  if (Input::GetButtonDown("Cancel")) Tell<ICancelHandler>(data.System->CurrentSelectedGameObject(), &data);
  return data.Used;
}

PointerInputModule::Pointer& PointerInputModule::Find(int id) {
  // Creates the entry on first use. References to a map's entries stay valid when others are
  // added, so callers may keep one while further pointers appear.
  Pointer& pointer = pointers[id];
  if (!pointer.Data) {
    pointer.Data = std::make_unique<PointerEventData>(GetEventSystem());
    pointer.Data->PointerId = id;
    // The ids -1, -2 and -3 become the button values 0, 1 and 2.
    if (id < 0) pointer.Data->Button = static_cast<PointerButton>(LeftMouse - id);
  }
  return pointer;
}

PointerEventData& PointerInputModule::GetPointerData(int id) {
  Pointer& pointer = Find(id);
  // Only the first call in a frame updates the pointer. Later calls return the same data,
  // including a `Used` flag set in the meantime.
  if (std::exchange(pointer.Frame, Time::FrameCount()) == Time::FrameCount()) return *pointer.Data;
  pointer.Data->Used = false;
  pointer.Data->ScrollDelta = {};
  if (id >= 0) {
    if (id < Input::TouchCount()) MoveTo(*pointer.Data, Input::GetTouch(id).Position);
    return *pointer.Data;
  }
  for (const InputEvent& event : Input::Events()) {
    if (event.What == InputEvent::Kind::Scroll) pointer.Data->ScrollDelta += event.Delta;
  }
  MoveTo(*pointer.Data, static_cast<Vector2>(Input::MousePosition()));
  return *pointer.Data;
}

void PointerInputModule::MoveTo(PointerEventData& data, const Vector2& position) {
  // Cleared before the lock check, so a locked mouse keeps its position but has no movement.
  // `ProcessDrag` then sends nothing.
  data.Delta = {};
  data.PointerCurrentRaycast = {};
  // A locked pointer hits nothing.
  if (data.PointerId < 0 && IsMouse() && *Cursor::LockState == CursorLockMode::Locked) return;
  data.Delta = position - data.Position;
  data.Position = position;
  if (!data.System) return;
  std::vector<RaycastResult> results;
  data.System->RaycastAll(data, results);
  if (!results.empty()) data.PointerCurrentRaycast = results.front();
}

void PointerInputModule::ProcessPointers() {
  ProcessMouse();
  ProcessTouches();
}

void PointerInputModule::ProcessMouse() {
  PointerEventData& left = *Find(LeftMouse).Data;
  // All three buttons share one position and one raycast, but only the left pointer sends enter
  // and exit, so an object isn't entered three times. Drags are handled for each button, as each
  // can hold its own object.
  auto moveTo = [&](const Vector2& position) {
    MoveTo(left, position);
    for (int id : {RightMouse, MiddleMouse}) {
      PointerEventData& other = *Find(id).Data;
      other.Delta = left.Delta;
      other.Position = left.Position;
      other.PointerCurrentRaycast = left.PointerCurrentRaycast;
    }
    ProcessMove(left);
    for (int id : {LeftMouse, RightMouse, MiddleMouse}) ProcessDrag(*Find(id).Data);
  };
  // Loops over a copy, so the loop doesn't depend on what handlers do to the input list.
  for (const InputEvent& event : std::vector(Input::Events())) {
    if (!IsActive()) return;
    int button = static_cast<int>(event.Key) - static_cast<int>(KeyCode::Mouse0);
    switch (event.What) {
      case InputEvent::Kind::PointerMove:
        moveTo(event.Position);
        break;
      case InputEvent::Kind::MouseDown:
      case InputEvent::Kind::MouseUp:
        // Mouse0 to Mouse2 give 0 to 2 and map to the ids -1 to -3. The limit is -1 - -3 = 2, so
        // further buttons are ignored.
        if (button > LeftMouse - MiddleMouse) break;
        // Moves first, so that the press or release hits what is under the position of this event
        // and not under the last one of the frame.
        moveTo(event.Position);
        ProcessPress(*Find(LeftMouse - button).Data, event.What == InputEvent::Kind::MouseDown,
                     event.What == InputEvent::Kind::MouseUp);
        break;
      case InputEvent::Kind::Scroll:
        moveTo(event.Position);
        left.ScrollDelta = event.Delta;
        Tell<IScrollHandler>(ExecuteEvents::GetEventHandler<IScrollHandler>(left.PointerCurrentRaycast.GameObject),
                             &left);
        left.ScrollDelta = {};
        break;
      default:
        break;
    }
  }
  if (IsActive()) moveTo(static_cast<Vector2>(Input::MousePosition()));  // objects can move under a resting pointer
}

void PointerInputModule::ProcessTouches() {
  for (int id = 0; id < Input::TouchCount(); ++id) {
    Pointer& pointer = Find(id);
    MoveTo(*pointer.Data, Input::GetTouch(id).Position);
    // The press is sent only in the first frame of a touch. It also sets the delta to zero, so the
    // jump from the previous touch with this id can't start a drag below.
    if (!std::exchange(pointer.IsDown, true)) ProcessPress(*pointer.Data, true, false);
    ProcessMove(*pointer.Data);
    ProcessDrag(*pointer.Data);
  }
  for (auto& [id, pointer] : pointers) {
    // Mouse ids are negative and therefore skipped here. If two touches become one, id 1 is no
    // longer below the count and is released once, at its last position.
    if (id < Input::TouchCount() || !std::exchange(pointer.IsDown, false)) continue;
    ProcessPress(*pointer.Data, false, true);
    HandlePointerExitAndEnter(*pointer.Data, nullptr);
  }
}

void PointerInputModule::ProcessPress(PointerEventData& data, bool pressed, bool released) {
  constexpr float doubleClick = 0.3f;
  Ref<GameObject> over = data.PointerCurrentRaycast.GameObject;
  if (pressed) {
    if (data.System) data.System->ShowsSelection = false;
    data.EligibleForClick = true;
    data.Delta = {};
    data.Dragging = false;
    data.UseDragThreshold = true;
    data.PressPosition = data.Position;
    data.PointerPressRaycast = data.PointerCurrentRaycast;
    HandlePointerExitAndEnter(data, over);
    // Must come before the pointer-down event, or it would clear a selection made by that handler.
    DeselectIfSelectionChanged(over, data);

    Ref<GameObject> target = ExecuteEvents::GetEventHandler<IPointerDownHandler>(over);
    // An object that handles only clicks is still remembered as pressed, which the click on
    // release requires.
    if (!target) target = ExecuteEvents::GetEventHandler<IPointerClickHandler>(over);
    float now = Time::UnscaledTime();
    // Presses of one object at 1.0, 1.2 and 1.4 seconds count 1, 2 and 3; another at 1.8 counts 1
    // again. The time runs from press to press.
    data.ClickCount =
        target && target == data.LastPress && now - data.ClickTime < doubleClick ? data.ClickCount + 1 : 1;
    data.ClickTime = now;
    data.PointerPress = target;
    data.RawPointerPress = over;
    data.PointerDrag = ExecuteEvents::GetEventHandler<IDragHandler>(over);
    Tell<IPointerDownHandler>(target, &data);
    Tell<IInitializePotentialDragHandler>(data.PointerDrag, &data);
  }
  if (released) {
    Tell<IPointerUpHandler>(data.PointerPress, &data);
    // A click needs the release to be over the same click handler as the press. An object that
    // handles both click and drag can still get its click after a drag, and then no drop is sent.
    if (data.EligibleForClick && data.PointerPress &&
        data.PointerPress == ExecuteEvents::GetEventHandler<IPointerClickHandler>(over)) {
      Tell<IPointerClickHandler>(data.PointerPress, &data);
    } else if (data.Dragging) {
      Tell<IDropHandler>(ExecuteEvents::GetEventHandler<IDropHandler>(over), &data);
    }
    data.EligibleForClick = false;
    // Kept for the click count of the next press. It is null if a drag has taken the press away,
    // so that press starts again at 1.
    data.LastPress = std::exchange(data.PointerPress, nullptr);
    data.RawPointerPress = nullptr;
    if (std::exchange(data.Dragging, false)) Tell<IEndDragHandler>(data.PointerDrag, &data);
    data.PointerDrag = nullptr;
  }
}

void PointerInputModule::ProcessMove(PointerEventData& data) {
  HandlePointerExitAndEnter(data, data.PointerCurrentRaycast.GameObject);
}

void PointerInputModule::ProcessDrag(PointerEventData& data) {
  if (!data.PointerDrag || !data.System || data.Delta.Equals({})) return;
  if (!data.Dragging) {
    auto threshold = static_cast<float>(data.System->PixelDragThreshold);
    // Compares squares to avoid a root. With a threshold of 10, an offset of (6, 7) gives 85 and
    // waits, while (6, 8) gives 100 and starts the drag. The offset is measured from the press,
    // not summed over the path.
    if (data.UseDragThreshold && (data.Position - data.PressPosition).SqrMagnitude() < threshold * threshold) return;
    data.Dragging = true;
    Tell<IBeginDragHandler>(data.PointerDrag, &data);
  }
  if (data.PointerPress != data.PointerDrag) {  // a drag ends the press of another object
    data.EligibleForClick = false;
    // Later calls in the same drag find `PointerPress` already null, so the up event is sent once.
    Tell<IPointerUpHandler>(std::exchange(data.PointerPress, nullptr), &data);
    data.RawPointerPress = nullptr;
  }
  Tell<IDragHandler>(data.PointerDrag, &data);
}

void PointerInputModule::LetGo() {
  for (auto& [id, pointer] : pointers) {
    pointer.IsDown = false;
    // Without eligibility and raycast, the release below sends the up and end-drag events but
    // neither a click nor a drop on the object last under the pointer.
    pointer.Data->EligibleForClick = false;
    pointer.Data->PointerCurrentRaycast = {};
    ProcessPress(*pointer.Data, false, true);
    HandlePointerExitAndEnter(*pointer.Data, nullptr);
  }
}

void PointerInputModule::DeselectIfSelectionChanged(const Ref<GameObject>& pressed, BaseEventData& data) {
  // Compares the nearest object that can be selected, so pressing a child of the selected control
  // keeps the selection. This only deselects; selecting is left to the handlers.
  Ref<GameObject> target = ExecuteEvents::GetEventHandler<ISelectHandler>(pressed);
  if (data.System && target != data.System->CurrentSelectedGameObject()) {
    Guarded(data.System, [&] { data.System->SetSelectedGameObject(nullptr, &data); });
  }
}

void PointerInputModule::HandlePointerExitAndEnter(PointerEventData& data, const Ref<GameObject>& target) {
  // A null target doesn't return early, so whatever is still in `Hovered` gets its exit event.
  if (target && target == data.PointerEnter) return;
  data.PointerEnter = target;
  // Both lists are fixed before any handler runs, since `Hovered` changes in the loops. Moving
  // from a button to an icon in the same panel exits the button and enters the icon; the panel is
  // in both lists and gets no event.
  std::vector<Ref<GameObject>> under = WithParents(target), hovered = *data.Hovered;
  for (auto& object : hovered) {
    if (Contains(under, object)) continue;
    std::erase(*data.Hovered, object);
    Tell<IPointerExitHandler>(object, &data);
  }
  for (auto& object : under) {
    if (Contains(hovered, object)) continue;
    data.Hovered->push_back(object);
    Tell<IPointerEnterHandler>(object, &data);
  }
}

}  // namespace platform
