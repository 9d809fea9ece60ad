/*
 * Turns the grading settings into a lookup table and binds it to the composite material. Prepare
 * rebakes only when the model is dirty or its table is unusable; BakeLut then sends tone mapping,
 * colours, wheels and sampled curves to the bake shader, which draws the whole table in one pass.
 * The static functions convert settings into shader values without touching any state. The table
 * lives in the model, whereas the curve texture belongs to the effect, and both are given up in
 * OnDisable.
 */
#include "render/postfx/stack/grading.h"

namespace game {
namespace {

constexpr int LutSize = 32, CurveSamples = 128;

const bool hasShader = DefineFxShaders({{"GradingBake"}});

namespace GradingFxIds {
const PropertyId Geometry = "_LutGeometry", Neutral1 = "_Neutral1", Neutral2 = "_Neutral2";
const PropertyId HueShift = "_HueShift", Saturation = "_Saturation", Contrast = "_Contrast", Balance = "_Balance";
// SetColors pairs these lists by index with the results of LinearWheelsParams and LogWheelsParams,
// so the order here must match the order returned there.
const PropertyId LinearWheels[] = {"_Lift", "_Gamma", "_Gain"}, LogWheels[] = {"_Slope", "_Power", "_Offset"};
const PropertyId MixerRed = "_MixerRed", MixerGreen = "_MixerGreen", MixerBlue = "_MixerBlue", Curves = "_Curves";
const PropertyId Lut = "_GradingLut", LutSettings = "_GradingLutSettings", Exposure = "_ExposureMultiplier";
}  // namespace GradingFxIds

/// Converts the difference between each channel of a wheel and the mean of the channels.
template <class Convert>
Vector3 ByChannel(const Color& wheel, float min, float max, Convert convert) {
  // After normalising, the mean is about 1, so only the tint of a wheel matters here and not its
  // brightness. Channels 0.5, 0.5 and 1 become 0.75, 0.75 and 1.5, and convert receives -0.25,
  // -0.25 and 0.5. A grey wheel passes 0 for each channel, which leaves alpha alone to decide the
  // result.
  const Color n = GradingFx::NormalizeColor(wheel);
  const float mean = (n.R + n.G + n.B) / 3;
  return GradingFx::ClampVector({convert(n.R - mean), convert(n.G - mean), convert(n.B - mean)}, min, max);
}

void SetToneMapper(Material& material, const ToneMapSettings& tone) {
  if (tone.ToneMapper == ToneMapSettings::Filmic) material.EnableKeyword("TONE_FILMIC");
  // A tone mapper that is neither Filmic nor Neutral leaves here without a keyword or vectors.
  if (tone.ToneMapper != ToneMapSettings::Neutral) return;
  material.EnableKeyword("TONE_NEUTRAL");
  // NeutralBlackIn 0.02 with NeutralBlackOut 0 gives black = 1.4, hence 0.29 and 0.272 in
  // Neutral1. NeutralWhiteIn 10 with NeutralWhiteOut 0 gives white = 0.5, hence 0.125. The black
  // terms are held at 0 or above; NeutralWhiteOut must not be 20, where the divisor is 0.
  const float black = (tone.NeutralBlackIn * 20 + 1) / (tone.NeutralBlackOut * 10 + 1);
  const float white = tone.NeutralWhiteIn / 20 / (1 - tone.NeutralWhiteOut / 20);
  material.SetVector(GradingFxIds::Neutral1, {0.2f, std::max(0.0f, black * -0.19999999f + 0.57f),
                                              white * 0.22999999f + 0.01f, std::max(0.0f, black * 0.18f + 0.02f)});
  material.SetVector(GradingFxIds::Neutral2, {0.02f, 0.3f, tone.NeutralWhiteLevel, tone.NeutralWhiteClip / 10});
}

void SetColors(Material& material, const GradingSettings& settings) {
  namespace Ids = GradingFxIds;
  // Degrees become turns, so 180 is sent as 0.5.
  material.SetFloat(Ids::HueShift, settings.Basic.HueShift / 360);
  material.SetFloat(Ids::Saturation, settings.Basic.Saturation);
  material.SetFloat(Ids::Contrast, settings.Basic.Contrast);
  material.SetVector(Ids::Balance, GradingFx::WhiteBalance(settings.Basic.Temperature, settings.Basic.Tint));
  const auto linear = GradingFx::LinearWheelsParams(settings.ColorWheels);
  const auto log = GradingFx::LogWheelsParams(settings.ColorWheels);
  for (std::size_t i = 0; i < linear.size(); ++i) {
    material.SetVector(Ids::LinearWheels[i], linear[i]);
    material.SetVector(Ids::LogWheels[i], log[i]);
  }
  material.SetVector(Ids::MixerRed, settings.ChannelMixer.Red);
  material.SetVector(Ids::MixerGreen, settings.ChannelMixer.Green);
  material.SetVector(Ids::MixerBlue, settings.ChannelMixer.Blue);
}

void MakeTable(Texture& texture, const char* name) {
  texture.SetName(name);
  texture.HideFlags = FxHideFlags::NotSaved;
  texture.WrapMode = WrapMode::Clamp;
  texture.AnisoLevel = 0;
}

}  // namespace

// Gives the y that belongs to x on a curve of daylight whites; x = 0.31271 yields about 0.329.
float GradingFx::StandardIlluminantY(float x) { return 2.87f * x - 3 * x * x - 0.27509508f; }

Vector3 GradingFx::ChromaticityToLms(float x, float y) {
  // Builds the colour with a luminance of 1 from its chromaticity, so y must not be 0. The three
  // dot products then apply the matrix to cone responses row by row.
  const Vector3 xyz(x / y, 1, (1 - x - y) / y);
  return {Vector3::Dot({0.7328f, 0.4296f, -0.1624f}, xyz), Vector3::Dot({-0.7036f, 1.6975f, 0.0061f}, xyz),
          Vector3::Dot({0.003f, 0.0136f, 0.9834f}, xyz)};
}

Vector3 GradingFx::WhiteBalance(float temperature, float tint) {
  // The two directions have different step sizes: temperature 55 moves x down by 0.05 to 0.26271,
  // while -55 moves it up by 0.1 to 0.41271. With temperature and tint at 0 the white stays at
  // daylight and the result is about 1, 1, 1.
  const float warmth = temperature / 55, x = 0.31271f - warmth * (warmth < 0 ? 0.1f : 0.05f);
  const Vector3 lms = ChromaticityToLms(x, StandardIlluminantY(x) + tint / 55 * 0.05f);
  return {0.949237f / lms.X, 1.03542f / lms.Y, 1.08728f / lms.Z};  // daylight divided by this white
}

Color GradingFx::NormalizeColor(const Color& wheel) {
  const float mean = (wheel.R + wheel.G + wheel.B) / 3;
  // Black has no tint to scale and would divide by zero, so it counts as white. Alpha passes
  // through unchanged in both cases, as the wheel functions use it as a separate offset.
  if (Mathf::Approximately(mean, 0)) return {1, 1, 1, wheel.A};
  return {wheel.R / mean, wheel.G / mean, wheel.B / mean, wheel.A};
}

Vector3 GradingFx::ClampVector(const Vector3& vector, float min, float max) {
  return {Mathf::Clamp(vector.X, min, max), Mathf::Clamp(vector.Y, min, max), Mathf::Clamp(vector.Z, min, max)};
}

Vector3 GradingFx::LiftParams(const Color& wheel) {
  // A grey wheel with alpha 0 is neutral: it gives 0 here and in OffsetParams, and 1 in the other
  // four functions.
  return ByChannel(wheel, -1, 1, [&](float d) { return d * 0.1f + wheel.A; });
}
Vector3 GradingFx::GammaParams(const Color& wheel) {
  // Negative and positive alpha are scaled differently to suit the reciprocal below. For a grey
  // wheel, alpha -1 gives 1 / 0.2 = 5, the upper bound, and alpha 0.2 gives 1 / 2 = 0.5. The floor
  // of 0.01 keeps the divisor positive.
  const float offset = wheel.A * (wheel.A < 0 ? 0.8f : 5);
  return ByChannel(wheel, 0, 5, [&](float d) { return 1 / std::max(std::exp2(d * 0.5f) + offset, 0.01f); });
}
Vector3 GradingFx::GainParams(const Color& wheel) {
  // For a grey wheel, alpha 1 gives 1 + 3 = 4 and alpha -1 gives 1 - 1 = 0, the two ends of the
  // clamped range.
  const float offset = wheel.A * (wheel.A > 0 ? 3.0f : 1);
  return ByChannel(wheel, 0, 4, [&](float d) { return std::exp2(d * 0.5f) + offset; });
}
Vector3 GradingFx::SlopeParams(const Color& wheel) {
  return ByChannel(wheel, 0, 2, [&](float d) { return d * 0.1f + wheel.A * 0.5f + 1; });
}
Vector3 GradingFx::PowerParams(const Color& wheel) {
  // The reciprocal makes a higher alpha lower the power: for a grey wheel, alpha 1 gives about
  // 0.67 and alpha -1 gives 2.
  return ByChannel(wheel, 0.5f, 2.5f, [&](float d) { return 1 / std::max(d * 0.1f + wheel.A * 0.5f + 1, 0.01f); });
}
Vector3 GradingFx::OffsetParams(const Color& wheel) {
  return ByChannel(wheel, -0.8f, 0.8f, [&](float d) { return d * 0.05f + wheel.A * 0.5f; });
}

std::array<Vector3, 3> GradingFx::LinearWheelsParams(const ColorWheelsSettings& wheels) {
  return {LiftParams(wheels.Lift), GammaParams(wheels.Gamma), GainParams(wheels.Gain)};
}
std::array<Vector3, 3> GradingFx::LogWheelsParams(const ColorWheelsSettings& wheels) {
  return {SlopeParams(wheels.Slope), PowerParams(wheels.Power), OffsetParams(wheels.Offset)};
}

void GradingFx::Prepare(Material& material) {
  GradingFxModel& model = OwnModel();
  // The validity check matters even for unchanged settings, because a render texture can lose its
  // contents while the object still exists.
  if (model.IsDirty || !IsLutValid(model.BakedLut)) {
    BakeLut();
    model.IsDirty = false;
  }
  material.EnableKeyword(Context().ShowsView(DebugViewFxSettings::LogGrading) ? "GRADING_LOG_VIEW" : "GRADING");
  material.SetTexture(GradingFxIds::Lut, model.BakedLut);
  material.SetVector(GradingFxIds::LutSettings, Vector3(model.BakedLut->TexelSize(), model.BakedLut->Height() - 1.0f));
  // Post exposure is not baked into the table but sent as a factor of two per stop: 1 gives 2, and
  // -1 gives 0.5.
  material.SetFloat(GradingFxIds::Exposure, std::exp(model.Settings().Basic.PostExposure * 0.6931472f));
}

void GradingFx::DrawDebugView() const {
  if (OwnModel().BakedLut) Context().DrawInCorner(OwnModel().BakedLut);
}

bool GradingFx::IsLutValid(const Ref<RenderTexture>& texture) {
  return texture && texture->IsCreated() && texture->Height() == LutSize;
}

void GradingFx::BakeLut() {
  GradingFxModel& model = OwnModel();
  if (!IsLutValid(model.BakedLut)) {
    FxGraphicsUtil::DestroyIfPresent(model.BakedLut);
    // The cube is laid out as a strip of 32 slices side by side, 1024 pixels wide and 32 high.
    // Half floats keep values outside 0 to 1.
    model.BakedLut = New<RenderTexture>(LutSize * LutSize, LutSize, 0, RenderTextureFormat::ARGBHalf);
    MakeTable(*model.BakedLut, "Grading table");
  }
  Ref<Material> material = Context().PlainMaterial("GradingBake");
  // Holds the side length, half a pixel of the strip in each direction, and 32 / 31, which
  // stretches pixel centres so that the first and last entries can reach exactly 0 and 1.
  material->SetVector(GradingFxIds::Geometry,
                      {LutSize, 0.5f / (LutSize * LutSize), 0.5f / LutSize, LutSize / (LutSize - 1.0f)});
  SetToneMapper(*material, model.Settings().ToneMap);
  SetColors(*material, model.Settings());
  material->SetTexture(GradingFxIds::Curves, BakeCurves());
  Graphics::Blit({}, model.BakedLut, material, 0);
}

Ref<Texture2D> GradingFx::BakeCurves() {
  if (!curveTexture) {
    curveTexture = New<Texture2D>(CurveSamples, 2, TextureFormat::RGBAHalf, false, true);
    MakeTable(*curveTexture, "Grading curves");
  }
  const GradingCurvesSettings& curves = OwnModel().Settings().Curves;
  curves.HueVsHue->Cache();
  curves.HueVsSat->Cache();
  // The first 128 pixels form the row of hue and saturation curves, the next 128 the row of red,
  // green, blue and master. Samples are taken at i / 128, so the last one lies at about 0.992 and
  // not at 1.
  std::array<Color, 2 * CurveSamples> pixels;
  for (int i = 0; i < CurveSamples; ++i) {
    auto at = [t = static_cast<float>(i) / CurveSamples](const auto& curve) { return curve->Evaluate(t); };
    pixels[i] = {at(curves.HueVsHue), at(curves.HueVsSat), at(curves.SatVsSat), at(curves.LumVsSat)};
    pixels[CurveSamples + i] = {at(curves.Red), at(curves.Green), at(curves.Blue), at(curves.Master)};
  }
  curveTexture->SetPixels(pixels);
  curveTexture->Apply(false);
  return curveTexture;
}

}  // namespace game
