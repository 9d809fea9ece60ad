/*
 * Tints a graphic's material and sets numbers in it by property name.
 */
#include "extras/ui/looks/material_tint.h"

#include "platform/graphics/material.h"
#include "platform/ui/graphic.h"

namespace game {

REGISTER(MaterialTint);

void MaterialTint::Awake() {
  graphic = GetComponent<platform::Graphic>();
  // A copy, so that the tint does not affect other graphics with the same material.
  material = New<platform::Material>(graphic->Material());
  graphic->SetMaterial(material);
}
void MaterialTint::Update() {
  // Writes to the material only when the colour has changed.
  if (!(material->Color() == graphic->Color())) material->SetColor(graphic->Color());
}

void GraphicMaterialFloat::Set(std::string_view property, float value) {
  GetComponent<Graphic>()->Material()->SetFloat(property, value);
}

}  // namespace game
