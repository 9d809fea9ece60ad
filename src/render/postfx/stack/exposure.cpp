/*
 * Measures the picture's brightness with a compute shader and turns it into a one-pixel exposure
 * texture. Prepare runs the steps in a fixed order: count a histogram, pass it to the material,
 * then blend from the previous exposure. Two textures take turns, so that the old value can be
 * read while the new one is written. ResetHistory makes the next call start without a previous
 * value.
 */
#include "render/postfx/stack/exposure.h"

#include "platform/machine/application.h"
#include "platform/machine/system_info.h"

namespace game {
namespace {

using Format = RenderTextureFormat;

constexpr int HistogramBins = 64;
constexpr const char *HistogramPath = "Effects/ExposureHistogram", *HistogramKernel = "CountLuminance";

const bool hasShader = DefineFxShaders({{"Exposure", 3}});
const bool hasKernel =
    (Resources::Add(HistogramPath,
                    [] { return Ref<Object>(New<ComputeShader>(std::vector<std::string>{HistogramKernel})); }),
     true);

namespace Ids {
const PropertyId Limits = "_Limits", Speeds = "_Speeds", ScaleOffsetRes = "_ScaleOffsetRes", KeyValue = "_KeyValue";
const PropertyId DebugWidth = "_DebugWidth", Histogram = "_Histogram", Source = "_Source";
}  // namespace Ids

bool IsThere(const Ref<RenderTexture>& texture) { return texture && texture->IsCreated(); }
// Raises 2 to the given power, since 0.6931472 is the natural logarithm of 2: 3 stops give 8, and
// -1 gives 0.5.
float FromStops(float stops) { return std::exp(stops * 0.6931472f); }

}  // namespace

bool ExposureFx::Active() const { return PostFxEffect::Active() && *SystemInfo::SupportsComputeShaders; }

void ExposureFx::OnDisable() {
  FxGraphicsUtil::DestroyLater(exposurePool[0], exposurePool[1]);
  // A compute buffer holds graphics memory that has to be released explicitly. Clearing the
  // reference lets Prepare make a new one.
  if (histogramBuffer) histogramBuffer->Release();
  histogramBuffer = nullptr;
  if (debugTexture) debugTexture->Release();
  debugTexture = nullptr;
  ResetHistory();  // without textures there is no earlier exposure to adapt from
}

// Maps the logarithmic range to 0 to 1 by scale and offset. With limits of -8 and 4, the scale is
// 1/12 and the offset 8/12, so -8 becomes 0 and 4 becomes 1. Counting and adaptation both use
// this, so they agree on the bins.
Vector4 ExposureFx::HistogramScaleOffsetRes() const {
  const float low = static_cast<float>(Settings().LogMin), scale = 1 / (static_cast<float>(Settings().LogMax) - low);
  const Vector2 half = (Context().Size() / 2).AsVector();
  return {scale, -low * scale, half.X, half.Y};
}

Ref<RenderTexture> ExposureFx::Prepare(const Ref<RenderTexture>& source) {
  if (!histogramShader) histogramShader = Resources::Load<ComputeShader>(HistogramPath);
  Ref<Material> material = Context().PlainMaterial("Exposure");
  if (!histogramBuffer) histogramBuffer = New<ComputeBuffer>(HistogramBins, 4);
  for (Ref<RenderTexture>& texture : exposurePool) {
    if (!IsThere(texture)) texture = New<RenderTexture>(1, 1, 0, Format::RFloat);
  }
  CountHistogram(source);
  SetAdaptation(*material);
  Ref<RenderTexture> current = Adapt(material);
  if (Context().ShowsView(DebugViewFxSettings::Exposure)) ShowHistogram(material);
  // Cleared only after Adapt has read it.
  firstFrame = false;
  return current;
}

void ExposureFx::CountHistogram(const Ref<RenderTexture>& source) {
  static const std::vector<std::uint32_t> emptyBins(HistogramBins);
  constexpr int groupSide = 16;  // pixels
  Ref<RenderTexture> half = Context().Textures->Get(Context().Size() / 2, 0, source->Format());
  Graphics::Blit(source, half);
  // The buffer outlives the frame, so the old counts have to be cleared before counting again.
  histogramBuffer->SetData(emptyBins);
  const int kernel = histogramShader->FindKernel(HistogramKernel);
  histogramShader->SetBuffer(kernel, Ids::Histogram, histogramBuffer);
  histogramShader->SetTexture(kernel, Ids::Source, half);
  histogramShader->SetVector(Ids::ScaleOffsetRes, HistogramScaleOffsetRes());
  // Rounds up so that the edges are counted too: a width of 950 gives 965 / 16 = 60 groups, where
  // plain division would give 59 and miss 6 pixels.
  histogramShader->Dispatch(kernel, (half->Width() + groupSide - 1) / groupSide,
                            (half->Height() + groupSide - 1) / groupSide, 1);
  Context().Textures->Release(half);
}

void ExposureFx::SetAdaptation(Material& material) const {
  const ExposureSettings& settings = Settings();
  // Keeps low at least 0.01 below high, whatever the settings. A high of 0 becomes 1.01, and low
  // then becomes 1.
  const float high = Mathf::Clamp(settings.HighPercent, 1.01f, 99),
              low = Mathf::Clamp(settings.LowPercent, 1, high - 0.01f);
  material.SetBuffer(Ids::Histogram, histogramBuffer);
  material.SetVector(Ids::Limits,
                     {low * 0.01f, high * 0.01f, FromStops(settings.MinLuminance), FromStops(settings.MaxLuminance)});
  material.SetVector(Ids::Speeds, {settings.SpeedDown, settings.SpeedUp});
  material.SetVector(Ids::ScaleOffsetRes, HistogramScaleOffsetRes());
  material.SetFloat(Ids::KeyValue, settings.KeyValue);
  if (settings.DynamicKeyValue) material.EnableKeyword("DYNAMIC_KEY");
}

Ref<RenderTexture> ExposureFx::Adapt(const Ref<Material>& material) {
  if (firstFrame || !Application::IsPlaying()) {
    Graphics::Blit({}, exposurePool[0], material, 1);
    // Fills the second texture as well, so the next frame finds a valid earlier exposure whichever
    // one it reads.
    Graphics::Blit(exposurePool[0], exposurePool[1]);
    return exposurePool[0];
  }
  Ref<RenderTexture> written = exposurePool[pingPong];
  // After the switch, the index names the texture written last time, which is the source now and
  // the target next time.
  pingPong = 1 - pingPong;
  Graphics::Blit(exposurePool[pingPong], written, material, Settings().AdaptationType);
  return written;
}

void ExposureFx::ShowHistogram(const Ref<Material>& material) {
  if (!IsThere(debugTexture)) {
    debugTexture = New<RenderTexture>(256, 128, 0, Format::ARGB32);
    debugTexture->FilterMode = FilterMode::Point;
    debugTexture->WrapMode = WrapMode::Clamp;
  }
  material->SetFloat(Ids::DebugWidth, static_cast<float>(debugTexture->Width()));
  Graphics::Blit({}, debugTexture, material, 2);
}

void ExposureFx::DrawDebugView() const {
  if (IsThere(debugTexture)) Context().DrawInCorner(debugTexture);
}

}  // namespace game
