#pragma once

#include "render/postfx/standalone/blit_fx_base.h"

namespace game {

/// Adds the scene's distance fog and a fog below a height to the finished picture.
class HeightFogFx : public BlitFxBase {
 public:
  bool DistanceFog = true, RadialDistance = false;
  bool UsesHeight = true;
  float Height = 1, HeightDensity = 2;
  float StartDistance = 0;
  Ref<platform::Shader> Shader = FxShader("ScreenFog");
  FIELDS(BlitFxBase, DistanceFog, RadialDistance, UsesHeight, Height, HeightDensity, StartDistance, Shader)
  Ref<platform::Material> Material;

  bool PrepareResources() override { return Prepare(true, {{Shader, Material}}); }

 protected:
  void Render(const Ref<RenderTexture>& source, const Ref<RenderTexture>& destination) override;
  virtual float Density() const { return HeightDensity * 0.5f; }
};

/// Fog with its own colour. Prepares its resources only once.
class TintedHeightFogFx : public HeightFogFx {
 public:
  float DensityScale = 1;
  Color FogColor;
  float FogAmount = 0;
  bool FogSwitch = false;
  FIELDS(HeightFogFx, DensityScale, FogColor, FogAmount, FogSwitch)

  void Start() override;
  void OnRenderImage(const Ref<RenderTexture>& source, const Ref<RenderTexture>& destination) override;

 private:
  float Density() const override { return HeightFogFx::Density() * DensityScale; }
};

}  // namespace game
