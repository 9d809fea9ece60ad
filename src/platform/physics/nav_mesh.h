#pragma once

#include <vector>

#include "platform/core/vector.h"

namespace platform {

/// Where vehicles can drive. Built from the colliders of static objects, once for each loaded scene.
struct NavMesh {
  static void Prepare();  // takes as long as some hundred frames; if it is not called, the first path takes so long
  /// Finds the corners of the path, including both ends. Returns false, with fewer than two corners, if there is no
  /// path.
  static bool CalculatePath(const Vector3& from, const Vector3& to, std::vector<Vector3>& corners);
};

}  // namespace platform
