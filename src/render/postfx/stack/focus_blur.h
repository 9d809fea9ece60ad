#pragma once

#include "render/postfx/stack/post_fx_effect.h"

namespace game {

/// Blurs objects in front of and behind the focus of a thin lens.
class FocusBlurFx : public EffectWithModel<FocusBlurFxModel> {
 public:
  bool Active() const override;
  int CameraFlags() const override { return DepthTexture::Depth; }
  void OnDisable() override { cocHistory = {}; }

  float FocalLength() const;  // in metres
  float MaxCocRadius(int height) const;
  bool HistoryMatches(FxSize size) const;
  void Prepare(const Ref<RenderTexture>& source, const Ref<Material>& composite, bool temporalActive, Vector2 jitter,
               float blending);

 private:
  Vector4 SetLens(Material& material, FxSize size) const;
  Ref<RenderTexture> Steadied(const Ref<RenderTexture>& coc, const Ref<Material>& material, Vector2 jitter,
                              float blending);

  TemporaryTexture cocHistory;  // circles of confusion of the last frame
};

}  // namespace game
