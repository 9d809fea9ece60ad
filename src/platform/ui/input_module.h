#pragma once

#include <map>

#include "platform/ui/event_data.h"
#include "platform/ui/ui_behaviour.h"

namespace platform {

/// Makes events out of input, once per frame. Stands on the object of the event system.
class BaseInputModule : public UIBehaviour {
 public:
  FIELDS(UIBehaviour)
  virtual void Process() = 0;
  virtual void LetGo() {}  // the application lost the focus: presses and drags end
  Ref<EventSystem> GetEventSystem() const;

 protected:
  virtual bool IsMouse() const { return true; }  // what moves the pointer, and is locked with the cursor
  Transform* MakeTransform() const override { return nullptr; }
};

/// Follows the pointers. It is the built-in module as it stands; a subclass has its own `Process`.
class PointerInputModule : public BaseInputModule {
 public:
  FIELDS(BaseInputModule)
  static constexpr int LeftMouse = -1, RightMouse = -2, MiddleMouse = -3;  // fingers count from 0

  void Process() override;
  void LetGo() override;

  /// A pointer as it is in this frame: its place, movement and scrolling, and what lies under it.
  PointerEventData& GetPointerData(int id);

  // The steps of `Process`. Errors of handlers are logged.
  bool SendUpdateEventToSelectedObject();  // these three answer whether the event was used
  bool SendMoveEvent();
  bool SendSubmitEvent();  // submit and cancel
  void ProcessPointers();  // all that mouse and fingers did in this frame, in order, by the steps below
  void ProcessPress(PointerEventData& data, bool pressed, bool released);
  void ProcessMove(PointerEventData& data);  // exit and enter
  void ProcessDrag(PointerEventData& data);

 protected:
  void DeselectIfSelectionChanged(const Ref<GameObject>& pressed, BaseEventData& data);
  void HandlePointerExitAndEnter(PointerEventData& data, const Ref<GameObject>& target);

 private:
  struct Pointer {
    std::unique_ptr<PointerEventData> Data;
    int Frame = -1;  // in which it was brought up to date
    bool IsDown = false;
  };
  Pointer& Find(int id);
  void MoveTo(PointerEventData& data, const Vector2& position);
  void ProcessMouse();
  void ProcessTouches();

  std::map<int, Pointer> pointers;
  float nextMove = 0;  // while a direction is held
  MoveDirection lastMove = MoveDirection::None;
};

}  // namespace platform
