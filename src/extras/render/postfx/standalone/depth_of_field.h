/*
 * Declares two camera effects that blur the picture by distance from a focus and can draw bright
 * pixels as sprites. Each works on settings in public fields and gets a source and a destination
 * picture through a private Render override. The first keeps its compute buffers and a blur width
 * as members, so its steps share them. The second collects its working textures in one struct that
 * its steps receive by const reference.
 */
#pragma once

#include "render/postfx/standalone/blit_fx_base.h"

namespace game {

/// Blurs each pixel by its distance from the focus. If compute shaders are available, bright pixels can be drawn as
/// sprites.
class ScatterDofFx : public BlitFxBase {
 public:
  // BlurType holds one of these as a plain int, so the compiler does not stop other numbers.
  enum : int { DiscBlur, ScatteredBokeh };

  bool VisualizeFocus = false;
  float FocalLength = 10;  // metres, used if there is no object to focus on
  float FocalSize = 0.05f;
  float Aperture = 11.5f;
  Ref<Transform> FocusObject;
  float MaxBlurSize = 2;
  bool HighResolution = false;
  int BlurType = DiscBlur;
  int BlurSampleCount = 2;  // 0 (few) to 2 (many)
  bool NearBlur = false;
  float ForegroundOverlap = 1;
  Ref<Shader> MainShader = FxShader("ScatterDof"), BokehShader = FxShader("ScatterBokeh");
  float BokehThreshold = 0.5f, SpawnHeuristic = 0.0875f;
  Ref<Texture> BokehTexture;
  float BokehScale = 1.2f, BokehIntensity = 2.5f;
  // Repeats all public settings above, after the base class. The private materials, buffers and
  // blur width are left out.
  FIELDS(BlitFxBase, VisualizeFocus, FocalLength, FocalSize, Aperture, FocusObject, MaxBlurSize, HighResolution,
         BlurType, BlurSampleCount, NearBlur, ForegroundOverlap, MainShader, BokehShader, BokehThreshold,
         SpawnHeuristic, BokehTexture, BokehScale, BokehIntensity)

  bool PrepareResources() override;
  void OnEnable() override;
  void OnDisable() override;

 private:
  using Picture = const Ref<RenderTexture>&;
  // A private override, so outside code gets here through the virtual call in a base class.
  void Render(Picture source, Picture destination) override;
  void CreateBuffers();
  void ScatterAtFullSize(Picture source, Picture destination);
  void ScatterAtHalfSize(Picture source, Picture destination);
  void Gather(Picture source, Picture destination);

  // This method and those below write into pictures that the caller passes in. They return
  // nothing, so the caller has to supply the spare pictures as well.
  void WriteCircleOfConfusion(Picture target, bool dilatesForeground);
  void BlurSurroundings(Picture from, Picture blurred, Picture spare);
  void CollectBokeh(Picture from, Picture to, Picture surroundings, Picture foreground);
  void AddForeground(Picture foreground, Picture spare, Picture to);
  void DrawBokeh(Picture target, int pass);
  void Combine(Picture source, Picture destination, Picture blurred, Picture foreground, int pass);

  Ref<Material> main, bokeh;
  Ref<ComputeBuffer> drawArguments, points;
  // Kept as a member because the private steps have no parameter for it.
  float blurWidth = 1;
};

/// Blurs with copies of the picture in two smaller sizes. Can draw bright pixels as sprites without compute shaders.
class QuadBokehDofFx : public BlitFxBase {
 public:
  int Quality = 1;     // values above 1 also blur the foreground
  // The scale runs backwards: a larger number means a coarser picture.
  int Resolution = 4;  // 2 high, 3 medium, 4 low
  bool SimpleMode = true;
  float FocalPoint = 1, Smoothness = 0.5f;                             // used in simple mode
  float FocalZDistance = 0, FocalZStartCurve = 1, FocalZEndCurve = 1;  // used without simple mode
  Ref<Transform> FocusObject;
  float FocalSize = 0;
  int Blurriness = 2;
  float MaxBlurSpread = 1.75f;
  float ForegroundBlurExtrude = 1.15f;
  Ref<Shader> BlurShader = FxShader("TieredBlur"), MainShader = FxShader("TieredDof");
  bool Visualize = false;
  // The default of 1 leaves bit 2 clear, so setting Bokeh alone draws no sprites. 2 and 3 both
  // have the bit.
  int BokehDestination = 1;  // bits; bit 2 draws the sprites
  bool Bokeh = false;
  Ref<Shader> BokehShader = FxShader("QuadBokeh");
  Ref<Texture> BokehTexture;
  float BokehScale = 2.4f, BokehIntensity = 0.15f;
  float BokehContrastThreshold = 0.1f, BokehLuminanceThreshold = 0.55f;
  int BokehDownsample = 1;
  FIELDS(BlitFxBase, Quality, Resolution, SimpleMode, FocalPoint, Smoothness, FocalZDistance, FocalZStartCurve,
         FocalZEndCurve, FocusObject, FocalSize, Blurriness, MaxBlurSpread, ForegroundBlurExtrude, BlurShader,
         MainShader, Visualize, BokehDestination, Bokeh, BokehShader, BokehTexture, BokehScale, BokehIntensity,
         BokehContrastThreshold, BokehLuminanceThreshold, BokehDownsample)

  bool PrepareResources() override;
  void OnEnable() override;
  void OnDisable() override;

 private:
  // Not a setting: it is the same for all objects and missing from FIELDS.
  static constexpr float BokehExtraBlur = 2;
  using Picture = const Ref<RenderTexture>&;
  // Owns its textures by value, so they last exactly as long as the struct. The steps that take it
  // by const reference must not keep it.
  struct Tiers {
    TemporaryTexture Foreground, Medium, Defocus, Low, Sprites, BrightPixels;
  };

  void Render(Picture source, Picture destination) override;
  void SetFocus(FxSize size);
  // Const, so it cannot store the textures in the effect. The caller has to hold on to the
  // returned struct while the steps use it.
  Tiers Allocate(FxSize size, bool blursForeground) const;
  void BlurBackground(Picture source, Picture destination, const Tiers& tiers);
  void BlurForeground(Picture source, Picture destination, const Tiers& tiers);
  // Both settings must agree. Bokeh with destination 3 gives 3 & 2 = 2, so sprites are drawn; with
  // destination 1 the result is 0 and they are not.
  bool DrawsBokeh() const { return Bokeh && (BokehDestination & 2) != 0; }
  void PickBrightPixels(const Vector4& thresholds, const Tiers& tiers);
  void Downsample(Picture from, Picture to);
  void Blur(Picture from, Picture to, int rounds, int pass, float spread);
  void BlurNear(Picture from, Picture to, int rounds, int pass, float spread);
  void AddBokeh(const Tiers& tiers, Picture to);

  Ref<Material> blur, main, bokeh;
  // Starts at 5:4, the value in effect until a step stores another.
  float widthOverHeight = 1.25f;
};

}  // namespace game
