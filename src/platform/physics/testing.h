#pragma once

// What tests can set and do in physics.

#include <optional>
#include <vector>

#include "platform/physics/contacts.h"

namespace platform {

/// Tells the listeners of both sides that the colliders touch at these points. The normal points towards `a`; `speed`
/// is how fast they meet along it.
void Collide(const Ref<Collider>& a, const Ref<Collider>& b, const std::vector<Vector3>& points,
             const Vector3& normal = Vector3::Up, float speed = 1);

/// Tells the listeners of both sides that the collider entered or left the trigger.
void Enter(const Ref<Collider>& trigger, const Ref<Collider>& other);
void Leave(const Ref<Collider>& trigger, const Ref<Collider>& other);

/// The answer of `NavMesh::CalculatePath` from now on; none: the real one.
void SetWalkingCorners(std::optional<std::vector<Vector3>> corners);

}  // namespace platform
