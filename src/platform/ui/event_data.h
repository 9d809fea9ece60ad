#pragma once

#include <memory>
#include <vector>

#include "platform/core/ref.h"
#include "platform/core/vector.h"

namespace platform {

class BaseRaycaster;
class Camera;
class EventSystem;
class GameObject;

struct BaseEventData {
  explicit BaseEventData(const Ref<EventSystem>& system = {});
  virtual ~BaseEventData();
  Ref<EventSystem> System;
  bool Used = false;  // set by a handler to keep others from answering the same input
};

enum class MoveDirection { Left, Up, Right, Down, None };

struct AxisEventData : BaseEventData {
  using BaseEventData::BaseEventData;
  Vector2 MoveVector;
  MoveDirection MoveDir = MoveDirection::None;
};

/// What a raycaster found at the pointer.
struct RaycastResult {
  Ref<platform::GameObject> GameObject;  // none: nothing
  Ref<BaseRaycaster> Module;
  int Depth = 0, SortingOrder = 0;
  float Distance = 0;
  explicit operator bool() const { return Module && GameObject; }
};

enum class PointerButton { Left, Right, Middle };

/// One pointer: the mouse with one of its buttons, or a finger. Lives as long as its input module.
struct PointerEventData : BaseEventData {
  explicit PointerEventData(const Ref<EventSystem>& system = {});

  int PointerId = -1;  // fingers from 0; -1, -2, -3: left, right, middle mouse button
  PointerButton Button = PointerButton::Left;
  Vector2 Position, Delta, PressPosition, ScrollDelta;  // in pixels of the screen, from its lower left corner
  int ClickCount = 0;
  float ClickTime = 0;  // unscaled
  bool Dragging = false, UseDragThreshold = true, EligibleForClick = false;
  Ref<GameObject> PointerEnter;     // the topmost object under the pointer
  Ref<GameObject> PointerPress;     // what took the press
  Ref<GameObject> LastPress;        // what took the one before
  Ref<GameObject> RawPointerPress;  // what lay under the press
  Ref<GameObject> PointerDrag;      // what takes the drag
  RaycastResult PointerCurrentRaycast, PointerPressRaycast;
  std::shared_ptr<std::vector<Ref<GameObject>>> Hovered;  // all that know the pointer above them

  Ref<Camera> PressEventCamera() const;  // through which the pressed object is seen
};

}  // namespace platform
