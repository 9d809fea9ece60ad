#pragma once

#include <vector>

#include "platform/core/vector.h"

namespace platform {

/// Where vehicles can drive: built from the colliders of static objects when a loaded scene is first asked for a path.
struct NavMesh {
  /// The turning points of the way, both ends included. Fewer than two corners: there is no path.
  static bool CalculatePath(const Vector3& from, const Vector3& to, std::vector<Vector3>& corners);
};

}  // namespace platform
