/*
 * Helps to check colliders by eye and by hand in a running scene. One behaviour draws the shapes,
 * one resets the turn and scale of a box collider's object at the start, and one turns mouse
 * clicks into ground effects. They share no state.
 */
#include "devtools/physics/collider_inspection.h"

#include "battle/world/objects/ground_object.h"
#include "platform/graphics/camera.h"
#include "platform/graphics/gizmos.h"
#include "platform/machine/input.h"
#include "platform/physics/physics.h"

namespace game {

void ColliderGizmos::OnDrawGizmos() {
  if (!Show) return;
  if (Ref<BoxCollider> box = GetComponent<BoxCollider>()) {
    Center = GetTransform()->Position() + box->Center;
    Size = GetTransform()->LocalScale();
    // The colour is global and applies to the draw calls after it, so it is set anew before the
    // fill and before the outline.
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

// Needs a BoxCollider on the same object. Rotation is compared in the world, scale relative to the
// parent.
void ColliderTransformCheck::Start() {
  Ref<Transform> transform = GetComponent<BoxCollider>()->GetTransform();
  if (transform->Rotation() != Quaternion::Identity) {
    Debug::LogWarning("The object of a box collider must not be turned", this);
    transform->SetRotation(Quaternion::Identity);
  }
  if (transform->LocalScale() != Vector3::One) {
    Debug::LogWarning("The object of a box collider must not be scaled", this);
    transform->SetLocalScale(Vector3::One);
  }
}

void ClickEffectTester::Update() {
  if (!Input::GetKeyDown(KeyCode::Mouse0)) return;
  RaycastHit hit;
  if (!Physics::Raycast(Camera::Main()->ScreenPointToRay(Input::MousePosition()), hit)) return;
  // The effect is played by the GroundObject beside this behaviour, whatever object the ray has
  // hit.
  GetComponent<GroundObject>()->PlayEffectAt(hit.Point, false);
  Debug::Log("The click played the effect");
}

}  // namespace game
