/*
 * Sets the shader, a colour or an alpha on the materials of a renderer or on a single one. Before
 * writing a colour, it asks the shader for the kind of the property.
 */
#include "fx/vehicle_model/materials/renderer_materials.h"

#include "platform/graphics/shader.h"

namespace game {

void MaterialHelpers::SetShaderOnAll(const Ref<Renderer>& renderer, const Ref<Shader>& shader) {
  for (const Ref<Material>& material : renderer->Materials()) material->SetShader(shader);
}

void MaterialHelpers::SetColorOnAll(const Ref<Renderer>& renderer, PropertyId property, const Color& color) {
  for (const Ref<Material>& material : renderer->Materials()) {
    // Skips a material only if its shader declares the property as a plain number.
    if (!HasPropertyOfKind(material, property, false)) material->SetColor(property, color);
  }
}

// A vector counts as a colour. A texture or an undeclared property gives false for either value of
// wantsColor.
bool MaterialHelpers::HasPropertyOfKind(const Ref<Material>& material, PropertyId property, bool wantsColor) {
  Ref<Shader> shader = material->Shader();
  int index = shader->FindPropertyIndex(property);
  if (index < 0) return false;
  switch (shader->GetPropertyKind(index)) {
    case PropertyKind::Color:
    case PropertyKind::Vector:
      return wantsColor;
    case PropertyKind::Texture:
      return false;
    default:
      return !wantsColor;
  }
}

void MaterialHelpers::SetAlpha(const Ref<Material>& material, PropertyId property, float alpha) {
  Color color = material->GetColor(property);
  // Stored as given, without clamping.
  color.A = alpha;
  material->SetColor(property, color);
}

}  // namespace game
