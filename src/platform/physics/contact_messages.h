#pragma once

#include <vector>

#include "platform/physics/contacts.h"

namespace platform {

/// A contact of two colliders, for the listeners of both sides.
struct ContactMessage {
  enum class Phase { Exit, Enter, Stay } When;
  bool IsTrigger;
  Ref<Collider> A, B;
  Vector3 RelativeVelocity;              // of B relative to A
  std::vector<CollisionContact> Points;  // for A: the normals point towards A; B gets them reversed
};

/// Whether any listener would be informed of a contact of this collider.
bool HasContactListener(const Collider& collider, bool isTrigger);

/// Informs all listeners. Exceptions are logged. Listeners may change or destroy anything.
void Tell(const ContactMessage& message);

}  // namespace platform
