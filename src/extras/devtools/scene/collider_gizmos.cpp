/*
 * Draws an object's box and sphere colliders as a filled body with a wire outline, and at start
 * logs and clears rotation and scale on a box collider's object.
 */
#include "extras/devtools/scene/collider_gizmos.h"

#include "platform/graphics/gizmos.h"
#include "platform/physics/collider.h"

namespace game {

void ColliderGizmos::OnDrawGizmos() {
  if (!Show) return;
  if (Ref<BoxCollider> box = GetComponent<BoxCollider>()) {
    // The offset is added unrotated and unscaled, which fits an object that ColliderTransformCheck
    // has reset.
    Center = GetTransform()->Position() + box->Center;
    Size = GetTransform()->LocalScale();
    // The gizmo colour is shared state that the following draw calls use, so it is set before each
    // of them.
    Gizmos::Color = FillColor;
    Gizmos::DrawCube(Center, Size);
    Gizmos::Color = WireColor;
    Gizmos::DrawWireCube(Center, Size);
  }
  if (Ref<SphereCollider> sphere = GetComponent<SphereCollider>()) {
    Center = GetTransform()->Position() + sphere->Center;
    Gizmos::Color = FillColor;
    Gizmos::DrawSphere(Center, sphere->Radius);
    Gizmos::Color = WireColor;
    Gizmos::DrawWireSphere(Center, sphere->Radius);
  }
}

void ColliderTransformCheck::Start() {
  // Needs a BoxCollider on the same object.
  Ref<Transform> transform = GetComponent<BoxCollider>()->GetTransform();
  if (transform->Rotation() != Quaternion::Identity) {
    Debug::LogWarning("The object of a box collider must not be rotated", this);
    transform->SetRotation(Quaternion::Identity);
  }
  if (transform->LocalScale() != Vector3::One) {
    Debug::LogWarning("The object of a box collider must not be scaled", this);
    transform->SetLocalScale(Vector3::One);
  }
}

}  // namespace game
