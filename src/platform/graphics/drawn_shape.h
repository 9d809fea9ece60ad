#pragma once

#include <vector>

#include "platform/core/matrix.h"
#include "platform/graphics/mesh.h"

namespace platform {

struct ShapeVertex {
  Vector3 Position;
  Vector2 Uv = {}, Uv2 = {};
};

/// Matrices that convert vertex positions to clip space.
struct Projection {
  static const Matrix4x4 Unit;      // positions go from 0 to 1 across the target
  static const Matrix4x4 Identity;  // positions are in clip space already
};

/// Vertices that are drawn directly, without a mesh.
struct DrawnShape {
  Matrix4x4 Projection = platform::Projection::Unit;
  platform::Topology Topology = platform::Topology::Quads;
  std::vector<ShapeVertex> Vertices = {};
};

}  // namespace platform
