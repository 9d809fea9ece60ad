#pragma once

#include "render/postfx/standalone/blit_fx_base.h"

namespace game {

/// Blurs the whole picture at a reduced size.
class SeparableBlurFx : public BlitFxBase {
 public:
  int Downsample = 1;  // number of times that the size is halved
  float BlurSize = 3;
  int BlurIterations = 2;
  int BlurType = 0;  // other values than 0 use the second pair of passes
  Ref<platform::Shader> Shader = FxShader("QuickBlur");
  FIELDS(BlitFxBase, Downsample, BlurSize, BlurIterations, BlurType, Shader)
  Ref<platform::Material> Material;

  bool PrepareResources() override { return Prepare(false, {{Shader, Material}}); }
  void OnDisable() override { FxGraphicsUtil::DestroyNow(Material); }

 private:
  void Render(const Ref<RenderTexture>& source, const Ref<RenderTexture>& destination) override;
};

/// Blurs with four samples whose distance grows in each iteration. All cameras share one material.
class ConeTapBlurFx : public Behaviour, public ImageEffect {
 public:
  int Iterations = 3;
  float BlurSpread = 0.6f;
  Ref<platform::Shader> Shader = FxShader("ConeTap");
  FIELDS(Behaviour, Iterations, BlurSpread, Shader)

  void Start() override;
  void OnDisable() override;
  void OnRenderImage(const Ref<RenderTexture>& source, const Ref<RenderTexture>& destination) override;

 private:
  const Ref<Material>& SharedMaterial() const;
  TemporaryTexture Tapped(const Ref<Texture>& source, FxSize size, float offset) const;
};

/// Blurs everything except a strip or a circle in the middle.
class AreaBlurFx : public BlitFxBase {
 public:
  int Mode = 0;
  int Quality = 1;
  float BlurArea = 1;
  float MaxBlurSize = 5;
  int Downsample = 0;  // number of times that the size is halved
  Ref<platform::Shader> Shader = FxShader("AreaBlur");
  FIELDS(BlitFxBase, Mode, Quality, BlurArea, MaxBlurSize, Downsample, Shader)
  Ref<platform::Material> Material;

  bool PrepareResources() override { return Prepare(true, {{Shader, Material}}); }

 private:
  void Render(const Ref<RenderTexture>& source, const Ref<RenderTexture>& destination) override;
};

/// Blends each frame with earlier ones.
class AccumulationBlurFx : public ShaderFxBase {
 public:
  float BlurAmount = 0.8f;  // weight of the earlier frames
  bool ExtraBlur = false;
  FIELDS(ShaderFxBase, BlurAmount, ExtraBlur)

  AccumulationBlurFx() : ShaderFxBase("Accumulation") {}
  void OnDisable() override;
  void OnRenderImage(const Ref<RenderTexture>& source, const Ref<RenderTexture>& destination) override;

 private:
  Ref<RenderTexture> accumulation;
};

}  // namespace game
