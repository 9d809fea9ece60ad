/*
 * Finds its camera by name if it has none yet, then moves the target smoothly toward the pointer's
 * place in the world.
 */
#include "extras/fx/motion/cursor_follower.h"

#include "platform/graphics/camera.h"
#include "platform/machine/input.h"

namespace game {

REGISTER(CursorFollower);

void CursorFollower::Update() {
  if (!ViewCamera) {
    Ref<GameObject> object = GameObject::Find(CameraName);
    // Without the camera the target stays where it is, and the next update searches again.
    if (!object) return;
    ViewCamera = object->GetComponent<Camera>();
  }
  const Vector3 mouse = Input::MousePosition();
  const Vector3 place = ViewCamera->ScreenToWorldPoint({mouse.X + Offset.X, mouse.Y + Offset.Y, Depth});
  Target->SetPosition(
      Vector3::SmoothDamp(Target->Position(), place, Velocity, SmoothTime, Mathf::Infinity, Time::DeltaTime()));
}

}  // namespace game
