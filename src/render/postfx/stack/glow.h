#pragma once

#include "render/postfx/stack/post_fx_effect.h"

namespace game {

/// Adds a glow around bright parts, also on the dirt of the lens.
class GlowFx : public EffectWithModel<GlowFxModel> {
 public:
  bool Active() const override { return PostFxEffect::Active() && Settings().Intensity > 0; }
  void Prepare(const Ref<RenderTexture>& source, const Ref<Material>& composite, const Ref<Texture>& exposure) const;

 private:
  void SetThreshold(Material& material) const;
  Ref<RenderTexture> Spread(const Ref<RenderTexture>& source, const Ref<Material>& material, int levels) const;
};

}  // namespace game
