#pragma once

#include "framework/framework.h"
#include "platform/ui/image.h"
#include "platform/ui/input_module.h"

namespace game {

/// Makes the pointer events of a user interface that can stand in the world: the pointer is the mouse, one that is
/// moved on a surface, or a ray whose button others hold.
class WorldUiInputModule : public PointerInputModule {
 public:
  enum class ControlMethods {
    ScreenPointer = 0,       // through the mouse
    CameraGaze = 1,          // straight ahead
    VirtualPointer = 2,      // through `PointerPosition`
    CustomRay = 3,           //
    CustomRayWithDelta = 4,  //
    CustomRayAlternate = 5,  //
    Unavailable = 7
  };

  ControlMethods ControlMethod = ControlMethods::ScreenPointer;
  bool GazeClickEnabled = false;  // clicks what is looked at long enough
  Ref<Image> GazeProgressImage;
  float PointerScale = 1;  // of the virtual pointer's moves
  FIELDS(PointerInputModule, ControlMethod, GazeClickEnabled, GazeProgressImage, PointerScale, gazeFillDuration,
         gazeFillDelay)

  float GazeFillDuration() const { return gazeFillDuration; }  // seconds
  void SetGazeFillDuration(float value) { gazeFillDuration = value > 0 ? value : 0; }
  float GazeFillDelay() const { return gazeFillDelay; }
  void SetGazeFillDelay(float value) { gazeFillDelay = value > 0 ? value : 0; }

  Ray CustomRay;
  bool PointerHeld = false;  // the button that goes with the ray
  Ref<GameObject> HoveredObject;

  Vector2 PointerPosition() const { return pointerPosition; }
  Vector2 PointerDelta() const { return pointerPosition - previousPointerPosition; }
  void SetPointerPosition(const Vector2& value) { pointerPosition = previousPointerPosition = value; }

  void Awake() override;
  void Process() override;

  static inline PerRun<bool> DisableOtherModules = true;
  static Ref<WorldUiInputModule> Instance();      // none without an event system
  static Ref<WorldUiInputModule> EnsureActive();  // on the object of the event system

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
