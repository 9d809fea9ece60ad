#pragma once

#include <map>

#include "platform/ui/event_data.h"
#include "platform/ui/ui_behaviour.h"

namespace platform {

/// Converts input to events once per frame. Must be on the same object as the event system.
class BaseInputModule : public UIBehaviour {
 public:
  FIELDS(UIBehaviour)
  virtual void Process() = 0;
  virtual void LetGo() {}  // ends presses and drags when the game loses the focus
  Ref<EventSystem> GetEventSystem() const;

 protected:
  /// Whether the mouse moves the pointer; if so, a locked cursor also locks the pointer.
  virtual bool IsMouse() const { return true; }
  Transform* MakeTransform() const override { return nullptr; }
};

/// Handles the mouse and touches. This is the built-in module; a subclass overrides `Process`.
class PointerInputModule : public BaseInputModule {
 public:
  FIELDS(BaseInputModule)
  static constexpr int LeftMouse = -1, RightMouse = -2, MiddleMouse = -3;  // fingers count from 0

  void Process() override;
  void LetGo() override;

  /// Returns the state of a pointer in this frame: position, movement, scrolling, and the object under the pointer.
  PointerEventData& GetPointerData(int id);

  // Steps of `Process`. Errors of handlers are logged.
  bool SendUpdateEventToSelectedObject();  // returns whether the event was used, as the next two functions do
  bool SendMoveEvent();
  bool SendSubmitEvent();  // sends submit and cancel
  void ProcessPointers();  // handles all mouse and touch input of the frame, in order
  void ProcessPress(PointerEventData& data, bool pressed, bool released);
  void ProcessMove(PointerEventData& data);  // sends exit and enter
  void ProcessDrag(PointerEventData& data);

 protected:
  void DeselectIfSelectionChanged(const Ref<GameObject>& pressed, BaseEventData& data);
  void HandlePointerExitAndEnter(PointerEventData& data, const Ref<GameObject>& target);

 private:
  struct Pointer {
    std::unique_ptr<PointerEventData> Data;
    int Frame = -1;  // frame of the last update
    bool IsDown = false;
  };
  Pointer& Find(int id);
  void MoveTo(PointerEventData& data, const Vector2& position);
  void ProcessMouse();
  void ProcessTouches();

  std::map<int, Pointer> pointers;
  float nextMove = 0;  // time of the next move while a key is held
  MoveDirection lastMove = MoveDirection::None;
};

}  // namespace platform
