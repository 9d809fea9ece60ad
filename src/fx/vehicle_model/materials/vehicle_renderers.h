#pragma once

#include "framework/component.h"
#include "framework/event.h"
#include "platform/graphics/material.h"

namespace game {

// Components and events about the materials of a vehicle part.

struct SavedMaterials : PlainComponent {
  std::vector<Ref<Material>> Materials;
  FIELDS(PlainComponent, Materials)
};
struct RendererSaved : PlainComponent {};

/// To a vehicle part whose materials were replaced.
struct MaterialArrayChangedEvent : EcsEvent {};
/// To a vehicle part that becomes half transparent.
struct EffectMaterialStartedEvent : EcsEvent {};

}  // namespace game
