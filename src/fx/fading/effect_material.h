#pragma once

#include "framework/component.h"
#include "platform/graphics/material.h"

namespace game {

/// On the entity of a fading object: the material to fade.
struct EffectMaterialComponent : PlainComponent {
  Ref<platform::Material> Material;

  static void Attach(IEntity& entity, const Ref<GameObject>& object);  // uses the first visible material of the object
};

}  // namespace game
