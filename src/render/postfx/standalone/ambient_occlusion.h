/*
 * Declares four effects that attach to a camera and darken or shade its picture. ObscuranceFx and
 * DepthCreaseFx build on BlitFxBase, which calls their PrepareResources before Render and skips
 * drawing if it fails. The other two handle image events themselves and track their own readiness,
 * LegacyOcclusionFx with hasStarted and Supported, DepthNormalsScreenEffect with isInitialised.
 */
#pragma once

#include "render/postfx/standalone/blit_fx_base.h"

namespace game {

/// Darkens creases. Calculates positions from the depth texture.
class ObscuranceFx : public BlitFxBase {
 public:
  float Intensity = 0.5f;
  float Radius = 0.2f;
  // Each iteration is one horizontal and one vertical blur; 0 leaves the estimate unblurred.
  int BlurIterations = 1;
  float BlurFilterDistance = 1.25f;
  int Downsample = 0;  // number of times that the size is halved
  Ref<Texture> RandomTexture;
  Ref<platform::Shader> Shader = FxShader("Obscurance");
  FIELDS(BlitFxBase, Intensity, Radius, BlurIterations, BlurFilterDistance, Downsample, RandomTexture, Shader)
  Ref<platform::Material> Material;

  // Asks for depth support and writes the material into the field, where later calls reuse it
  // while the shader stays the same.
  bool PrepareResources() override { return Prepare(true, {{Shader, Material}}); }
  void OnDisable() override { FxGraphicsUtil::DestroyNow(Material); }

 private:
  void Render(const Ref<RenderTexture>& source, const Ref<RenderTexture>& destination) override;
};

/// Darkens creases. Samples depth and normals around each pixel.
class LegacyOcclusionFx : public Behaviour, public ImageEffect {
 public:
  float Radius = 0.4f;
  int SampleCount = 1;  // 0 (few) to 2 (many)
  float OcclusionIntensity = 1.5f;
  // Offset in source pixels, limited to 0 to 4 when drawing; 0 skips the blur.
  int Blur = 2;
  // Divides the width and height of the estimate, limited to 1 to 6; unlike Downsample above, it
  // is a divisor and not a number of halvings.
  int Downsampling = 2;
  float OcclusionAttenuation = 1;
  float MinZ = 0.01f;
  Ref<platform::Shader> Shader = FxShader("LegacyOcclusion");
  Ref<Texture> RandomTexture;
  FIELDS(Behaviour, Radius, SampleCount, OcclusionIntensity, Blur, Downsampling, OcclusionAttenuation, MinZ, Shader,
         RandomTexture)
  bool Supported = false;
  Ref<platform::Material> Material;

  static Ref<platform::Material> CreateMaterial(const Ref<platform::Shader>& shader);  // returns null for a null shader
  static void DestroyMaterial(const Ref<platform::Material>& material) { DestroyImmediate(material); }
  void CreateMaterials();

  void Start() override;
  // Adds to the camera's depth modes instead of replacing them.
  void OnEnable() override { GetComponent<Camera>()->DepthTextureMode |= DepthTexture::DepthNormals; }
  void OnDisable() override { DestroyMaterial(Material); }
  void OnRenderImage(const Ref<RenderTexture>& source, const Ref<RenderTexture>& destination) override;

 private:
  void ClampSettings();
  TemporaryTexture Estimate(const Ref<RenderTexture>& source);
  // Set by Start, so that frames drawn before it are copied and do not disable the effect.
  bool hasStarted = false;
};

/// Darkens pixels whose depth differs from a blurred copy of the depth.
class DepthCreaseFx : public BlitFxBase {
 public:
  float Intensity = 0.5f;
  int Softness = 1;  // number of blur passes
  // Multiplied by 1 / 512 of the picture height for each blur step.
  float Spread = 1;
  Ref<Shader> BlurShader = FxShader("SeparableBlur"), DepthFetchShader = FxShader("DepthFetch");
  Ref<Shader> ApplyShader = FxShader("Crease");
  FIELDS(BlitFxBase, Intensity, Softness, Spread, BlurShader, DepthFetchShader, ApplyShader)

  bool PrepareResources() override {
    // The pairs refer to the fields, so Prepare fills blur, depthFetch and apply directly.
    return Prepare(true, {{BlurShader, blur}, {DepthFetchShader, depthFetch}, {ApplyShader, apply}});
  }

 private:
  void Render(const Ref<RenderTexture>& source, const Ref<RenderTexture>& destination) override;
  Ref<Material> blur, depthFetch, apply;
};

/// Shades the picture by depth and normals, sampled in a small repeating pattern.
class DepthNormalsScreenEffect : public Behaviour, public ImageEffect {
 public:
  // Chooses pass 5 instead of 3 for the final draw.
  bool AlternateComposite = false;
  float Radius = 1, Bias = 0.1f, DepthTolerance = 0.2f, Thickness = 2.35f;
  float Intensity = 1.3f, Power = 1.15f;
  float ColorBleed = 1;  // values near 0 use a cheaper pass
  float BrightnessThreshold = 0;
  float FadeDistance = 500, FadeLength = 1;
  // HalfResolution halves the estimate but not the smoothed result. SmallPattern takes the 3 by 3
  // pattern instead of the 5 by 5 one.
  bool PreserveDetails = true, HalfResolution = false, ReduceSelfBleeding = false, SmallPattern = false;
  FIELDS(Behaviour, AlternateComposite, Radius, Bias, DepthTolerance, Thickness, Intensity, Power, ColorBleed,
         BrightnessThreshold, FadeDistance, FadeLength, PreserveDetails, HalfResolution, ReduceSelfBleeding,
         SmallPattern)

  void EnsureInitialised();
  void Initialise();
  void ClampSettings();

  void OnEnable() override { EnsureInitialised(); }
  // Limits are applied on each update, not while drawing.
  void Update() override { ClampSettings(); }
  void OnDisable() override;
  void OnRenderImage(const Ref<RenderTexture>& source, const Ref<RenderTexture>& destination) override;

 private:
  void Make3x3Pattern();
  void Make5x5Pattern();
  void SetSettings();
  TemporaryTexture Estimate(const Ref<RenderTexture>& source);
  TemporaryTexture Smoothed(TemporaryTexture term, FxSize size);

  Ref<Material> material;
  Ref<Texture2D> pattern3x3, pattern5x5;
  Ref<Camera> camera;
  // True only after Initialise has found its shader and made the material and patterns; OnDisable
  // clears it.
  bool isInitialised = false;
};

}  // namespace game
