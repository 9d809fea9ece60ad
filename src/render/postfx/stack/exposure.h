#pragma once

#include "render/postfx/stack/post_fx_effect.h"

namespace game {

/// Adapts the exposure to the brightness of the scene, like an eye. The result is a texture with one pixel.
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
  int pingPong = 0;  // index of the texture to be written next
  Ref<RenderTexture> debugTexture;
  bool firstFrame = true;
};

}  // namespace game
