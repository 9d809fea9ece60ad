#pragma once

#include "framework/component.h"
#include "net/protocol/shared_marker.h"
#include "platform/graphics/material.h"

namespace game {

// On a weapon that finds hidden objects. While it searches, objects around its muzzle change their look.

struct AppearanceModeSettings : Behaviour, IComponent {
  float StartValue = 0, ValueScale = 1;
  Ref<Shader> SpecialShaderA, NormalShaderA, SpecialShaderB, NormalShaderB;
  FIELDS(Behaviour, StartValue, ValueScale, SpecialShaderA, NormalShaderA, SpecialShaderB, NormalShaderB)
};
struct AppearanceProgress : PlainComponent, SharedMarker {
  float Range = 0, Progress = 0;  // metres
  FIELDS(PlainComponent, Range, Progress)
};
struct AppearanceParameter : PlainComponent, SharedMarker {
  float Value = 0;
  FIELDS(PlainComponent, Value)
};
struct AppearanceModeOn : PlainComponent, SharedMarker {};

// The affected objects: marked by behaviours on their prefabs, and all registered objects of the map.

struct AppearanceMaterial : Behaviour, IComponent {
  Ref<platform::Material> Material;
  FIELDS(Behaviour, Material)
};
struct TransparentAppearanceMaterial : AppearanceMaterial {  // has its own render queue
  FIELDS(AppearanceMaterial)
};
struct EffectAppearanceMaterial : AppearanceMaterial {
  FIELDS(AppearanceMaterial)
};
struct MaterialSource : Behaviour {
  Ref<platform::Material> Material;
  FIELDS(Behaviour, Material)
};
struct AppearanceObject : Behaviour, IComponent {
  Ref<platform::GameObject> GameObject;  // has a MaterialSource
  FIELDS(Behaviour, GameObject)
};

}  // namespace game
