/*
 * Maps the colours of a picture by tone curves, measured brightness, ramps or a 3D table. Effects
 * with curves bake them into small textures, which the shaders then read for each pixel. The two
 * adaptive effects shrink the picture to one pixel and blend it into a 1 x 1 texture that lives on
 * between frames, so their result depends on earlier pictures. In the effects based on BlitFxBase,
 * PrepareResources must supply the materials before Render uses them.
 */
#include "extras/render/postfx/standalone/tone_mapping.h"

#include "platform/machine/system_info.h"

namespace game {
namespace {

using Format = RenderTextureFormat;

// Keeps exposure, adaption speed and middle grey above 0.
constexpr float LeastValue = 0.001f;

const bool hasShaders = DefineFxShaders({{"ToneMap", 11},
                                         {"Luminance"},
                                         {"Reduce"},
                                         {"Adapt"},
                                         {"Stretch"},
                                         {"Curves"},
                                         {"CurvesByDepth"},
                                         {"ReplaceColor"},
                                         {"LookUp", 2},
                                         {"RampRemap"},
                                         {"RampOffset"}});

// Keeps an existing ramp, so repeated preparation does not lose the baked pixels.
void EnsureRamp(Ref<Texture2D>& ramp, int rows) {
  if (ramp) return;
  ramp = New<Texture2D>(256, rows, TextureFormat::ARGB32, false, true);
  ramp->WrapMode = WrapMode::Clamp;
  ramp->HideFlags = FxHideFlags::NotSaved;
}

/// Writes a row of greys for each curve, from 0 to `range`. In spite of rounding, the steps reach each column exactly
/// once.
void BakeRamp(Texture2D& ramp, std::initializer_list<const AnimationCurve*> curves, float range = 1) {
  for (int row = 0; const AnimationCurve* curve : curves) {
    for (float t = 0; t <= 1; t += 0.003921569f) {
      // The ramp holds only values from 0 to 1, so higher parts of a curve are cut off. With a
      // range of 2, the middle of the ramp shows the curve at 1.
      const float value = Mathf::Clamp01(curve->Evaluate(t * range));
      ramp.SetPixel(TruncToInt32(t * 255), row, {value, value, value});
    }
    ++row;
  }
  ramp.Apply();
}

}  // namespace

bool LegacyToneMapFx::PrepareResources() {
  ProbeSupport(false, true);
  MakeMaterials({{Shader, Material}});
  // Only this operator reads the ramp.
  if (Operator == UserCurve) EnsureRamp(CurveTexture, 1);
  return ReportSupport();
}

// The time of the last key is the range of the curve and must not be 0, because it is a divisor.
// An empty curve becomes a line from 0 to 1 over the inputs 0 to 2. The result is then 0.5, which
// brings an input of 2 to the end of the ramp.
float LegacyToneMapFx::UpdateCurve() {
  if (RemapCurve.Length() == 0) RemapCurve = AnimationCurve{{0, 0}, {2, 1}};
  const float range = RemapCurve.Keys().back().Time;
  BakeRamp(*CurveTexture, {&RemapCurve}, range);
  return 1 / range;
}

// The result tells RenderAdaptive whether there is an earlier brightness to blend with.
bool LegacyToneMapFx::CreateAdaptationTexture() {
  if (AdaptedLuminance) return false;
  LuminanceFormat = FxGraphicsUtil::Supports(Format::RGHalf) ? Format::RGHalf : Format::ARGBHalf;
  AdaptedLuminance = New<RenderTexture>(1, 1, 0, LuminanceFormat);
  AdaptedLuminance->HideFlags = FxHideFlags::NotSaved;
  return true;
}

void LegacyToneMapFx::Render(const Ref<RenderTexture>& source, const Ref<RenderTexture>& destination) {
  // Follows the order of the enum: Filmic is 2 and takes pass 5.
  constexpr std::array passes{6, 4, 5, 8, 7};  // index of the pass for each operator
  Exposure = std::max(Exposure, LeastValue);
  // Also guards the array above, since only the operators 0 to 4 get past this line.
  if (Operator < Simple || Operator > Optimized) return RenderAdaptive(source, destination);
  if (Operator == UserCurve) {
    // Bakes the curve for each picture, so changes to it show at once.
    Material->SetFloat("_RangeScale", UpdateCurve());
    Material->SetTexture("_Curve", CurveTexture);
  } else {
    Material->SetFloat("_Exposure", Operator == Optimized ? Exposure * 0.5f : Exposure);
  }
  Graphics::Blit(source, destination, Material, passes[Operator]);
}

void LegacyToneMapFx::RenderAdaptive(const Ref<RenderTexture>& source, const Ref<RenderTexture>& destination) {
  // Must come before the measurement, because it also chooses the LuminanceFormat that
  // MeasureLuminance draws with.
  const bool isFresh = CreateAdaptationTexture();
  const TemporaryTexture measured = MeasureLuminance(source);
  AdaptionSpeed = std::max(AdaptionSpeed, LeastValue);
  Material->SetFloat("_AdaptionSpeed", AdaptionSpeed);
  // A new texture has no earlier value, so it gets pass 3. Later pictures use pass 2, which works
  // with AdaptionSpeed.
  Graphics::Blit(measured, AdaptedLuminance, Material, isFresh ? 3 : 2);

  MiddleGrey = std::max(MiddleGrey, LeastValue);
  Material->SetVector("_Settings", {MiddleGrey, MiddleGrey, MiddleGrey, White * White});
  Material->SetTexture("_Adapted", AdaptedLuminance);
  if (Operator == Adaptive || Operator == AdaptiveWithWhite) {
    return Graphics::Blit(source, destination, Material, Operator == Adaptive ? 0 : 10);
  }
  // An unknown operator is reported, and the picture passes through unchanged.
  Debug::LogError("Unknown tone mapping operator " + std::to_string(Operator), this);
  Graphics::Blit(source, destination);
}

/// Draws the picture into a square and halves it until one pixel is left.
TemporaryTexture LegacyToneMapFx::MeasureLuminance(const Ref<RenderTexture>& source) {
  auto picture = TemporaryTexture::Drawn(source, {AdaptiveTextureSize, AdaptiveTextureSize}, LuminanceFormat);
  auto halve = [&](const Ref<platform::Material>& material, int pass) {
    picture = TemporaryTexture::Drawn(picture, FxSize::Of(picture) / 2, LuminanceFormat, material, pass);
  };
  // The first halving always uses pass 1. From 256 it leads to 128, and seven more halvings reach
  // 1. Those use pass 9 for AdaptiveWithWhite and a plain copy for the others.
  halve(Material, 1);
  while (picture->Width() > 1) Operator == AdaptiveWithWhite ? halve(Material, 9) : halve({}, AllPasses);
  return picture;
}

void AutoExposureFx::Start() {
  if (!std::ranges::all_of(std::array{AdaptShader, ApplyShader, LuminanceShader, ReduceShader}, IsUsable))
    SetEnabled(false);
}

// OnDisable destroys both textures, so adaptation starts anew after each enabling.
void AutoExposureFx::OnEnable() {
  for (Ref<RenderTexture>& texture : adapted) {
    if (texture) continue;
    texture = New<RenderTexture>(1, 1, 0);
    texture->HideFlags = FxHideFlags::Hidden;
  }
}

void AutoExposureFx::OnRenderImage(const Ref<RenderTexture>& source, const Ref<RenderTexture>& destination) {
  auto measured =
      TemporaryTexture::Drawn(source, FxSize::Of(source), Format::Default, LazyMaterial(LuminanceShader, luminance));
  // Ends only at exactly 1 x 1, so it relies on FxSize not halving the shorter side below 1.
  while (FxSize::Of(measured) != FxSize{1, 1}) {
    measured = TemporaryTexture::Drawn(measured, FxSize::Of(measured) / 2, Format::Default,
                                       LazyMaterial(ReduceShader, reduce));
  }
  Adapt(measured);
  LazyMaterial(ApplyShader, apply)->SetTexture("_Adapted", adapted[current]);
  Graphics::Blit(source, destination, apply);
}

void AutoExposureFx::Adapt(const Ref<Texture>& measured) {
  // Swaps the roles of the two textures, because a draw cannot read the texture it writes. If
  // `current` was 0, texture 0 is now read and texture 1 written.
  const int previous = std::exchange(current, 1 - current);
  // Makes the speed independent of the frame rate. A speed of 0.02 gives 0.02 at 30 frames per
  // second and about 0.01 at 60. At higher rates the lower limit of 0.01 takes effect.
  const float rate = Mathf::Clamp(1 - std::pow(1 - AdaptationSpeed, 30 * Time::DeltaTime()), 0.01f, 1);
  LazyMaterial(AdaptShader, adapt)->SetTexture("_Measured", measured);
  adapt->SetVector("_Settings", {rate, LowerLimit, UpperLimit});
  FxGraphicsUtil::ClearTarget(adapted[current], Color::Black);
  Graphics::Blit(adapted[previous], adapted[current], adapt);
}

bool CurveGradeFx::PrepareResources() {
  EnsureRamp(channels, 4);
  EnsureRamp(depthChannels, 4);
  EnsureRamp(depthRamp, 1);
  return Prepare(Mode == 1, {{SimpleShader, simple}, {DepthShader, byDepth}, {SelectiveShader, selective}});
}

// Makes the first Render bake the curves.
void CurveGradeFx::Start() {
  BlitFxBase::Start();
  TexturesNeedUpdate = true;
}

void CurveGradeFx::BakeCurves() {
  // The ramps must exist before they are baked, also when other code calls this method directly.
  PrepareResources();
  // If one of the three main curves is missing, all ramps keep their old content, including those
  // for depth.
  if (!RedCurve || !GreenCurve || !BlueCurve) return;
  // The position in the list is the row in the ramp: 0 for red, 1 for green, 2 for blue.
  BakeRamp(*channels, {&*RedCurve, &*GreenCurve, &*BlueCurve});
  BakeRamp(*depthRamp, {&DepthCurve});
  BakeRamp(*depthChannels, {&DepthRedCurve, &DepthGreenCurve, &DepthBlueCurve});
}

void CurveGradeFx::Render(const Ref<RenderTexture>& source, const Ref<RenderTexture>& destination) {
  // Code that changes a curve must set this flag or call BakeCurves, or the old ramps stay in use.
  if (std::exchange(TexturesNeedUpdate, false)) BakeCurves();
  const Ref<Material> curves = PrepareCurveMaterial();
  if (!SelectiveCorrection) return Graphics::Blit(source, destination, curves);
  // The colour replacement works on the graded picture, so that picture needs a texture of its
  // own.
  const auto graded = TemporaryTexture::Drawn(source, FxSize::Of(source), Format::Default, curves);
  selective->SetColor("_Key", KeyColor);
  selective->SetColor("_Target", TargetColor);
  Graphics::Blit(graded, destination, selective);
}

Ref<Material> CurveGradeFx::PrepareCurveMaterial() {
  const Ref<Material>& material = DepthCorrection ? byDepth : simple;
  if (DepthCorrection) {
    // Adds the depth flag without removing flags that other effects have set.
    OwnCamera()->DepthTextureMode |= DepthTexture::Depth;
    material->SetTexture("_DepthRamp", depthRamp);
    material->SetTexture("_DepthChannels", depthChannels);
  }
  material->SetTexture("_Channels", channels);
  material->SetFloat("_Saturation", Saturation);
  return material;
}

bool LutGradeFx::PrepareResources() {
  const bool isSupported = Prepare(false, {{Shader, Material}});
  if (isSupported && !*SystemInfo::Supports3DTextures) WarnDisabled();
  return isSupported;
}

void LutGradeFx::SetIdentityTable() {
  // Each entry holds its own position as a colour, so the table changes nothing. Index 15 of 16
  // gives exactly 1.
  MakeTable(16, [](int red, int green, int blue) { return Color(red / 15.0f, green / 15.0f, blue / 15.0f); });
  SourcePath.clear();
}

// A strip with 16 slices of 16 x 16 is 256 wide and 16 high.
bool LutGradeFx::IsStripValid(const Ref<Texture2D>& strip) {
  return strip && strip->Height() == TruncToInt32(std::sqrt(strip->Width()));
}

// A missing strip leaves table and path alone. One of the wrong size clears the path, but the old
// table stays in use.
void LutGradeFx::ConvertStrip(const Ref<Texture2D>& strip, const std::string& path) {
  if (!strip) return Debug::LogError("The strip for the colour table is missing", this);
  if (!IsStripValid(strip)) {
    Debug::LogWarning("The width of the strip " + strip->Name() + " is not the square of its height", this);
    return SourcePath.clear();
  }
  const int size = strip->Height();
  // For size 16, red 3, green 0 and blue 2 are read at column 35 of row 15. The row is flipped
  // because pixel rows count from the bottom.
  MakeTable(size, [&](int red, int green, int blue) { return strip->GetPixel(blue * size + red, size - 1 - green); });
  SourcePath = path;
}

void LutGradeFx::MakeTable(int size, const std::function<Color(int, int, int)>& colorAt) {
  std::vector<Color> colors;
  // Red changes fastest, then green, then blue. For size 16, entry 275 is red 3, green 1, blue 1.
  for (int i = 0; i < size * size * size; ++i) colors.push_back(colorAt(i % size, i / size % size, i / size / size));
  FxGraphicsUtil::DestroyNow(LookupTexture);
  LookupTexture = New<Texture3D>(size, size, size, TextureFormat::ARGB32, false);
  LookupTexture->SetPixels(colors);
  LookupTexture->Apply();
}

void LutGradeFx::Render(const Ref<RenderTexture>& source, const Ref<RenderTexture>& destination) {
  // Without 3D textures the picture is copied unchanged.
  if (!*SystemInfo::Supports3DTextures) return Graphics::Blit(source, destination);
  if (!LookupTexture) SetIdentityTable();
  const float size = static_cast<float>(LookupTexture->Width());
  LookupTexture->WrapMode = WrapMode::Clamp;
  // Scale and offset move the inputs 0 and 1 to the centres of the outer texels. For size 16 they
  // are 0.9375 and 0.03125, so the inputs land on 1/32 and 31/32.
  Material->SetFloat("_Scale", (size - 1) / size);
  Material->SetFloat("_Offset", 1 / (2 * size));
  Material->SetTexture("_Table", LookupTexture);
  Graphics::Blit(source, destination, Material, FxGraphicsUtil::IsLinearColorSpace() ? 1 : 0);
}

// Sets the ramp for each picture, so another texture can be assigned at run time.
void RampRemapFx::OnRenderImage(const Ref<RenderTexture>& source, const Ref<RenderTexture>& destination) {
  GetMaterial()->SetTexture("_Ramp", RampTexture);
  Graphics::Blit(source, destination, GetMaterial());
}

void RampOffsetFx::OnRenderImage(const Ref<RenderTexture>& source, const Ref<RenderTexture>& destination) {
  GetMaterial()->SetTexture("_Ramp", RampTexture);
  // Also sent for each picture, so the offset can be animated.
  GetMaterial()->SetFloat("_RampOffset", RampOffset);
  Graphics::Blit(source, destination, GetMaterial());
}

}  // namespace game
