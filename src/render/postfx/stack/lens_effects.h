#pragma once

#include "render/postfx/stack/post_fx_effect.h"

namespace game {

/// Follows the brightness of the scene as an eye does. The result is a texture of one pixel.
class ExposureFx : public EffectWithModel<ExposureFxModel> {
 public:
  bool Active() const override;
  void OnEnable() override { ResetHistory(); }
  void OnDisable() override;

  void ResetHistory() { firstFrame = true; }
  Vector4 HistogramScaleOffsetRes() const;
  Ref<RenderTexture> Prepare(const Ref<RenderTexture>& source);
  void DrawDebugView() const;

 private:
  void CountHistogram(const Ref<RenderTexture>& source);
  void SetAdaptation(Material& material) const;
  Ref<RenderTexture> Adapt(const Ref<Material>& material);
  void ShowHistogram(const Ref<Material>& material);

  Ref<ComputeShader> histogramShader;
  Ref<ComputeBuffer> histogramBuffer;
  std::array<Ref<RenderTexture>, 2> exposurePool;
  int pingPong = 0;  // the one to be written next
  Ref<RenderTexture> debugTexture;
  bool firstFrame = true;
};

/// Blurs what lies before and behind the plane that a thin lens shows sharp.
class FocusBlurFx : public EffectWithModel<FocusBlurFxModel> {
 public:
  bool Active() const override;
  int CameraFlags() const override { return DepthTexture::Depth; }
  void OnDisable() override { cocHistory = {}; }

  float FocalLength() const;  // metres
  float MaxCocRadius(int height) const;
  bool HistoryMatches(FxSize size) const;
  void Prepare(const Ref<RenderTexture>& source, const Ref<Material>& composite, bool temporalActive, Vector2 jitter,
               float blending);

 private:
  Vector4 SetLens(Material& material, FxSize size) const;
  Ref<RenderTexture> Steadied(const Ref<RenderTexture>& coc, const Ref<Material>& material, Vector2 jitter,
                              float blending);

  TemporaryTexture cocHistory;  // the circles of confusion of the last frame
};

/// Lets bright parts bleed light, also into dirt on the lens.
class GlowFx : public EffectWithModel<GlowFxModel> {
 public:
  bool Active() const override { return PostFxEffect::Active() && Settings().Intensity > 0; }
  void Prepare(const Ref<RenderTexture>& source, const Ref<Material>& composite, const Ref<Texture>& exposure) const;

 private:
  void SetThreshold(Material& material) const;
  Ref<RenderTexture> Spread(const Ref<RenderTexture>& source, const Ref<Material>& material, int levels) const;
};

}  // namespace game
