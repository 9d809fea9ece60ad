/*
 * Walks depth first through the given objects and their children, collects enabled colliders and
 * renderers, and joins the boxes of the colliders into one.
 */
#include "extras/fx/vehicle_model/hierarchy_bounds.h"

namespace game {

void HierarchyBounds::Gather(const Objects& objects) {
  colliders.clear();
  renderers.clear();
  for (const Ref<GameObject>& object : objects) GatherFrom(object);
  bounds = ColliderBounds(colliders);
}
// Only appends, so an object listed together with its parent is collected twice. The bounds stay
// unchanged until Gather computes them.
void HierarchyBounds::GatherFrom(const Ref<GameObject>& object) {
  for (const Ref<Collider>& collider : object->GetComponents<Collider>()) {
    if (collider->Enabled) colliders.push_back(collider);
  }
  Ref<Renderer> renderer = object->GetComponent<Renderer>();
  if (renderer && renderer->Enabled) renderers.push_back(renderer);
  for (const Ref<Transform>& child : object->GetTransform()->Children()) GatherFrom(child->GetGameObject());
}
Bounds HierarchyBounds::ColliderBounds(const ColliderList& colliders) {
  if (colliders.empty()) return {};
  // Starts with a real box, since a default one would stretch the result to the origin.
  platform::Bounds whole = colliders.front()->Bounds();
  for (const Ref<Collider>& collider : colliders) whole.Encapsulate(collider->Bounds());
  return whole;
}

}  // namespace game
