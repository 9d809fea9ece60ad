#pragma once

#include "framework/framework.h"
#include "platform/graphics/mesh.h"

namespace game {

struct MeshCombineInstance {
  Ref<platform::Mesh> Mesh;  // none: it is left out
  int SubMeshIndex = 0;
  Matrix4x4 Transform = Matrix4x4::Identity;
};

struct ProjectionMeshCombiner {
  /// One mesh with all channels; where a source lacks one, it is zero.
  static Ref<Mesh> Combine(std::span<const MeshCombineInstance> instances);
};

}  // namespace game
