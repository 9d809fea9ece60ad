#pragma once

#include "battle/world/effects/surface_effects.h"
#include "platform/graphics/material.h"

namespace game {

/// Fades a colour of all renderers below its object to a glow and back to black.
class MaterialColorFader : public Behaviour {
 public:
  static inline const PropertyId ColorProperty = "_GlowColor";

  Color BaseColor;
  float Intensity = 0;
  float FadeSpeed = 10;  // share of the difference per second
  bool On = false;
  FIELDS(Behaviour, BaseColor, Intensity, FadeSpeed, On)

  void Start() override { Init(); }
  void Init();
  void Update() override;

 private:
  std::vector<Ref<Material>> materials;
  Color current;
};

/// Sets the colour of a glow by the kind of the surface.
class IndexedValueCopy : public Behaviour {
 public:
  std::vector<Color> Values;  // one for each kind of surface
  Ref<MaterialColorFader> Target;
  Ref<SurfaceEffectVariant> Source;
  FIELDS(Behaviour, Values, Target, Source)

  void Run() { Target->BaseColor = At(Values, Source->Kind); }
};

}  // namespace game
