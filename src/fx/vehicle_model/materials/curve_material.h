#pragma once

#include "audio/players/sound_player.h"
#include "platform/core/curves.h"
#include "platform/graphics/material.h"
#include "platform/graphics/renderer.h"

namespace game {

/// What the transitions of whole models share: a shader with a random texture and two values. The first one follows a
/// curve, the second one a straight line that lags behind.
class CurveMaterialBase : public Behaviour {
 public:
  static constexpr float FullLevel = 1.01f;  // the curve's top, a little above 1, so that no seam is left

  std::vector<Ref<Texture>> Textures;
  float Duration = 1;         // seconds
  float CurveOffset = 0.3f;   // the lag, as a share of the duration
  float MaxSecondValue = 70;  //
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

/// Takes renderers out of another look when it appears, and gives them back their own shaders.
class CurveMaterialEffect : public CurveMaterialBase {
 public:
  Ref<Shader> EffectShader;
  std::vector<Ref<Renderer>> Renderers;
  AnimationCurve Curve;  // over the share of the time that is left
  Ref<SoundPlayer> Sound;
  FIELDS(CurveMaterialBase, EffectShader, Renderers, Curve, Sound)

  std::vector<Ref<Shader>> SavedShaders;  // of the materials
  float TimeLeft = 0;
  bool Running = false;

  void Start() override { Play(); }
  void Play();
  void Update() override;
  void RestoreShaders();
};

}  // namespace game
