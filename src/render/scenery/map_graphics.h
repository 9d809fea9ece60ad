#pragma once

#include "content/assets/asset_request.h"
#include "framework/component.h"

namespace platform {
class Material;
}

namespace game {

/// On the options: the most detail that shaders may use. It follows the quality, from the start and with each map.
struct MaxLodSetting : PlainComponent {
  int Level = 0;
  FIELDS(PlainComponent, Level)
};

/// On any entity: what becomes of the marked objects of each map.
struct MapRenderMarkerSettings : PlainComponent {
  bool MarkedRenderersOn = true, MarkerValue = false;
  FIELDS(PlainComponent, MarkedRenderersOn, MarkerValue)
};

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

/// Gives all meshes below the objects with its tag a twin that only casts shadows. While it exists, the key L switches
/// shaders between little and much detail.
class TaggedShadowCasters : public Behaviour {
 public:
  static constexpr std::string_view CasterTag = "ShadowCaster";
  static inline PerRun<bool> LowLodMode = false;

  void Start() override { CreateShadowTwins(); }
  void Update() override { UpdateLodKey(); }
  static void CreateShadowTwins();
  static void UpdateLodKey();
};

}  // namespace game
