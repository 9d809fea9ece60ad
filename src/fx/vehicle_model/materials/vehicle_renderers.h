#pragma once

#include "framework/component.h"
#include "framework/event.h"
#include "platform/graphics/material.h"

namespace game {

// Materials of a vehicle part that come back later, or take over.

struct SavedMaterials : PlainComponent {
  std::vector<Ref<Material>> Materials;
  FIELDS(PlainComponent, Materials)
};
struct RendererSaved : PlainComponent {};
struct PartPainted : PlainComponent {};

/// A part has other materials than before.
struct MaterialArrayChangedEvent : EcsEvent {};
/// A part is half transparent from now on.
struct EffectMaterialStartedEvent : EcsEvent {};

}  // namespace game
