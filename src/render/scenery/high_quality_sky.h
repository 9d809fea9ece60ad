#pragma once

#include "content/assets/asset_request.h"

namespace platform {
class Material;
}

namespace game {

/// On an entity behaviour of a map: a better sky than that of its scene, for machines that can show it.
class HighQualitySky : public Behaviour, public IComponent {
 public:
  std::string Path;  // of a material
  FIELDS(Behaviour, Path)

  static bool HighQualitySkyAllowed();
  static bool SupportsSkyFormats();
};
/// On the map's entity, once that material is there.
struct SkyMaterialComponent : LoadedAssetComponent {
  Ref<platform::Material> Former;  // the sky in whose place it was put
};

}  // namespace game
