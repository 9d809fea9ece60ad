/*
 * Declares the bloom effects and the settings they expose. FlareBloomBase holds what the two
 * effects with lens flares have in common, and each derived class adds its own shaders, materials
 * and way of blurring. For effects based on BlitFxBase, PrepareResources makes the materials from
 * the shader fields, and Render then uses them. MipGlowEffect stands apart: it checks for support
 * in Start and makes its material itself.
 */
#pragma once

#include "render/postfx/standalone/blit_fx_base.h"

namespace game {

/// Common base of QualityBloomFx and FlareBloomFx.
class FlareBloomBase : public BlitFxBase {
 public:
  // The values are compared with the plain int FlareMode. The effects test for Ghosts first and
  // treat other values as some form of streaks.
  enum : int { Ghosts, Streaks, GhostsAndStreaks };

  int EditorMode = 0;
  // With HDR on, Compose ignores this and uses pass 1.
  int BlendPass = 1;  // pass of the last blit, unless HDR is on
  int HdrMode = 0;    // 0 uses the camera's setting, 1 is on, other values are off
  float BloomThreshold = 0.5f;
  int BloomBlurIterations = 2, StreakBlurIterations = 2;
  int FlareMode = Streaks;
  float FlareThreshold = 0.3f;
  Color FlareColorA = {0.4f, 0.4f, 0.8f, 0.75f};  // also the colour of the streaks
  Color FlareColorB = {0.4f, 0.8f, 0.8f, 0.75f}, FlareColorC = {0.8f, 0.4f, 0.8f, 0.75f};
  Color FlareColorD = {0.8f, 0.4f, 0, 0.75f};
  Ref<Texture> FlareMask;
  float BlurSpread = 0, BloomIntensity = 0, StreakWidth = 0, FlareIntensity = 0;  // each class sets its own defaults
  Ref<Shader> FlareShader = FxShader("GhostFlares"), BlendShader = FxShader("BloomBlend");
  Ref<Shader> BrightPassShader = FxShader("BrightPass");
  FIELDS(BlitFxBase, EditorMode, BlendPass, HdrMode, BloomThreshold, BloomBlurIterations, StreakBlurIterations,
         FlareMode, FlareThreshold, FlareColorA, FlareColorB, FlareColorC, FlareColorD, FlareMask, BlurSpread,
         BloomIntensity, StreakWidth, FlareIntensity, FlareShader, BlendShader, BrightPassShader)
  bool HdrInUse = false;
  // Made from the shaders by PrepareResources of the derived class, so they are not listed in
  // FIELDS.
  Ref<Material> FlareMaterial, BlendMaterial, BrightPassMaterial;

 protected:
  // Also sets HdrInUse, so call it at the start of each frame, before Compose.
  RenderTextureFormat DecideFormat(const Ref<RenderTexture>& source);
  // The alpha of the colour works as a strength: with the defaults and an intensity of 1, red is
  // 0.4 * 0.75 = 0.3 and blue 0.8 * 0.75 = 0.6.
  Color StreakTint() const { return FlareColorA * FlareColorA.A * FlareIntensity; }
  void BlendFlares(const Ref<Texture>& from, const Ref<RenderTexture>& to) const;
  void Compose(const Ref<Texture>& bloom, const Ref<Texture>& source, const Ref<RenderTexture>& destination) const;
};

/// Bloom, with ghosts and streaks in any direction.
class QualityBloomFx : public FlareBloomBase {
 public:
  // Values above 0 add up the blur iterations, blur the ghosts and enlarge the bloom before the
  // final blend.
  int Quality = 1;  // 0 is fast
  Color ThresholdColor = Color::White;
  // Used by the streaks only, with 0 as horizontal.
  float StreakRotation = 0;  // radians
  float FlareSaturation = 0.75f;
  Ref<Shader> BlurShader = FxShader("BlurAndFlares");
  FIELDS(FlareBloomBase, Quality, ThresholdColor, StreakRotation, FlareSaturation, BlurShader)
  Ref<Material> BlurMaterial;

  QualityBloomFx();
  bool PrepareResources() override;

 private:
  void Render(const Ref<RenderTexture>& source, const Ref<RenderTexture>& destination) override;
  TemporaryTexture Quartered(const Ref<RenderTexture>& source, RenderTextureFormat format) const;
  // Leaves the result in `bloom`. The old content of `sum` is lost at high quality.
  void BlurBloom(TemporaryTexture& bloom, const Ref<RenderTexture>& sum, float aspect);
  // Draws the streaks into `bloom`. `streaks` is scratch space whose old content is discarded.
  void AddStreaks(const Ref<RenderTexture>& bloom, const Ref<RenderTexture>& streaks, float aspect) const;
  // Draws the ghosts into `bloom`, and overwrites `spare` at high quality only.
  void AddGhosts(const Ref<RenderTexture>& bloom, const Ref<RenderTexture>& spare) const;

