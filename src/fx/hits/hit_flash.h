#pragma once

#include "framework/component.h"
#include "platform/graphics/property_values.h"
#include "platform/graphics/renderer.h"

namespace game {

/// The renderer whose material changes when its entity is hit or changes sides.
struct RendererHolder : PlainComponent {
  Ref<platform::Renderer> Renderer;
  FIELDS(PlainComponent, Renderer)
};

/// The flash of an entity that was hit. The entity needs a RendererHolder.
struct HitFlash {
  static constexpr float Duration = 1;  // seconds
  static constexpr Color FlashColor{1, 1, 1, 1};
  static inline const PropertyId ColorProperty = "_FlashColor", IntensityProperty = "_FlashIntensity";
};
struct FlashStart : PlainComponent {
  float StartTime = 0;                             // time on the game's clock
  std::vector<Ref<platform::Material>> Materials;  // materials that are flashing
};

}  // namespace game
