#pragma once

#include "render/postfx/standalone/blit_fx_base.h"

namespace game {

/// Increases the difference between the picture and its blurred copy.
class UnsharpContrastFx : public BlitFxBase {
 public:
  float Intensity = 0.5f, Threshold = 0;
  float BlurSpread = 1;  // in pixels of a picture with a quarter of the size
  Ref<Shader> BlurShader = FxShader("SeparableBlur"), CompositeShader = FxShader("Contrast");
  FIELDS(BlitFxBase, Intensity, Threshold, BlurSpread, BlurShader, CompositeShader)

  bool PrepareResources() override { return Prepare(false, {{CompositeShader, composite}, {BlurShader, blur}}); }

 private:
  void Render(const Ref<RenderTexture>& source, const Ref<RenderTexture>& destination) override;
  Ref<Material> blur, composite;
};

}  // namespace game
