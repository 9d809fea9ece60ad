#pragma once

#include "framework/framework.h"
#include "platform/graphics/mesh.h"

namespace game {

struct MeshCombineInstance {
  Ref<platform::Mesh> Mesh;  // an instance without a mesh is skipped
  int SubMeshIndex = 0;
  Matrix4x4 Transform = Matrix4x4::Identity;
};

struct ProjectionMeshCombiner {
  /// Returns one mesh with all channels. Channels that a source lacks are zero.
  static Ref<Mesh> Combine(std::span<const MeshCombineInstance> instances);
};

}  // namespace game
