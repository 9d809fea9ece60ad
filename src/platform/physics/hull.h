#pragma once

#include <span>
#include <vector>

#include "platform/core/vector.h"

namespace platform {

/// A convex body of flat faces. Empty when its points span no volume.
struct Hull {
  std::vector<Vector3> Corners;
  std::vector<std::vector<int>> Faces;  // corners in order, so that (b − a) × (c − a) points outward
};

Hull HullAround(std::span<const Vector3> points);

/// The same with fewer corners: those that lie farthest out in directions spread evenly.
Hull SimpleHullAround(std::span<const Vector3> points);

}  // namespace platform
