#pragma once

#include "battle/world/effects/surface_effects.h"
#include "platform/graphics/material.h"

namespace game {

/// Takes a colour of everything below its object to a glow and back to black.
class MaterialColorFader : public Behaviour {
 public:
  static inline const PropertyId ColorProperty = "_GlowColor";

  Color BaseColor;
  float Intensity = 0;
  float FadeSpeed = 10;  // shares of the way per second
  bool On = false;
  FIELDS(Behaviour, BaseColor, Intensity, FadeSpeed, On)

  void Start() override { Init(); }
  void Init();
  void Update() override;

 private:
  std::vector<Ref<Material>> materials;
  Color current;
};

/// Gives a glow the colour that belongs to a surface.
class IndexedValueCopy : public Behaviour {
 public:
  std::vector<Color> Values;  // by the kind of the surface
  Ref<MaterialColorFader> Target;
  Ref<SurfaceEffectVariant> Source;
  FIELDS(Behaviour, Values, Target, Source)

  void Run() { Target->BaseColor = At(Values, Source->Kind); }
};

}  // namespace game
