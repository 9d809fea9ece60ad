#pragma once

#include "framework/framework.h"

namespace platform {
class Mesh;
}

namespace game {

/// Returns a ring around an axis through the origin. It is the line from `first` to `second`, rotated around the axis.
Ref<Mesh> RingMesh(const Vector3& axis, const Vector3& first, const Vector3& second, const Color& firstTint,
                   const Color& secondTint);

}  // namespace game
