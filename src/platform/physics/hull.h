#pragma once

#include <span>
#include <vector>

#include "platform/core/vector.h"

namespace platform {

/// A convex body with flat faces. Empty if its points span no volume.
struct Hull {
  std::vector<Vector3> Corners;
  std::vector<std::vector<int>> Faces;  // corners in the order in which (b − a) × (c − a) points outwards
};

Hull HullAround(std::span<const Vector3> points);

/// Returns a hull with fewer corners: the outermost points in evenly distributed directions.
Hull SimpleHullAround(std::span<const Vector3> points);

}  // namespace platform
