#pragma once

#include "framework/component.h"
#include "framework/event.h"
#include "platform/graphics/material.h"
#include "platform/graphics/renderer.h"

namespace game {

// On a weapon with an eye for hidden things: while it looks, objects appear in another way around its muzzle.

struct AppearanceModeSettings : Behaviour, IComponent {
  float StartValue = 0, ValueScale = 1;
  Ref<Shader> SpecialShaderA, NormalShaderA, SpecialShaderB, NormalShaderB;
  FIELDS(Behaviour, StartValue, ValueScale, SpecialShaderA, NormalShaderA, SpecialShaderB, NormalShaderB)
};
struct AppearanceProgress : PlainComponent {
  float Range = 0, Progress = 0;  // metres
  FIELDS(PlainComponent, Range, Progress)
};
struct AppearanceParameter : PlainComponent {
  float Value = 0;
  FIELDS(PlainComponent, Value)
};
struct AppearanceModeOn : PlainComponent {};

/// On the main camera: 0 while objects appear in that way.
class AppearanceCameraHook : public Behaviour {
 public:
  float Weight = 1;
  FIELDS(Behaviour, Weight)
};

// The objects.

struct AppearanceMaterial : PlainComponent {
  Ref<platform::Material> Material;
  FIELDS(PlainComponent, Material)
};
struct TransparentAppearanceMaterial : AppearanceMaterial {};  // with a queue of its own
struct EffectAppearanceMaterial : AppearanceMaterial {};
struct MaterialSource : Behaviour {
  Ref<platform::Material> Material;
  FIELDS(Behaviour, Material)
};
struct AppearanceObject : PlainComponent {
  Ref<platform::GameObject> GameObject;  // with a MaterialSource
  FIELDS(PlainComponent, GameObject)
};
struct AppearanceRenderers : PlainComponent {
  std::vector<Ref<Renderer>> Renderers;
  FIELDS(PlainComponent, Renderers)
};

}  // namespace game
