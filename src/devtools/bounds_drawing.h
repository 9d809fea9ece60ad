#pragma once

#include "framework/framework.h"

namespace game {

struct BoundsDrawing {
  /// The box along the axes around the transformed corners.
  static Bounds TransformBounds(const Bounds& bounds, const Matrix4x4& matrix);
};

}  // namespace game
