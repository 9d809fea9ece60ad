#pragma once

#include <vector>

#include "platform/physics/contacts.h"

namespace platform {

/// What happens between two colliders, to be told to the listeners of both sides.
struct ContactMessage {
  enum class Phase { Exit, Enter, Stay } When;
  bool IsTrigger;
  Ref<Collider> A, B;
  Vector3 RelativeVelocity;              // of B, seen from A
  std::vector<CollisionContact> Points;  // seen from A
};

/// Whether anybody would hear of a contact of this collider.
bool HasContactListener(const Collider& collider, bool isTrigger);

/// Listeners that fail are logged, and the others go on. Both sides may do anything in between.
void Tell(const ContactMessage& message);

}  // namespace platform
