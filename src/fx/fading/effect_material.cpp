/*
 * Gives the entity of a fading object the one material whose opacity the fading systems then
 * change frame by frame.
 */
#include "fx/fading/effect_material.h"

#include "framework/entity.h"
#include "fx/vehicle_model/materials/material_alpha.h"

namespace game {

void EffectMaterialComponent::Attach(IEntity& entity, const Ref<GameObject>& object) {
  entity.AddComponentOf<EffectMaterialComponent>(
      [&](auto& component) { component.Material = MaterialAlphaUtil::FirstMaterial(object); });
}

}  // namespace game
