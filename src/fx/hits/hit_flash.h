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

/// On objects that fade with the distance to the viewer. Metres.
struct DistanceFade : Behaviour, IComponent {
  float Start = 0;  // opaque up to here
  float Range = 0;  // and gone so much farther
  FIELDS(Behaviour, Start, Range)

  /// Gives the opacity, and switches the renderer off with it.
  float Evaluate(const Vector3& object, const RendererHolder& shown, const Vector3& viewer) const;
};

/// An entity with a RendererHolder flashes when it is hit.
struct HitFlash {
  static constexpr float Duration = 1;  // seconds
  static constexpr Color FlashColor{1, 1, 1, 1};
  static inline const PropertyId ColorProperty = "_FlashColor", IntensityProperty = "_FlashIntensity";
};
struct FlashStart : PlainComponent {
  float StartTime = 0;                             // on the game's clock
  std::vector<Ref<platform::Material>> Materials;  // that flash now
};

}  // namespace game
