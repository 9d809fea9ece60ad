#pragma once

#include "render/postfx/standalone/blit_fx_base.h"

namespace game {

/// Converts an HDR picture to the range of the screen.
class LegacyToneMapFx : public BlitFxBase {
 public:
  enum : int { Simple, UserCurve, Filmic, Photographic, Optimized, Adaptive, AdaptiveWithWhite };

  int Operator = Photographic;
  int AdaptiveTextureSize = 256;  // a power of two
  AnimationCurve RemapCurve;
  float Exposure = 1.5f;
  float MiddleGrey = 0.4f, White = 2;
  float AdaptionSpeed = 1.5f;
  Ref<platform::Shader> Shader = FxShader("ToneMap");
  bool ValidFormat = true;
  FIELDS(BlitFxBase, Operator, AdaptiveTextureSize, RemapCurve, Exposure, MiddleGrey, White, AdaptionSpeed, Shader,
         ValidFormat)
  Ref<Texture2D> CurveTexture;
  Ref<platform::Material> Material;
  Ref<RenderTexture> AdaptedLuminance;
  RenderTextureFormat LuminanceFormat = RenderTextureFormat::ARGBHalf;

  bool PrepareResources() override;
  float UpdateCurve();             // returns 1 / range of the curve
  bool CreateAdaptationTexture();  // returns false if it exists already
  void OnDisable() override { FxGraphicsUtil::DestroyNow(AdaptedLuminance, Material, CurveTexture); }

 private:
  void Render(const Ref<RenderTexture>& source, const Ref<RenderTexture>& destination) override;
  void RenderAdaptive(const Ref<RenderTexture>& source, const Ref<RenderTexture>& destination);
  TemporaryTexture MeasureLuminance(const Ref<RenderTexture>& source);
};

/// Adapts the contrast to the darkest and brightest parts of the last frames.
class AutoExposureFx : public Behaviour, public ImageEffect {
 public:
  float AdaptationSpeed = 0.02f;  // share of the difference that is adapted in 1/30 s
  float LowerLimit = 0.2f, UpperLimit = 0.6f;
  Ref<Shader> LuminanceShader = FxShader("Luminance"), ReduceShader = FxShader("Reduce");
  Ref<Shader> AdaptShader = FxShader("Adapt"), ApplyShader = FxShader("Stretch");
  FIELDS(Behaviour, AdaptationSpeed, LowerLimit, UpperLimit, LuminanceShader, ReduceShader, AdaptShader, ApplyShader)

  void Start() override;
  void OnEnable() override;
  void OnDisable() override { FxGraphicsUtil::DestroyNow(adapted[0], adapted[1], luminance, reduce, adapt, apply); }
  void OnRenderImage(const Ref<RenderTexture>& source, const Ref<RenderTexture>& destination) override;

 private:
  void Adapt(const Ref<Texture>& measured);

  std::array<Ref<RenderTexture>, 2> adapted;
  int current = 0;
  Ref<Material> luminance, reduce, adapt, apply;
};

/// Maps each channel by a curve, with different curves for near and far objects. Can also replace one colour.
class CurveGradeFx : public BlitFxBase {
 public:
  using Curve = std::optional<AnimationCurve>;
  static AnimationCurve Rising() { return {{0, 0}, {1, 1}}; }

  Curve RedCurve = Rising(), GreenCurve = Rising(), BlueCurve = Rising();
  bool DepthCorrection = false;
  AnimationCurve DepthCurve = Rising();
  AnimationCurve DepthRedCurve = Rising(), DepthGreenCurve = Rising(), DepthBlueCurve = Rising();
  float Saturation = 1;
  bool SelectiveCorrection = false;
  Color KeyColor = Color::White, TargetColor = Color::White;
  int Mode = 0;  // 1 needs depth textures
  Ref<Shader> DepthShader = FxShader("CurvesByDepth"), SimpleShader = FxShader("Curves");
  Ref<Shader> SelectiveShader = FxShader("ReplaceColor");
  FIELDS(BlitFxBase, RedCurve, GreenCurve, BlueCurve, DepthCorrection, DepthCurve, DepthRedCurve, DepthGreenCurve,
         DepthBlueCurve, Saturation, SelectiveCorrection, KeyColor, TargetColor, Mode, DepthShader, SimpleShader,
         SelectiveShader)
  bool TexturesNeedUpdate = true;

  bool PrepareResources() override;
  void Start() override;
  void BakeCurves();

 private:
  void Render(const Ref<RenderTexture>& source, const Ref<RenderTexture>& destination) override;
  Ref<Material> PrepareCurveMaterial();

  Ref<Material> simple, byDepth, selective;
  Ref<Texture2D> channels, depthChannels, depthRamp;
};

/// Maps colours by a 3D lookup table.
class LutGradeFx : public BlitFxBase {
 public:
  Ref<platform::Shader> Shader = FxShader("LookUp");
  FIELDS(BlitFxBase, Shader)
  Ref<platform::Material> Material;
  Ref<Texture3D> LookupTexture;
  std::string SourcePath;  // path of the strip that LookupTexture was made from

  bool PrepareResources() override;
  void OnDisable() override { FxGraphicsUtil::DestroyNow(Material); }
  void OnDestroy() override { FxGraphicsUtil::DestroyNow(LookupTexture); }

  void SetIdentityTable();
  static bool IsStripValid(const Ref<Texture2D>& strip);
  /// Reads a strip with the slices of blue next to each other. Green increases downwards.
  void ConvertStrip(const Ref<Texture2D>& strip, const std::string& path);

 private:
  void Render(const Ref<RenderTexture>& source, const Ref<RenderTexture>& destination) override;
  void MakeTable(int size, const std::function<Color(int red, int green, int blue)>& colorAt);
};

/// Maps each channel by a ramp texture.
class RampRemapFx : public ShaderFxBase {
 public:
  Ref<Texture> RampTexture;
  FIELDS(ShaderFxBase, RampTexture)

  RampRemapFx() : ShaderFxBase("RampRemap") {}
  void OnRenderImage(const Ref<RenderTexture>& source, const Ref<RenderTexture>& destination) override;
};

/// Maps the brightness by a ramp texture.
class RampOffsetFx : public ShaderFxBase {
 public:
  Ref<Texture> RampTexture;
  float RampOffset = 0;
  FIELDS(ShaderFxBase, RampTexture, RampOffset)

  RampOffsetFx() : ShaderFxBase("RampOffset") {}
  void OnRenderImage(const Ref<RenderTexture>& source, const Ref<RenderTexture>& destination) override;
};

}  // namespace game
