#pragma once

#include <optional>

#include "platform/core/quaternion.h"

namespace platform {

class Rigidbody;

/// How the mass of a body is spread when its colliders are filled evenly.
struct MassProperties {
  Vector3 Center;                          // in the body's frame, unscaled
  std::optional<Vector3> Inertia;          // of each kilogram; none: the colliders have no volume
  Quaternion Axes = Quaternion::Identity;  // about which it counts

  Vector3 InertiaOf(float mass) const { return Inertia ? *Inertia * mass : Vector3::One; }
};
MassProperties MassPropertiesOf(const Rigidbody& body);

}  // namespace platform
