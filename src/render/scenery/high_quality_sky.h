#pragma once

#include "content/assets/asset_request.h"

namespace platform {
class Material;
}

namespace game {

/// On an entity behaviour of a map: a better sky for fast machines, which replaces the scene's own sky.
class HighQualitySky : public Behaviour, public IComponent {
 public:
  std::string Path;  // path of a material
  FIELDS(Behaviour, Path)

  static bool HighQualitySkyAllowed();
  static bool SupportsSkyFormats();
};
/// On the map's entity, once the material is loaded.
struct SkyMaterialComponent : LoadedAssetComponent {
  Ref<platform::Material> Former;  // the sky that it has replaced
};

}  // namespace game
