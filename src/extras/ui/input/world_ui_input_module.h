#pragma once

#include "framework/framework.h"
#include "platform/ui/image.h"
#include "platform/ui/input_module.h"

namespace game {

/// Creates pointer events for a user interface that can be part of the world. `ControlMethod` selects what moves the
/// pointer.
class WorldUiInputModule : public PointerInputModule {
 public:
  enum class ControlMethods {
    ScreenPointer = 0,       // the mouse
    CameraGaze = 1,          // the viewing direction of the camera
    VirtualPointer = 2,      // `PointerPosition`
    CustomRay = 3,           // the field `CustomRay`
    CustomRayWithDelta = 4,  // like `CustomRay`; also tells drags on curved canvases how far the ray has moved
    CustomRayAlternate = 5,  // works exactly like `CustomRay`
    Unavailable = 7
  };

  ControlMethods ControlMethod = ControlMethods::ScreenPointer;
  bool GazeClickEnabled = false;  // clicks an object after looking at it for a while
  Ref<Image> GazeProgressImage;
  float PointerScale = 1;  // scales the movement of the virtual pointer
  FIELDS(PointerInputModule, ControlMethod, GazeClickEnabled, GazeProgressImage, PointerScale, gazeFillDuration,
         gazeFillDelay)

  float GazeFillDuration() const { return gazeFillDuration; }  // seconds
  void SetGazeFillDuration(float value) { gazeFillDuration = value > 0 ? value : 0; }
  float GazeFillDelay() const { return gazeFillDelay; }
  void SetGazeFillDelay(float value) { gazeFillDelay = value > 0 ? value : 0; }

  Ray CustomRay;
  bool PointerHeld = false;  // whether the button of the ray or gaze is held
  Ref<GameObject> HoveredObject;

  Vector2 PointerPosition() const { return pointerPosition; }
  Vector2 PointerDelta() const { return pointerPosition - previousPointerPosition; }
  void SetPointerPosition(const Vector2& value) { pointerPosition = previousPointerPosition = value; }

  void Awake() override;
  void Process() override;

  static inline PerRun<bool> DisableOtherModules = true;
  static Ref<WorldUiInputModule> Instance();      // null if there is no event system
  static Ref<WorldUiInputModule> EnsureActive();  // adds the module to the event system if necessary

 protected:
  bool IsMouse() const override { return ControlMethod == ControlMethods::ScreenPointer; }
  virtual void UpdateRayPointer() { ProcessPointer(); }
  void ProcessPointer();

 private:
  void UpdatePointer();
  void MoveVirtualPointer();

  float gazeFillDuration = 2, gazeFillDelay = 1;
  bool pointerWasHeld = false;
  Vector2 lastMousePosition, pointerPosition, previousPointerPosition;
};

}  // namespace game
