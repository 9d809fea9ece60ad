/*
 * Passes the vignette settings to a shared material, choosing between a computed shape and a mask
 * texture by keyword.
 */
#include "render/postfx/stack/vignette.h"

namespace game {
namespace {

namespace Ids {
const PropertyId Color = "_VignetteColor", Center = "_VignetteCenter", Shape = "_VignetteShape";
const PropertyId Mask = "_VignetteMask", Opacity = "_VignetteOpacity";
}  // namespace Ids

}  // namespace

void VignetteFx::Prepare(Material& material) {
  const VignetteFxSettings& settings = Settings();
  material.SetColor(Ids::Color, settings.Color);
  if (settings.Mode == VignetteFxSettings::Procedural) {
    // Blends from 6 at roundness 0 to 1 at roundness 1; 0.5 gives 3.5.
    const float exponent = (1 - settings.Roundness) * 6 + settings.Roundness;
    material.SetVector(Ids::Center, Vector3(settings.Center));
    material.EnableKeyword("VIGNETTE");
    material.SetVector(Ids::Shape,
                       {settings.Intensity * 3, settings.Smoothness * 5, exponent, settings.Rounded ? 1.0f : 0});
  } else if (settings.Mode == VignetteFxSettings::Masked && settings.Mask && settings.Opacity > 0) {
    material.EnableKeyword("VIGNETTE_MASKED");
    material.SetTexture(Ids::Mask, settings.Mask);
    material.SetFloat(Ids::Opacity, settings.Opacity);
  }
}

}  // namespace game
