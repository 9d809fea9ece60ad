#pragma once

#include "framework/component.h"
#include "platform/graphics/material.h"

namespace game {

/// On an entity that stands for a fading object: the material that fades.
struct EffectMaterialComponent : PlainComponent {
  Ref<platform::Material> Material;

  static void Attach(IEntity& entity, const Ref<GameObject>& object);  // the first that is seen of the object
};

}  // namespace game
