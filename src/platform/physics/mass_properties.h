#pragma once

#include <optional>

#include "platform/core/quaternion.h"

namespace platform {

class Rigidbody;

/// The mass distribution of a body whose colliders are filled evenly.
struct MassProperties {
  Vector3 Center;                          // in the body's local space, unscaled
  std::optional<Vector3> Inertia;          // per kilogram; absent if the colliders have no volume
  Quaternion Axes = Quaternion::Identity;  // the axes of the inertia

  Vector3 InertiaOf(float mass) const { return Inertia ? *Inertia * mass : Vector3::One; }
};
MassProperties MassPropertiesOf(const Rigidbody& body);

}  // namespace platform
