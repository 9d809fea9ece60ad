#pragma once

#include "framework/component.h"
#include "platform/graphics/material.h"

namespace game {

/// On an entity behaviour of a map: a texture of the catalogue for a material, which is plain until it is there.
class SurfaceTexture : public Behaviour, public IComponent {
 public:
  std::string Path;
  Ref<platform::Material> Material;
  FIELDS(Behaviour, Path, Material)
};

}  // namespace game
