/*
 * Collects the materials below the object once in Init and blends their common glow colour toward
 * a target in each Update.
 */
#include "extras/fx/hits/surface_glow.h"

namespace game {

REGISTER(IndexedValueCopy);
REGISTER(MaterialColorFader);

void MaterialColorFader::Init() {
  for (const Ref<Renderer>& renderer : GetComponentsInChildren<Renderer>()) {
    for (const Ref<Material>& material : renderer->Materials()) materials.push_back(material);
  }
}
void MaterialColorFader::Update() {
  const Color target = On ? BaseColor * Intensity : Color::Black;
  // At speed 10, a frame of 0.02 seconds covers a fifth of the remaining difference.
  current = Color::Lerp(current, target, Time::DeltaTime() * FadeSpeed);
  for (const Ref<Material>& material : materials) material->SetColor(ColorProperty, current);
}

}  // namespace game
