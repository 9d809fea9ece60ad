#pragma once

#include "platform/graphics/render_settings.h"
#include "render/postfx/fx_graphics.h"

namespace game {

/// Sums the light of a cubemap up into an ambient probe.
class CubemapAmbientBaker : public Behaviour {
 public:
  static constexpr std::string_view ShaderName = "CubemapFilter";

  float SkyWeight = 1, HorizonWeight = 1, GroundWeight = 1;  // for whoever draws with the material
  FIELDS(Behaviour, SkyWeight, HorizonWeight, GroundWeight)

  /// The alpha of a pixel scales its colour, up to 8 times.
  static AmbientProbeValues ComputeAmbientProbe(const Cubemap& cubemap, int mip);
  Ref<Material> GetMaterial();  // none without its shader

 private:
  Ref<Material> material;
};

}  // namespace game
