/*
 * Moves a camera around a target and switches between views and controls. OrbitCamera keeps Yaw,
 * Pitch and Distance and computes its pose from them while the mouse is in control; automatic
 * rotation changes the pose directly and reads the angles back, so the mouse continues from there.
 * ViewModeCycler holds a pair of functions for each view, and StudioCameraRig enables one of two
 * controls.
 */
#include "devtools/studio/studio_camera.h"

#include "devtools/studio/studio_vehicle.h"
#include "platform/machine/input.h"

namespace game {
namespace {

// With a YawSpeed of 250, a mouse movement of 1 turns the camera by 250 * 0.02 = 5 degrees.
constexpr float MouseFactor = 0.02f;

ViewModeCycler::Mode ModeShowing(const std::vector<Ref<GameObject>>& objects) {
  // Both returned functions hold copies of the list, since they outlive the argument.
  const auto setActive = [objects](bool active) {
    for (const Ref<GameObject>& object : objects) object->SetActive(active);
  };
  return {[=] { setActive(true); }, [=] { setActive(false); }};
}

}  // namespace

void OrbitCamera::Update() {
  if (!Target) return;
  if (!AutoRotate) return FollowMouse();
  GetTransform()->RotateAround(Target->Position(), Vector3::Up, Time::DeltaTime() * AutoRotateSpeed);
  ReadAngles();
}

void OrbitCamera::FollowMouse() {
  Distance -= Input::GetAxis("MouseWheel");
  if (Input::GetMouseButton(0) || Input::GetMouseButton(1)) {
    Yaw += Input::GetAxis("MouseX") * YawSpeed * MouseFactor;
    Pitch -= Input::GetAxis("MouseY") * PitchSpeed * MouseFactor;
    // Wrapped before clamping: -370 becomes -10, which the default limits allow, instead of being
    // clamped to -20.
    if (Pitch < -360) Pitch += 360;
    if (Pitch > 360) Pitch -= 360;
    Pitch = Mathf::Clamp(Pitch, PitchMin, PitchMax);
  }
  // Done without a pressed button too, so that the wheel and a moving target take effect.
  const Quaternion rotation = Quaternion::Euler(Pitch, Yaw, 0);
  GetTransform()->SetLocalRotation(rotation);
  GetTransform()->SetLocalPosition(Target->Position() + rotation * Vector3(0, 0, -Distance));
}

void OrbitCamera::ResetView() {
  if (Home) {
    GetTransform()->SetRotation(Home->Rotation());
    GetTransform()->SetPosition(Home->Position());
    // Keeps the next FollowMouse from jumping back to the old distance.
    if (Target) Distance = Vector3::Distance(Home->Position(), Target->Position());
  }
  ReadAngles();
}

void OrbitCamera::ReadAngles() {
  const Vector3 angles = GetTransform()->LocalEulerAngles();
  // -10 is returned as 350, which the next drag would limit to PitchMax.
  Pitch = angles.X > 180 ? angles.X - 360 : angles.X;
  Yaw = angles.Y;
}

void CameraBackgroundSetter::Run() const {
  Camera->BackgroundColor = Background;
  Debug::Log(Camera->BackgroundColor.ToText());
  Camera->GetGameObject()->SetActive(true);
}

void ViewModeCycler::Start() {
  Modes = {ModeShowing({PrimaryObject->GetGameObject()})};
  for (const Color& color : Entries) {
    Modes.push_back({[setter = CameraBackgroundSetter{SharedObject, color}] { setter.Run(); },
                     [camera = SharedObject] { camera->GetGameObject()->SetActive(false); }});
  }
  Modes.push_back(ModeShowing({LastA, LastB}));
  PrimaryObject->GetGameObject()->SetActive(true);
}

void ViewModeCycler::Next() {
  // The colour views share one camera, so the old view must be switched off first. In the reverse
  // order, the camera would end up inactive.
  At(Modes, Current).Deactivate();
  Current = VehicleSelector::NextIndex(Current, static_cast<int>(Modes.size()));
  Modes[Current].Activate();
}

void StudioCameraRig::SetOrbiting(bool orbits) {
  Orbit->SetEnabled(orbits);
  AltControl->SetEnabled(!orbits);
}

}  // namespace game
