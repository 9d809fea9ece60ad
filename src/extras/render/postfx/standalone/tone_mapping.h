#pragma once

#include "render/postfx/standalone/blit_fx_base.h"

namespace game {

/// Brings a picture of high range into that of the screen.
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
  float UpdateCurve();             // one over the range of the curve
  bool CreateAdaptationTexture();  // false when there is one
  void OnDisable() override { FxGraphicsUtil::DestroyNow(AdaptedLuminance, Material, CurveTexture); }

 private:
  void Render(const Ref<RenderTexture>& source, const Ref<RenderTexture>& destination) override;
  void RenderAdaptive(const Ref<RenderTexture>& source, const Ref<RenderTexture>& destination);
  TemporaryTexture MeasureLuminance(const Ref<RenderTexture>& source);
};

/// Stretches the contrast by the darkest and brightest parts of the last frames.
class AutoExposureFx : public Behaviour, public ImageEffect {
 public:
  float AdaptationSpeed = 0.02f;  // the share of the way in 1/30 s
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

/// Sends each channel through a curve, near and far things through different ones, and may replace one colour.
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

/// Looks each colour up in a cube of colours.
class LutGradeFx : public BlitFxBase {
 public:
  Ref<platform::Shader> Shader = FxShader("LookUp");
  FIELDS(BlitFxBase, Shader)
  Ref<platform::Material> Material;
  Ref<Texture3D> LookupTexture;
  std::string SourcePath;  // of the strip that it was made from

  bool PrepareResources() override;
  void OnDisable() override { FxGraphicsUtil::DestroyNow(Material); }
  void OnDestroy() override { FxGraphicsUtil::DestroyNow(LookupTexture); }

  void SetIdentityTable();
  static bool IsStripValid(const Ref<Texture2D>& strip);
  /// From the slices of blue side by side, with green running downwards.
  void ConvertStrip(const Ref<Texture2D>& strip, const std::string& path);

 private:
  void Render(const Ref<RenderTexture>& source, const Ref<RenderTexture>& destination) override;
  void MakeTable(int size, const std::function<Color(int red, int green, int blue)>& colorAt);
};

/// Looks each channel up in a ramp.
class RampRemapFx : public ShaderFxBase {
 public:
  Ref<Texture> RampTexture;
  FIELDS(ShaderFxBase, RampTexture)

  RampRemapFx() : ShaderFxBase("RampRemap") {}
  void OnRenderImage(const Ref<RenderTexture>& source, const Ref<RenderTexture>& destination) override;
};

/// Looks the brightness up in a ramp.
class RampOffsetFx : public ShaderFxBase {
 public:
  Ref<Texture> RampTexture;
  float RampOffset = 0;
  FIELDS(ShaderFxBase, RampTexture, RampOffset)

  RampOffsetFx() : ShaderFxBase("RampOffset") {}
  void OnRenderImage(const Ref<RenderTexture>& source, const Ref<RenderTexture>& destination) override;
};

}  // namespace game
