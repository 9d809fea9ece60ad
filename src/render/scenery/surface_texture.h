#pragma once

#include "framework/component.h"
#include "platform/graphics/material.h"

namespace game {

/// On an entity behaviour of a map: a texture from the catalogue for a material. Until it is loaded, the material is
/// plain.
class SurfaceTexture : public Behaviour, public IComponent {
 public:
  std::string Path;
  Ref<platform::Material> Material;
  FIELDS(Behaviour, Path, Material)
};

}  // namespace game
