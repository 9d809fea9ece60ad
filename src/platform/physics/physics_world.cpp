/*
 * Keeps the list of colliders and bodies, and a tree over the boxes of the placed shapes. Adding
 * or moving a collider just marks its place as stale; Refresh later places the stale ones, finds
 * the body each belongs to and updates the tree. A collider's index serves as its key in the list,
 * the tree and the stale queue, so it stays the same until the collider is removed. Changes that
 * could disturb resting bodies wake those nearby.
 */
#include "platform/physics/physics_world.h"

#include "platform/core/per_run.h"
#include "platform/core/transform.h"

namespace platform {

PhysicsWorld& PhysicsWorld::Current() {
  static PerRun<PhysicsWorld> world;
  return world;
}

// The object itself is searched first and then its parents, so the nearest body wins.
Rigidbody* BodyAbove(const GameObject& object) {
  Ref<Transform> transform = object.GetTransform();
  for (const GameObject* each = &object; each;) {
    for (Component* component : each->Components()) {
      if (component->Class().Is(ClassOf<Rigidbody>())) return static_cast<Rigidbody*>(component);
    }
    transform = transform->Parent();
    each = transform ? transform->GetGameObject().Pointer() : nullptr;
  }
  return nullptr;
}

void PhysicsWorld::Add(Collider& collider) {
  if (collider.worldIndex >= 0) return;
  // Reuses the place of a removed collider before the list grows, so other indexes stay valid.
  if (freePlaces.empty()) {
    freePlaces.push_back(static_cast<int>(colliders.size()));
    colliders.emplace_back();
  }
  int index = collider.worldIndex = freePlaces.back();
  freePlaces.pop_back();
  colliders[index] = {&collider, collider.GetGameObject().Pointer()};
  collider.FollowMoves();
  MarkStale(index);
}

void PhysicsWorld::Remove(Collider& collider) {
  int index = std::exchange(collider.worldIndex, -1);
  if (index < 0) return;
  PlacedCollider& place = colliders[index];
  if (place.Body) place.Body->foundCenter.reset();
  // A queued index without a collider would make Place follow a null pointer.
  if (place.IsStale) std::erase(stale, index);
  if (place.Shape.Is != ColliderShape::Kind::None) {
    // Taken out of the tree before neighbours are woken, so the search does not find the collider
    // itself. The record is cleared last because its box is still needed.
    tree.Remove(index);
    WakeNear(place.Shape.Box);
  }
  place = {};
  freePlaces.push_back(index);
}

void PhysicsWorld::Add(Rigidbody& body) {
  if (body.worldIndex >= 0) return;
  body.worldIndex = static_cast<int>(bodies.size());
  bodies.push_back(&body);
  body.FollowMoves();
  areBodiesNew = true;
}

void PhysicsWorld::Remove(Rigidbody& body) {
  if (body.worldIndex < 0) return;
  bodies.erase(bodies.begin() + body.worldIndex);
  // Bodies keep their order and close the gap, unlike colliders: after removing index 2 of 5,
  // bodies 3 and 4 become 2 and 3.
  for (std::size_t i = body.worldIndex; i < bodies.size(); ++i) bodies[i]->worldIndex = static_cast<int>(i);
  body.worldIndex = -1;
  for (PlacedCollider& place : colliders) {
    if (place.Body == &body) place.Body = nullptr;
  }
  // Colliders that lost this body may belong to another one higher up, which the next Refresh
  // looks for.
  areBodiesNew = true;
}

const PlacedCollider* PhysicsWorld::Find(const Collider& collider) const {
  return collider.worldIndex < 0 ? nullptr : &colliders[collider.worldIndex];
}

void PhysicsWorld::NoteMove(Collider& collider) {
  if (collider.worldIndex >= 0) MarkStale(collider.worldIndex);
}

void PhysicsWorld::MarkStale(int index) {
  // The flag keeps an index from being queued twice, however often the collider moves between
  // refreshes.
  if (!std::exchange(colliders[index].IsStale, true)) stale.push_back(index);
}

void PhysicsWorld::Refresh() {
  // The scan over all colliders runs just when bodies were added or removed or `ShapeAssignments`
  // has changed. Otherwise the cost depends on the stale ones.
  if (areBodiesNew || assignments != ShapeAssignments) {
    for (int i = 0; i < static_cast<int>(colliders.size()); ++i) {
      const PlacedCollider& place = colliders[i];
      if (!place.Collider) continue;
      if (place.Collider->Source() != place.Source || (areBodiesNew && BodyOf(place) != place.Body)) MarkStale(i);
    }
    areBodiesNew = false;
    assignments = ShapeAssignments;
  }
  // The queue is emptied before the loop, so the loop does not run over a list that is being
  // changed.
  for (int index : std::exchange(stale, {})) Place(index);
  tree.Tidy();
}

Rigidbody* PhysicsWorld::BodyOf(const PlacedCollider& place) {
  Rigidbody* body = BodyAbove(*place.Object);
  return body && body->worldIndex >= 0 ? body : nullptr;  // a body without an index is about to be removed
}

void PhysicsWorld::Place(int index) {
  PlacedCollider& place = colliders[index];
  place.IsStale = false;
  Rigidbody* body = BodyOf(place);
  ShapeSource source = place.Collider->Source();
  if (body != place.Body || source != place.Source) {
    // Both the old and the new body drop `foundCenter`, as the shapes it depends on have changed.
    for (Rigidbody* each : {body, place.Body}) {
      if (each) each->foundCenter.reset();
    }
  }
  place.Body = body;
  place.Source = source;

  bool wasThere = place.Shape.Is != ColliderShape::Kind::None;
  // A copy, because placing the shape overwrites its box. Bodies that rested against the old
  // position must wake as well as those at the new one.
  AxisBox before = place.Shape.Box;
  place.Shape.Place(source, *place.Object->GetTransform());
  if (place.Shape.Is != ColliderShape::Kind::None) {
    tree.Put(index, place.Shape.Box);
  } else if (wasThere) {
    tree.Remove(index);
  }
  if (body && !body->IsKinematic && !body->isSleeping) return;  // an awake body wakes others when it touches them
  if (wasThere) WakeNear(before);
  if (place.Shape.Is != ColliderShape::Kind::None) WakeNear(place.Shape.Box);
}

// Compares fields that can be written without notice to the world, such as the layer, with the
// values seen last time. Colliders whose source differs are queued, and the Update at the end
// places them.
void PhysicsWorld::NoticeFields() {
  for (int i = 0; i < static_cast<int>(colliders.size()); ++i) {
    PlacedCollider& place = colliders[i];
    if (!place.Collider) continue;
    if (place.Collider->Source() != place.Source) MarkStale(i);
    bool isSolid = place.IsSolid();
    if (isSolid == place.WasSolid && place.Object->Layer == place.LastLayer) continue;
    place.WasSolid = isSolid;
    place.LastLayer = place.Object->Layer;
    if (place.Body) place.Body->foundCenter.reset();
    if (place.Shape.Is != ColliderShape::Kind::None) WakeNear(place.Shape.Box);
  }
  Update();
}

void PhysicsWorld::WakeNear(const AxisBox& box) {
  constexpr float near = 0.05f;
  // The margin also reaches bodies that rest with a small gap and do not quite overlap the box.
  tree.VisitBox(box.Widened(near), [&](std::uint32_t index) {
    if (Rigidbody* body = colliders[index].Body) {
      body->isSleeping = false;
      // Restarts the time at rest, so that a woken body does not count its earlier stillness.
      body->stillTime = 0;
    }
  });
}

}  // namespace platform
