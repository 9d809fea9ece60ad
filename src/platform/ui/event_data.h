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
  bool Used = false;  // set by a handler, so that other code ignores the input
};

enum class MoveDirection { Left, Up, Right, Down, None };

struct AxisEventData : BaseEventData {
  using BaseEventData::BaseEventData;
  Vector2 MoveVector;
  MoveDirection MoveDir = MoveDirection::None;
};

/// Describes the object that a raycaster has found under the pointer.
struct RaycastResult {
  Ref<platform::GameObject> GameObject;  // null if nothing was found
  Ref<BaseRaycaster> Module;
  int Depth = 0, SortingOrder = 0;
  float Distance = 0;
  explicit operator bool() const { return Module && GameObject; }
};

enum class PointerButton { Left, Right, Middle };

/// Describes a pointer: the mouse with one of its buttons, or a finger. Exists as long as its input module.
struct PointerEventData : BaseEventData {
  explicit PointerEventData(const Ref<EventSystem>& system = {});

  int PointerId = -1;  // fingers count from 0; -1, -2 and -3 are the left, right and middle mouse button
  PointerButton Button = PointerButton::Left;
  Vector2 Position, Delta, PressPosition, ScrollDelta;  // in pixels of the screen, from its lower left corner
  int ClickCount = 0;
  float ClickTime = 0;  // unscaled time of the last press
  bool Dragging = false, UseDragThreshold = true, EligibleForClick = false;
  Ref<GameObject> PointerEnter;     // the topmost object under the pointer
  Ref<GameObject> PointerPress;     // object that handles the press
  Ref<GameObject> LastPress;        // object that has handled the previous press
  Ref<GameObject> RawPointerPress;  // object under the pointer at the press
  Ref<GameObject> PointerDrag;      // object that handles the drag
  RaycastResult PointerCurrentRaycast, PointerPressRaycast;
  std::shared_ptr<std::vector<Ref<GameObject>>> Hovered;  // objects that the pointer has entered

  Ref<Camera> PressEventCamera() const;  // camera that shows the pressed object
};

}  // namespace platform
