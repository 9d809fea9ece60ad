#pragma once

#include "render/postfx/stack/post_fx_effect.h"

namespace game {

/// Adds film grain, which changes in every frame.
class GrainFx : public EffectWithModel<GrainFxModel, PostFxCompositeEffect> {
 public:
  bool Active() const override;
  void Prepare(Material& material) override;
  void OnDisable() override { FxGraphicsUtil::DestroyLater(grainTexture); }

 private:
  void DrawGrain();
  Ref<RenderTexture> grainTexture;
};

}  // namespace game
