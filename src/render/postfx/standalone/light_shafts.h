#pragma once

#include "render/postfx/standalone/blit_fx_base.h"

namespace game {

/// Draws visible rays from a light, around the objects in front of it.
class LightShaftsFx : public BlitFxBase {
 public:
  int Resolution = 1;  // 0 a quarter, 1 half, 2 the full size
  int BlendMode = 0;
  Ref<Transform> LightTransform;  // null for the middle of the screen
  int RadialBlurIterations = 2;
  Color LightColor = Color::White;
  Color Threshold = {0.87f, 0.74f, 0.65f};
  float BlurRadius = 2.5f;
  float ShaftIntensity = 1.15f;
  float MaxRadius = 0.75f;
  bool UseDepthTexture = true;  // finds the sky by the depth; false renders the sky again
  Ref<Shader> ShaftsShader = FxShader("LightShafts"), ClearShader = FxShader("Clear");
  FIELDS(BlitFxBase, Resolution, BlendMode, LightTransform, RadialBlurIterations, LightColor, Threshold, BlurRadius,
         ShaftIntensity, MaxRadius, UseDepthTexture, ShaftsShader, ClearShader)
  Ref<Material> ShaftsMaterial, ClearMaterial;

  bool PrepareResources() override {
    return Prepare(UseDepthTexture, {{ShaftsShader, ShaftsMaterial}, {ClearShader, ClearMaterial}});
  }

 private:
  void Render(const Ref<RenderTexture>& source, const Ref<RenderTexture>& destination) override;
  TemporaryTexture BrightSky(const Ref<RenderTexture>& source);
  void BlurRadially(TemporaryTexture& shafts);
};

}  // namespace game
