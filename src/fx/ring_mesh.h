#pragma once

#include "framework/framework.h"

namespace platform {
class Mesh;
}

namespace game {

/// A ring around an axis through the origin. The line from `first` to `second` is turned around it.
Ref<Mesh> RingMesh(const Vector3& axis, const Vector3& first, const Vector3& second, const Color& firstTint,
                   const Color& secondTint);

}  // namespace game