  void AddTo(float intensity, const Ref<Texture>& from, const Ref<RenderTexture>& to) const;
  // The type of the threshold selects the shader pass: a float applies one value throughout, and a
  // Color has a value for each channel.
  void BrightFilter(float threshold, const Ref<Texture>& from, const Ref<RenderTexture>& to) const;
  void BrightFilter(const Color& threshold, const Ref<Texture>& from, const Ref<RenderTexture>& to) const;
  // Both arguments may be the same picture.
  void MaskFlares(const Ref<RenderTexture>& from, const Ref<RenderTexture>& to) const;
};

/// Bloom, with ghosts and horizontal streaks.
class FlareBloomFx : public FlareBloomBase {
 public:
  float MaskWeight = 0.5f;
  // While this is false, Render skips the flares whatever FlareMode and FlareIntensity say.
  bool LensFlares = false;
  Ref<Shader> VignetteShader = FxShader("FlareVignette"), BlurShader = FxShader("SeparableBlur");
  Ref<Shader> AddShader = FxShader("Add"), StreakShader = FxShader("Streaks");
  FIELDS(FlareBloomBase, MaskWeight, LensFlares, VignetteShader, BlurShader, AddShader, StreakShader)

  FlareBloomFx();
  bool PrepareResources() override;

 private:
  // The working set of one frame, with all three pictures at a quarter of the source size. `First`
  // starts with the bright parts, and BlurBloom leaves the vertical blur in `Second`. Aspect is
  // width / height of the source, used to make horizontal offsets match vertical ones.
  struct Pictures {
    TemporaryTexture Bloom, First, Second;
    float Aspect;
  };
  void Render(const Ref<RenderTexture>& source, const Ref<RenderTexture>& destination) override;
  // Not const, because it raises BloomBlurIterations to at least 1.
  void BlurBloom(const Pictures& pictures);
  void AddGhosts(const Pictures& pictures) const;
  void AddStreaks(const Pictures& pictures) const;
  void BrightFilter(float threshold, float maskWeight, const Ref<Texture>& from, const Ref<RenderTexture>& to) const;
  void Vignette(float amount, const Ref<Texture>& from, const Ref<RenderTexture>& to) const;

  Ref<Material> vignette, blur, add, streak;
};

/// The simplest bloom: threshold, blur, add.
class QuickBloomFx : public BlitFxBase {
 public:
  float Threshold = 0.25f, Intensity = 0.75f;
  float BlurSize = 1;
  // At 0 the blur spread is halved as well, so the glow keeps about the same width.
  int Resolution = 0;  // 0 a quarter of the size, other values half
  int BlurIterations = 1;
  int BlurType = 0;  // other values than 0 use the second pair of passes
  Ref<platform::Shader> Shader = FxShader("QuickBloom");
  FIELDS(BlitFxBase, Threshold, Intensity, BlurSize, Resolution, BlurIterations, BlurType, Shader)
  Ref<platform::Material> Material;

  bool PrepareResources() override { return Prepare(false, {{Shader, Material}}); }
  void OnDisable() override { FxGraphicsUtil::DestroyNow(Material); }

 private:
  void Render(const Ref<RenderTexture>& source, const Ref<RenderTexture>& destination) override;
};

/// A glow in six sizes, each half as large as the previous one.
class MipGlowEffect : public Behaviour, public ImageEffect {
 public:
  // The shader gets e^x - 1, which is close to x for small values and grows faster for large ones:
  // 1 gives about 1.72.
  float GlowIntensity = 0.05f, LensIntensity = 0.05f;  // on a logarithmic scale
  float Spread = 4;
  Ref<platform::Shader> Shader = FxShader("MipGlow");
  Ref<Texture> LensTexture;
  FIELDS(Behaviour, GlowIntensity, LensIntensity, Spread, Shader, LensTexture)
  bool Supported = false;

  void Start() override;
  void OnDisable() override { FxGraphicsUtil::DestroyNow(material); }
  void OnRenderImage(const Ref<RenderTexture>& source, const Ref<RenderTexture>& destination) override;

 private:
  // Returns a new picture of the same size and format and leaves `level` as it is.
  TemporaryTexture Blurred(const Ref<RenderTexture>& level, float scale) const;
  Ref<Material> material;
};

}  // namespace game
