#pragma once

#include "platform/graphics/render_settings.h"
#include "render/postfx/fx_graphics.h"

namespace game {

/// Calculates an ambient probe from the colours of a cubemap.
class CubemapAmbientBaker : public Behaviour {
 public:
  static constexpr std::string_view ShaderName = "CubemapFilter";

  // Not used by the baker, but by code that renders with its material.
  float SkyWeight = 1, HorizonWeight = 1, GroundWeight = 1;
  FIELDS(Behaviour, SkyWeight, HorizonWeight, GroundWeight)

  /// The alpha of a pixel multiplies its colour by up to 8.
  static AmbientProbeValues ComputeAmbientProbe(const Cubemap& cubemap, int mip);
  Ref<Material> GetMaterial();  // null if the shader is missing

 private:
  Ref<Material> material;
};

}  // namespace game
