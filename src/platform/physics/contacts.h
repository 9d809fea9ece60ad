#pragma once

#include <vector>

#include "platform/physics/collider.h"

namespace platform {

struct CollisionContact {
  Vector3 Point;
  Vector3 Normal;  // from the other collider towards this one
  Ref<Collider> ThisCollider, OtherCollider;
  int OtherColliderId = 0;  // for `Physics::GetColliderByInstanceID`
};

/// What a body touches, seen from one side. A copy: it may be kept.
struct Collision {
  Ref<platform::Transform> Transform;  // of the other body, else of the other collider
  Ref<platform::Rigidbody> Rigidbody;  // the other one; none for what stands still
  Ref<platform::Collider> Collider;    // the other one
  Vector3 RelativeVelocity;            // of the other one, seen from this one, before the contact acted
  std::vector<CollisionContact> Contacts;

  int ContactCount() const { return static_cast<int>(Contacts.size()); }
};

/// For behaviours that want to hear of contacts, also while they are disabled.
///
/// Triggers tell the objects of both colliders and of their bodies; collisions tell the object of each body, or that of
/// the collider without one. `Stay` comes in every step after `Enter`.
struct ContactListener {
  virtual ~ContactListener() = default;
  virtual void OnTriggerEnter(const Ref<Collider>& other) {}
  virtual void OnTriggerStay(const Ref<Collider>& other) {}
  virtual void OnTriggerExit(const Ref<Collider>& other) {}
  virtual void OnCollisionEnter(const Collision& collision) {}
  virtual void OnCollisionStay(const Collision& collision) {}
  virtual void OnCollisionExit(const Collision& collision) {}
};

}  // namespace platform
