#pragma once

#include "framework/component.h"
#include "framework/event.h"
#include "platform/core/curves.h"
#include "platform/graphics/material.h"
#include "services/loop/game_time.h"

namespace game {

// Materials of a vehicle part that come back later, or take over.

struct SavedMaterials : PlainComponent {
  std::vector<Ref<Material>> Materials;
  FIELDS(PlainComponent, Materials)
};
struct RendererSaved : PlainComponent {};
/// On a part's prefab: what its wreck looks like.
struct AlternateMaterials : Behaviour, IComponent {
  std::vector<Ref<Material>> Materials;
  FIELDS(Behaviour, Materials)
};
struct PartPainted : PlainComponent {};

/// A part has other materials than before.
struct MaterialArrayChangedEvent : EcsEvent {};
/// A part is half transparent from now on.
struct EffectMaterialStartedEvent : EcsEvent {};

// Wrecks.

/// Until then the materials change with the time that is left, and at the end they fade out.
struct FadeDeadline : PlainComponent {
  GameTime EndTime;
};
struct TimedColourFade : PlainComponent {
  AnimationCurve CurveA = AnimationCurve::Linear(0, 0, 1, 1);  // red, over the remaining share of the time
  AnimationCurve CurveB = AnimationCurve::Linear(0, 0, 1, 1);  // blue
  AnimationCurve CurveC = AnimationCurve::Linear(0, 1, 1, 1);  // alpha
  FIELDS(PlainComponent, CurveA, CurveB, CurveC)
  GameTime StartTime;
  float LastFraction = -1;
};
struct FadingOutMarker : PlainComponent {};  // on parts

// Shaders that several effects replace at a time. Each effect says when it begins and ends.

struct ShaderOverrideSet : PlainComponent {
  std::set<std::string> Keys;  // of those effects
};
struct BaseShader : PlainComponent {
  Ref<platform::Shader> Shader;  // comes back when the last one ends
  FIELDS(PlainComponent, Shader)
};
struct DuplicateShaderOverrideException : ArgumentError {
  explicit DuplicateShaderOverrideException(const std::string& key);
};
struct MissingShaderOverrideException : ArgumentError {
  explicit MissingShaderOverrideException(const std::string& key);
};

/// On a model: another object that belongs to its entity, with an EntityBehaviour.
struct EntityObjectHolder : Behaviour, IComponent {
  Ref<platform::GameObject> GameObject;
  FIELDS(Behaviour, GameObject)
};

}  // namespace game
