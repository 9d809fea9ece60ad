/*
 * Keeps the settings of a lens effect together with the three shaders and materials that it draws
 * with. PrepareResources must have filled the materials before Render uses them.
 */
#pragma once

#include "render/postfx/standalone/blit_fx_base.h"

namespace game {

/// Looks like a cheap lens: dark, blurred corners and coloured fringes.
class LensVignetteFx : public BlitFxBase {
 public:
  int AberrationMode = 0;  // 1 also separates colours along the axis
  // Render tests the absolute value, so a negative intensity also turns the vignette step on.
  float Intensity = 0.375f;
  float ChromaticAberration = 0.2f, AxialAberration = 0.5f;
  // With Blur at 0 no blurred copy is made, and BlurSpread has no effect.
  float Blur = 0, BlurSpread = 0.75f;
  float LuminanceDependency = 0.25f;
  // Sent to the shader with both signs, here as -2.5 and 2.5.
  float BlurDistance = 2.5f;
  Ref<Shader> VignetteShader = FxShader("LensVignette"), BlurShader = FxShader("SeparableBlur");
  Ref<Shader> AberrationShader = FxShader("Aberration");
  FIELDS(BlitFxBase, AberrationMode, Intensity, ChromaticAberration, AxialAberration, Blur, BlurSpread,
         LuminanceDependency, BlurDistance, VignetteShader, BlurShader, AberrationShader)
  Ref<Material> VignetteMaterial, BlurMaterial, AberrationMaterial;

  bool PrepareResources() override {
    return Prepare(
        false,
        {{VignetteShader, VignetteMaterial}, {BlurShader, BlurMaterial}, {AberrationShader, AberrationMaterial}});
  }

 private:
  void Render(const Ref<RenderTexture>& source, const Ref<RenderTexture>& destination) override;
  TemporaryTexture WithVignette(const Ref<RenderTexture>& source);
};

}  // namespace game
