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

/// A contact, described for one listener. It is a copy, so the listener may keep it.
struct Collision {
  Ref<platform::Transform> Transform;  // of the other body, or of the other collider if it has no body
  Ref<platform::Rigidbody> Rigidbody;  // the other body; null for a static collider
  Ref<platform::Collider> Collider;    // the other collider
  Vector3 RelativeVelocity;            // of the other side relative to this one, before the contact acted
  std::vector<CollisionContact> Contacts;

  int ContactCount() const { return static_cast<int>(Contacts.size()); }
};

/// For behaviours that react to contacts. Disabled behaviours are informed as well.
///
/// Triggers inform the objects of both colliders and of their bodies. Collisions inform the object of each body, or
/// that of the collider if it has no body. `Stay` is sent in every step after `Enter`.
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
