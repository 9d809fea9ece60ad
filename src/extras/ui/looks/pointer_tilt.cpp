/*
 * Tilts the object and shifts its two layers according to where the pointer lies relative to it.
 * Update chooses one path a frame: with Follow set, FollowPointer eases `smoothed` towards the
 * pointer and derives the angles and layer offsets from it; otherwise ReturnToRest turns the
 * angles back to zero. Start places `smoothed` on the object itself, so the first tilt grows from
 * rest.
 */
#include "extras/ui/looks/pointer_tilt.h"

#include "platform/graphics/camera.h"
#include "platform/machine/input.h"
#include "platform/machine/screen.h"
#include "platform/ui/canvas.h"
#include "platform/ui/rect_transform.h"
#include "services/math/angle_stepper.h"

namespace game {

void PointerTilt::Start() {
  camera = GetComponentInParent<Canvas>()->WorldCamera;
  smoothed = ScreenPosition();
}

Vector2 PointerTilt::ScreenPosition() const {
  Vector3 place = GetTransform()->Position();
  if (camera) place = camera->WorldToScreenPoint(place);  // without a camera, one unit is one pixel
  return {place.X, place.Y};
}

void PointerTilt::Update() {
  if (Follow) {
    FollowPointer();
  } else {
    ReturnToRest();
  }
}

void PointerTilt::FollowPointer() {
  Rect area =
      Area ? Area->Rect() : Rect(0, 0, static_cast<float>(Screen::Width()), static_cast<float>(Screen::Height()));
  Vector2 own = ScreenPosition();
  Vector3 pointer = Input::MousePosition();
  // The clamp stops a long frame from overshooting the pointer. At speed 20, a frame of 0.016 s
  // covers 0.32 of the remaining distance.
  smoothed += (Vector2(pointer.X, pointer.Y) - smoothed) * Mathf::Clamp01(Time::DeltaTime() * FollowSpeed);
  float u = Mathf::Clamp((smoothed.X - own.X) / area.Width, -1, 1);
  float v = Mathf::Clamp((smoothed.Y - own.Y) / area.Height, -1, 1);
  GetTransform()->SetEulerAngles({v * TiltDegrees, -u * TiltDegrees, 0});
  if (LayerNear) LayerNear->SetAnchoredPosition({-u * NearOffset + 2.6f, -v * NearOffset});
  if (LayerFar) LayerFar->SetAnchoredPosition({-u * FarOffset, -v * FarOffset});
}

void PointerTilt::ReturnToRest() {
  Vector3 angles = GetTransform()->EulerAngles();
  if (angles.Y == 0 && (!Area || angles.X == 0)) return;
  // Ten full tilts per second, so a full tilt is undone in about a tenth of a second.
  float step = Time::DeltaTime() * TiltDegrees * 10;
  GetTransform()->SetEulerAngles(
      {MathExt::MoveTowardsAngle(angles.X, 0, step), MathExt::MoveTowardsAngle(angles.Y, 0, step), 0});
}

}  // namespace game
