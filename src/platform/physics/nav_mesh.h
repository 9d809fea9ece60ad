#pragma once

#include <vector>

#include "platform/core/vector.h"

namespace platform {

/// Where vehicles can drive: built from the colliders of static objects, once for each loaded scene.
struct NavMesh {
  static void Prepare();  // takes as long as some hundred frames; else the first path does it
  /// The turning points of the way, both ends included. Fewer than two corners: there is no path.
  static bool CalculatePath(const Vector3& from, const Vector3& to, std::vector<Vector3>& corners);
};

}  // namespace platform
