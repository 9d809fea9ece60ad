/*
 * Looks up the collider parts of a vehicle by object name below a root, so a prefab has to keep
 * the expected names. The other lookups go through one search, which throws if nothing matches,
 * and then take the collider from the object found.
 */
#include "battle/vehicle/body/vehicle_colliders.h"

namespace game {

REGISTER(VehicleColliders);

ChildNotFoundException::ChildNotFoundException(const Ref<Object>& parent, std::string childName)
    : Error("no object below " + parent->ToText() + " is named " + childName),
      Parent(parent),
      ChildName(std::move(childName)) {}

Ref<GameObject> VehicleColliders::FindChild(const Ref<GameObject>& root, std::string_view name) {
  for (const Ref<Transform>& transform : root->GetComponentsInChildren<Transform>(true)) {
    // The first match wins, so a name should occur once below the root.
    if (EqualsIgnoreCase(transform->Name(), name)) return transform->GetGameObject();
  }
  throw ChildNotFoundException(root, std::string(name));
}

Ref<BoxCollider> VehicleColliders::BoundsCollider(const Ref<GameObject>& root) {
  return FindChild(root, Names[0])->GetComponent<BoxCollider>();
}
// `Center` is relative to the box's own object, so the transform has to bring it into world space.
static Vector3 CentreOf(const BoxCollider& box) { return box.GetTransform()->TransformPoint(box.Center); }
Vector3 VehicleColliders::BoundsCentre(const Ref<GameObject>& root) { return CentreOf(*BoundsCollider(root)); }
Vector3 BodyCollidersComponent::BoundsCentre() const { return CentreOf(*BoundsCollider); }
Ref<Collider> VehicleColliders::PartCollider(const Ref<GameObject>& root, int index) {
  // Only "Zone", "Body" and "Target" qualify: 1 is merely a parent object and 5 the turret.
  if (index < 2 || index > 4) throw ArgumentRangeError("there is no part collider " + std::to_string(index));
  return FindChild(root, Names[index])->GetComponent<Collider>();
}
void VehicleColliders::DisableBoundsCollider(const Ref<GameObject>& root) { BoundsCollider(root)->Enabled = false; }

}  // namespace game
