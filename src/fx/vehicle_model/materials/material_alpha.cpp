/*
 * Gathers the materials of an object and changes their alpha or their shader tags.
 * CollectMaterials supplies the list that the list methods work through, and SetAlphaAll leaves
 * each material to SetAlpha, so the same clamping applies to both.
 */
#include "fx/vehicle_model/materials/material_alpha.h"

#include "platform/graphics/renderer.h"

namespace game {

MaterialAlphaUtil::Materials MaterialAlphaUtil::CollectMaterials(const Ref<GameObject>& object) {
  Materials all;
  for (const Ref<Renderer>& renderer : object->GetComponentsInChildren<Renderer>(true)) {
    Materials own = renderer->Materials();
    all.insert(all.end(), own.begin(), own.end());
  }
  return all;
}
Ref<Material> MaterialAlphaUtil::FirstMaterial(const Ref<GameObject>& object) {
  // The object must have an active renderer on it or below it.
  return object->GetComponentInChildren<Renderer>()->Material();
}

void MaterialAlphaUtil::SetAlpha(const Ref<Material>& material, float alpha) {
  // Reads the colour first to keep red, green and blue; an alpha of 1.5 is stored as 1.
  Color color = material->Color();
  color.A = Mathf::Clamp01(alpha);
  material->SetColor(color);
}
int MaterialAlphaUtil::SetAlphaAll(const Materials& materials, float alpha) {
  for (const Ref<Material>& material : materials) SetAlpha(material, alpha);
  return static_cast<int>(materials.size());
}

void MaterialAlphaUtil::SetTransparentTag(const Materials& materials, bool isTransparent) {
  // Changes the tag only; alpha is set separately.
  SetOverrideTag(materials, "RenderType", isTransparent ? "Transparent" : "");
}
int MaterialAlphaUtil::SetOverrideTag(const Materials& materials, const std::string& name, const std::string& value) {
  for (const Ref<Material>& material : materials) material->SetOverrideTag(name, value);
  return static_cast<int>(materials.size());
}

}  // namespace game
