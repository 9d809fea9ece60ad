/*
 * Turns objects towards a camera, either through an inserted pivot or directly.
 */
#include "fx/motion/object_facing.h"

namespace game {

REGISTER(KeepUpright);

void CameraFacingPivot::Start() {
  if (UseMainCamera) {
    LookCamera = Camera::Main();
    FaceCamera = true;
  }
  // Without a camera no pivot is made, and Update then does nothing.
  if (!LookCamera) return;
  Ref<Transform> own = GetTransform(), parent = own->Parent();
  Pivot = GameObject::Create("Pivot of " + GetGameObject()->Name());
  // The pivot takes the object's position before it becomes the parent, so later turns happen
  // around the object's own place.
  Pivot->GetTransform()->SetPosition(own->Position());
  own->SetParent(Pivot->GetTransform());
  Pivot->GetTransform()->SetParent(parent);
}
void CameraFacingPivot::Update() {
  if (!Pivot || !LookCamera || !FaceCamera) return;
  Quaternion view = LookCamera->GetTransform()->Rotation();
  Ref<Transform> pivot = Pivot->GetTransform();
  // The pivot looks against the camera's view direction, which keeps it parallel to the screen
  // even at its edge.
  pivot->LookAt(pivot->Position() + view * Vector3::Back, view * Vector3::Up);
}

/// Searches in each frame, because the camera of a map can be created after its scenery.
void LookAtCamera::Update() {
  if (!Target && Camera::Main()) Target = Camera::Main()->GetTransform();
  if (!Target) return;
  Transform& place = *GetTransform();
  place.LookAt(Target->Position());
  if (YawOnly) place.SetEulerAngles({0, place.EulerAngles().Y, 0});
}

}  // namespace game
