#pragma once

#include "platform/graphics/mesh.h"
#include "platform/graphics/renderer.h"

namespace platform {

/// Shows a mesh that is deformed by bones.
class SkinnedMeshRenderer final : public Renderer {
 public:
  Ref<Mesh> SharedMesh;
  std::vector<Ref<Transform>> Bones;
  bool UpdateWhenOffscreen = false;
  FIELDS(Renderer, SharedMesh, Bones, UpdateWhenOffscreen)

  void BakeMesh(const Ref<Mesh>& target) const;  // copies the current shape, in the object's space without its scale
  platform::Bounds LocalBounds() const override;
};

}  // namespace platform
