#pragma once

#include "render/postfx/stack/post_fx_effect.h"

namespace game {

/// Separates colours towards the edges of the picture.
class FringeFx : public EffectWithModel<FringeFxModel, PostFxCompositeEffect> {
 public:
  bool Active() const override { return PostFxEffect::Active() && Settings().Intensity > 0; }
  void Prepare(Material& material) override;
  void OnDisable() override { FxGraphicsUtil::DestroyLater(ownSpectrum); }

 private:
  Ref<Texture> OwnSpectrum();
  Ref<Texture2D> ownSpectrum;
};

}  // namespace game
