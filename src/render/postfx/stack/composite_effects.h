#pragma once

#include "render/postfx/stack/post_fx_effect.h"

namespace game {

/// Lets colours drift apart towards the edges.
class FringeFx : public EffectWithModel<FringeFxModel, PostFxCompositeEffect> {
 public:
  bool Active() const override { return PostFxEffect::Active() && Settings().Intensity > 0; }
  void Prepare(Material& material) override;
  void OnDisable() override { FxGraphicsUtil::DestroyLater(ownSpectrum); }

 private:
  Ref<Texture> OwnSpectrum();
  Ref<Texture2D> ownSpectrum;
};

/// Grades with a table that a designer has made.
class CustomLutFx : public EffectWithModel<CustomLutFxModel, PostFxCompositeEffect> {
 public:
  bool Active() const override;
  void Prepare(Material& material) override;
  void DrawOnScreen() const;
};

/// Darkens the borders.
class VignetteFx : public EffectWithModel<VignetteFxModel, PostFxCompositeEffect> {
 public:
  void Prepare(Material& material) override;
};

/// The grain of a film, drawn anew in every frame.
class GrainFx : public EffectWithModel<GrainFxModel, PostFxCompositeEffect> {
 public:
  bool Active() const override;
  void Prepare(Material& material) override;
  void OnDisable() override { FxGraphicsUtil::DestroyLater(grainTexture); }

 private:
  void DrawGrain();
  Ref<RenderTexture> grainTexture;
};

/// Hides the steps between colours with noise.
class DitherFx : public EffectWithModel<DitherFxModel, PostFxCompositeEffect> {
 public:
  static constexpr int NoiseCount = 64;
  static std::string NoisePath(int index) { return "Effects/Noise" + std::to_string(index); }

  void Prepare(Material& material) override;
  void OnDisable() override { noiseTextures.clear(); }

 private:
  void LoadNoiseTextures();
  std::vector<Ref<Texture2D>> noiseTextures;
  int noiseIndex = 0;
};

}  // namespace game
