/*
 * Ties a collider to the current `PhysicsWorld`: activation, deactivation and moves are passed on
 * to it, and the bounds are read from the shape placed there.
 */
#include "platform/physics/collider.h"

#include "platform/physics/physics.h"
#include "platform/physics/physics_world.h"

namespace platform {

void Collider::Activated() { PhysicsWorld::Current().Add(*this); }
void Collider::Deactivated() { PhysicsWorld::Current().Remove(*this); }
void Collider::Moved() { PhysicsWorld::Current().NoteMove(*this); }

Bounds Collider::Bounds() const {
  RequireAlive();
  PhysicsWorld& world = PhysicsWorld::Current();
  // Must come before `Find`, so that the box is read after the update.
  world.Update();
  const PlacedCollider* place = world.Find(*this);
  platform::Bounds bounds;
  if (place && place->IsOn()) {
    const auto& [low, high] = place->Shape.Box;
    bounds.SetMinMax({low[0], low[1], low[2]}, {high[0], high[1], high[2]});
  }
  return bounds;
}

Ref<Rigidbody> Collider::AttachedRigidbody() const { return BodyAbove(*GetGameObject()); }

Vector3 Collider::ClosestPointOnBounds(const Vector3& point) const {
  platform::Bounds bounds = Bounds();
  // Clamps each coordinate: between 0 and 2, 5 becomes 2 and 1 stays. A point inside is returned
  // unchanged.
  return Vector3::Max(bounds.Min(), Vector3::Min(bounds.Max(), point));
}

}  // namespace platform
