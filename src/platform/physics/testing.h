#pragma once

// State of this folder that tests can set, and actions for tests.

#include <optional>
#include <vector>

#include "platform/physics/contacts.h"

namespace platform {

/// Informs the listeners of both sides that the colliders touch at these points. The normal points towards `a`; `speed`
/// is how fast they approach each other along it.
void Collide(const Ref<Collider>& a, const Ref<Collider>& b, const std::vector<Vector3>& points,
             const Vector3& normal = Vector3::Up, float speed = 1);

/// Informs the listeners of both sides that the collider has entered or left the trigger.
void Enter(const Ref<Collider>& trigger, const Ref<Collider>& other);
void Leave(const Ref<Collider>& trigger, const Ref<Collider>& other);

/// Sets the result of `NavMesh::CalculatePath`. An absent value restores the real one.
void SetWalkingCorners(std::optional<std::vector<Vector3>> corners);

}  // namespace platform
