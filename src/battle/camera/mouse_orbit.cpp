#include "battle/camera/mouse_orbit.h"

#include "battle/input/action_names.h"
#include "framework/scene/pose.h"
#include "platform/ui/gui.h"

namespace game {

REGISTER(MouseOrbitBehaviour);

void MouseOrbitBehaviour::ReadAngles() {
  Vector3 angles = GetTransform()->LocalEulerAngles();
  // The transform returns 350 for an angle of -10. The next drag would limit 350 to MaxPitch.
  Pitch = angles.X > 180 ? angles.X - 360 : angles.X;
  Yaw = angles.Y;
}

void MouseOrbitBehaviour::Update() {
  constexpr float step = 0.02f;  // seconds, independent of the length of the frame
  if (*Gui::HotControl != 0 || Input::GetKey(KeyCode::LeftShift) || Input::GetKey(KeyCode::RightShift)) return;
  bool isMoving = Input::GetMouseButton(PointerAxes::RightButton);
  if (isMoving || Input::GetMouseButton(PointerAxes::LeftButton)) {
    Yaw += Input::GetAxis(PointerAxes::MouseX) * YawSpeed * step;
    Pitch = ClampAngle(Pitch - Input::GetAxis(PointerAxes::MouseY) * PitchSpeed * step, MinPitch, MaxPitch);
  }
  GetTransform()->SetLocalEulerAngles({Pitch, Yaw, 0});
  if (!isMoving) return;
  Vector3 move(Input::GetAxis(PointerAxes::Sideways), Input::GetAxis(PointerAxes::Upwards),
               Input::GetAxis(PointerAxes::Forward));
  GetTransform()->Translate(move * MoveSpeed);
}

}  // namespace game
