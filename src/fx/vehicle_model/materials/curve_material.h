#pragma once

#include "audio/players/sound_player.h"
#include "platform/core/curves.h"
#include "platform/graphics/material.h"
#include "platform/graphics/renderer.h"

namespace game {

/// Common base of the transitions of whole models: a shader with a random texture and two values. The first value
/// follows a curve; the second one is linear and delayed.
class CurveMaterialBase : public Behaviour {
 public:
  static constexpr float FullLevel = 1.01f;  // top of the curve; above 1, so that no seam stays visible

  std::vector<Ref<Texture>> Textures;
  float Duration = 1;        // seconds
  float CurveOffset = 0.3f;  // delay of the second value, as a share of the duration
  float MaxSecondValue = 70;
  Vector2 TextureScale = {2, 2};
  FIELDS(Behaviour, Textures, Duration, CurveOffset, MaxSecondValue, TextureScale)

  static inline const PropertyId TextureId = "_TransitionTexture", FirstValueId = "_TransitionLevel",
                                 SecondValueId = "_TransitionWidth";

  std::vector<Ref<Material>> Materials;

  void CollectMaterials(const std::vector<Ref<Renderer>>& renderers);
  void ApplyShaders(float first, float second, const Ref<Shader>& shader);
  void ApplyCurve(const AnimationCurve& curve, float fraction, float laggedFraction);
  void SetValues(float first, float second);
};

/// Shows a transition with its own shader. Afterwards, restores the shaders of the renderers.
class CurveMaterialEffect : public CurveMaterialBase {
 public:
  Ref<Shader> EffectShader;
  std::vector<Ref<Renderer>> Renderers;
  AnimationCurve Curve;  // its input is the remaining share of the time, from 1 to 0
  Ref<SoundPlayer> Sound;
  FIELDS(CurveMaterialBase, EffectShader, Renderers, Curve, Sound)

  std::vector<Ref<Shader>> SavedShaders;  // one for each material
  float TimeLeft = 0;
  bool Running = false;

  void Start() override { Play(); }
  void Play();
  void Update() override;
  void RestoreShaders();
};

}  // namespace game
