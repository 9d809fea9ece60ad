/*
 * Switches the global water keywords, and finds the material of a surface that is about to be
 * drawn.
 */
#include "render/water/water_material.h"

#include "platform/graphics/renderer.h"

namespace game {

void WaterKeywords::Choose(const std::string& on, const std::string& off) {
  Shader::EnableKeyword(on);
  Shader::DisableKeyword(off);
}

// Visits the whole table, so the keyword of the previous mode goes off.
void WaterKeywords::UseMode(int mode) {
  for (int each = 0; const std::string& keyword : Modes)
    each++ == mode ? Shader::EnableKeyword(keyword) : Shader::DisableKeyword(keyword);
}

Ref<Material> WaterMaterial::Of(const ComponentSearch& water) {
  Ref<Renderer> renderer = water.GetComponent<Renderer>();
  return renderer ? renderer->SharedMaterial() : nullptr;
}

bool WaterMaterial::IsBeingShown(const Behaviour& water) {
  // Of() comes before the dereference because a material implies a renderer.
  return water.Enabled() && Of(water) && water.GetComponent<Renderer>()->Enabled && Camera::Current();
}

}  // namespace game
