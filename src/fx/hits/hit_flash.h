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

/// On objects that fade out with the distance to the viewer. Values are in metres.
struct DistanceFade : Behaviour, IComponent {
  float Start = 0;  // opaque up to this distance
  float Range = 0;  // distance from there until it is invisible
  FIELDS(Behaviour, Start, Range)

  /// Returns the opacity. Disables the renderer if the opacity is 0.
  float Evaluate(const Vector3& object, const RendererHolder& shown, const Vector3& viewer) const;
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
