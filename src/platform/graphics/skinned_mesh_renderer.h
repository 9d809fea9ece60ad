#pragma once

#include "platform/graphics/mesh.h"
#include "platform/graphics/renderer.h"

namespace platform {

/// Shows a mesh that is bent by bones.
class SkinnedMeshRenderer final : public Renderer {
 public:
  Ref<Mesh> SharedMesh;
  std::vector<Ref<Transform>> Bones;
  bool UpdateWhenOffscreen = false;
  FIELDS(Renderer, SharedMesh, Bones, UpdateWhenOffscreen)

  void BakeMesh(const Ref<Mesh>& target) const;  // its present shape, in the space of its object without scale
  platform::Bounds LocalBounds() const override;
};

}  // namespace platform
