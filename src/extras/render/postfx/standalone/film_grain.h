/*
 * Declares two film grain effects with different life cycles. The tile effect builds on BlitFxBase
 * and makes its materials in PrepareResources. The old film effect is a plain behaviour that makes
 * its materials when it draws and destroys them when disabled. Both keep their settings in public
 * fields, and both write limited values back into some of them while drawing.
 */
#pragma once

#include "render/postfx/standalone/blit_fx_base.h"

namespace game {

/// Film grain from tiles, each of which shows a random part of a noise texture in every frame.
class GrainTileFx : public BlitFxBase {
 public:
  // Measured on the source picture, so a width of 1920 needs 30 columns.
  static constexpr float TileSize = 64;  // pixels

  float IntensityMultiplier = 0.25f;
  // All three are multiplied by IntensityMultiplier before the shader gets them: 0.5 becomes 0.125
  // with the defaults.
  float GeneralIntensity = 0.5f, BlackIntensity = 1, WhiteIntensity = 1;
  // Must be above 0 and below 1, since AddGrain divides by it and by 1 minus it.
  float MidGrey = 0.2f;
  bool ComputeGrain = false;
  // 0 draws the tiles at full size in one step. Higher values use a smaller texture, and Render
  // caps them at 0.99.
  float Softness = 0;
  bool Monochrome = false;
  Vector3 ChannelIntensities = Vector3::One;
  Vector3 Tiling = {64, 64, 64};
  float MonochromeTiling = 64;
  FilterMode NoiseFilterMode = FilterMode::Bilinear;
  Ref<Texture2D> NoiseTexture;
  Ref<Shader> NoiseShader = FxShader("GrainTiles"), ComputeNoiseShader = FxShader("GrainTilesCompute");
  FIELDS(BlitFxBase, IntensityMultiplier, GeneralIntensity, BlackIntensity, WhiteIntensity, MidGrey, ComputeGrain,
         Softness, Monochrome, ChannelIntensities, Tiling, MonochromeTiling, NoiseFilterMode, NoiseTexture, NoiseShader,
         ComputeNoiseShader)

  bool PrepareResources() override;

 private:
  // Pass indices for one material. Sharp works alone; Soft and AddSoft are used one after the
  // other.
  struct Passes {
    int Sharp, Soft, AddSoft;
  };
  void Render(const Ref<RenderTexture>& source, const Ref<RenderTexture>& destination) override;
  void AddGrain(const Ref<RenderTexture>& source, const Ref<RenderTexture>& destination, const Ref<Material>& material,
                Passes passes) const;
  void DrawTiles(const Ref<RenderTexture>& source, const Ref<RenderTexture>& destination, const Ref<Material>& material,
                 int pass) const;

  Ref<Material> noise, computeNoise;
};

/// Looks like an old film: the grain changes in every frame, and scratches stay for a moment.
class GrainScratchFx : public Behaviour, public ImageEffect {
 public:
  bool Monochrome = true;
  // Each frame draws a random strength between the two, after both are limited to 0 to 5.
  float GrainIntensityMin = 0.1f, GrainIntensityMax = 0.2f;
  float GrainSize = 2;
  float ScratchIntensityMin = 0.05f, ScratchIntensityMax = 0.25f;
  float ScratchRate = 10;  // number of new positions per second
  float ScratchJitter = 0.01f;
  Ref<Texture> GrainTexture, ScratchTexture;
  Ref<Shader> RgbShader = FxShader("OldFilmRgb"), YuvShader = FxShader("OldFilmYuv");
  FIELDS(Behaviour, Monochrome, GrainIntensityMin, GrainIntensityMax, GrainSize, ScratchIntensityMin,
         ScratchIntensityMax, ScratchRate, ScratchJitter, GrainTexture, ScratchTexture, RgbShader, YuvShader)

  void Start() override;
  // Start does not make these materials; CurrentMaterial requests them while drawing, so the
  // effect can be enabled again.
  void OnDisable() override { FxGraphicsUtil::DestroyNow(rgb, yuv); }
  void OnRenderImage(const Ref<RenderTexture>& source, const Ref<RenderTexture>& destination) override;

 private:
  void Sanitize();
  void MoveScratches();
  Ref<Material> CurrentMaterial();

  bool fallsBackToRgb = false;
  Ref<Material> rgb, yuv;
  // In seconds. Starting at 0 makes the first drawn frame choose a position.
  float scratchTimeLeft = 0;
  Vector2 scratchOffset;
};

}  // namespace game
