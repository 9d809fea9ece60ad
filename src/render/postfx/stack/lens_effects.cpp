/*
 * Prepares exposure, focus blur and glow. ExposureFx measures brightness with a compute shader and
 * returns a texture of one pixel, the kind of input GlowFx::Prepare takes, while the other two
 * effects write their results into the composite material. Exposure and focus blur carry textures
 * from one frame to the next and must fall back to the current frame when that history is missing;
 * glow keeps nothing. Working textures come from the context's cache and are released once no
 * later draw reads them.
 */
#include "render/postfx/stack/lens_effects.h"

#include "platform/machine/application.h"
#include "platform/machine/system_info.h"

namespace game {
namespace {

using Format = RenderTextureFormat;

constexpr int HistogramBins = 64;
constexpr const char *HistogramPath = "Effects/ExposureHistogram", *HistogramKernel = "CountLuminance";

const bool hasShaders = DefineFxShaders({{"Exposure", 3}, {"FocusBlur", 8}, {"Glow", 4}});
// The comma operator drops the result of Add and yields true, so the kernel is registered while
// this constant is initialised. Prepare can then load it by the same path.
const bool hasKernel =
    (Resources::Add(HistogramPath,
                    [] { return Ref<Object>(New<ComputeShader>(std::vector<std::string>{HistogramKernel})); }),
     true);

namespace ExposureFxIds {
const PropertyId Limits = "_Limits", Speeds = "_Speeds", ScaleOffsetRes = "_ScaleOffsetRes", KeyValue = "_KeyValue";
const PropertyId DebugWidth = "_DebugWidth", Histogram = "_Histogram", Source = "_Source";
}  // namespace ExposureFxIds

namespace FocusBlurFxIds {
const PropertyId Blurred = "_FocusBlurred", CompositeCoc = "_FocusCoc", Lens = "_FocusLens";
const PropertyId Distance = "_Distance", Coefficient = "_Coefficient", MaxCoc = "_MaxCoc";
const PropertyId InverseMaxCoc = "_InverseMaxCoc", InverseAspect = "_InverseAspect", Coc = "_Coc";
const PropertyId Temporal = "_Temporal";
}  // namespace FocusBlurFxIds

namespace GlowFxIds {
const PropertyId Exposure = "_AutoExposure", Threshold = "_Threshold", Curve = "_Curve";
const PropertyId PrefilterOffset = "_PrefilterOffset", SampleScale = "_SampleScale", Base = "_Base";
const PropertyId Glow = "_Glow", GlowSettings = "_GlowSettings", Dirt = "_Dirt", DirtIntensity = "_DirtIntensity";
}  // namespace GlowFxIds

bool IsThere(const Ref<RenderTexture>& texture) { return texture && texture->IsCreated(); }
// The factor is the natural logarithm of 2, so 3 stops give 8 and -1 gives 0.5.
float FromStops(float stops) { return std::exp(stops * 0.6931472f); }

}  // namespace

bool ExposureFx::Active() const { return PostFxEffect::Active() && *SystemInfo::SupportsComputeShaders; }

void ExposureFx::OnDisable() {
  FxGraphicsUtil::DestroyLater(exposurePool[0], exposurePool[1]);
  if (histogramBuffer) histogramBuffer->Release();
  // Clearing the references, here and for the debug texture, makes Prepare and ShowHistogram
  // create new resources after the effect is enabled again.
  histogramBuffer = nullptr;
  if (debugTexture) debugTexture->Release();
  debugTexture = nullptr;
  ResetHistory();  // there is nothing left to adapt from
}

Vector4 ExposureFx::HistogramScaleOffsetRes() const {
  // Maps logarithmic brightness to 0 to 1 by scale and offset: with LogMin -8 and LogMax 4 they
  // are 1/12 and 2/3, so -8 lands on 0 and 4 on 1. LogMax must differ from LogMin. The kernel and
  // the material both receive this vector, which keeps counting and reading in agreement.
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
  // The order matters: the adaptation passes read the bins counted here and the values set next.
  // ShowHistogram reuses the same material, and firstFrame may be cleared only after Adapt has
  // looked at it.
  CountHistogram(source);
  SetAdaptation(*material);
  Ref<RenderTexture> current = Adapt(material);
  if (Context().ShowsView(DebugViewFxSettings::Exposure)) ShowHistogram(material);
  firstFrame = false;
  return current;
}

void ExposureFx::CountHistogram(const Ref<RenderTexture>& source) {
  namespace Ids = ExposureFxIds;
  static const std::vector<std::uint32_t> emptyBins(HistogramBins);
  constexpr int groupSide = 16;  // pixels
  // Counting at half size leaves the kernel a quarter of the pixels.
  Ref<RenderTexture> half = Context().Textures->Get(Context().Size() / 2, 0, source->Format());
  Graphics::Blit(source, half);
  // The buffer outlives the frame, so zeros must replace the old counts before the dispatch.
  histogramBuffer->SetData(emptyBins);
  const int kernel = histogramShader->FindKernel(HistogramKernel);
  histogramShader->SetBuffer(kernel, Ids::Histogram, histogramBuffer);
  histogramShader->SetTexture(kernel, Ids::Source, half);
  histogramShader->SetVector(Ids::ScaleOffsetRes, HistogramScaleOffsetRes());
  // Rounds up so that a partly filled group at the edge still runs: a half picture of 960 x 540
  // needs 60 x 34 groups, although 540 / 16 is only 33.75.
  histogramShader->Dispatch(kernel, (half->Width() + groupSide - 1) / groupSide,
                            (half->Height() + groupSide - 1) / groupSide, 1);
  Context().Textures->Release(half);
}

void ExposureFx::SetAdaptation(Material& material) const {
  namespace Ids = ExposureFxIds;
  const ExposureSettings& settings = Settings();
  // HighPercent is settled first and then bounds LowPercent, so low stays below high: 80 and 50
  // become 49.99 and 50. The minimum of 1.01 leaves room for a low of 1.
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
  // Without a usable history the exposure is drawn directly, with no gradual adaptation. Copying
  // it into the second texture gives the next frame a valid predecessor whichever one pingPong
  // selects.
  if (firstFrame || !Application::IsPlaying()) {
    Graphics::Blit({}, exposurePool[0], material, 1);
    Graphics::Blit(exposurePool[0], exposurePool[1]);
    return exposurePool[0];
  }
  // The two textures swap roles because a pass cannot read the one it writes. With pingPong 0,
  // texture 0 is written while texture 1 supplies the last exposure, and pingPong is left at 1 for
  // the next frame.
  Ref<RenderTexture> written = exposurePool[pingPong];
  pingPong = 1 - pingPong;
  // AdaptationType serves directly as the pass number, so its values are tied to the order of
  // passes in the shader.
  Graphics::Blit(exposurePool[pingPong], written, material, Settings().AdaptationType);
  return written;
}

void ExposureFx::ShowHistogram(const Ref<Material>& material) {
  if (!IsThere(debugTexture)) {
    debugTexture = New<RenderTexture>(256, 128, 0, Format::ARGB32);
    debugTexture->FilterMode = FilterMode::Point;
    debugTexture->WrapMode = WrapMode::Clamp;
  }
  material->SetFloat(ExposureFxIds::DebugWidth, static_cast<float>(debugTexture->Width()));
  Graphics::Blit({}, debugTexture, material, 2);
}

void ExposureFx::DrawDebugView() const {
  if (IsThere(debugTexture)) Context().DrawInCorner(debugTexture);
}

constexpr float FilmHeight = 0.024f;  // metres

bool FocusBlurFx::Active() const { return PostFxEffect::Active() && FxGraphicsUtil::Supports(Format::ARGBHalf); }

float FocusBlurFx::FocalLength() const {
  if (!Settings().UseCameraFov) return Settings().FocalLength / 1000;
  // Half the film height over the tangent of half the view angle: 60 degrees give 0.012 / 0.577,
  // about 0.021 metres. The other branch converts millimetres to metres.
  return FilmHeight / 2 / std::tan(Context().Camera->FieldOfView * Mathf::Deg2Rad * 0.5f);
}

float FocusBlurFx::MaxCocRadius(int height) const {
  // The radius is a fraction of the picture height: KernelSize 2 means 14 pixels, or about 0.013
  // at a height of 1080. The cap of 0.05 takes over below a height of 280.
  return std::min((static_cast<float>(Settings().KernelSize) * 4 + 6) / static_cast<float>(height), 0.05f);
}

// Also false before the first frame and after OnDisable, when there is no history texture.
bool FocusBlurFx::HistoryMatches(FxSize size) const { return IsThere(cocHistory) && FxSize::Of(cocHistory) == size; }

void FocusBlurFx::Prepare(const Ref<RenderTexture>& source, const Ref<Material>& composite, bool temporalActive,
                          Vector2 jitter, float blending) {
  namespace Ids = FocusBlurFxIds;
  FxTextureCache& textures = *Context().Textures;
  const FxSize size = Context().Size();
  Ref<Material> material = Context().MaterialOf("FocusBlur");
  const Vector4 lens = SetLens(*material, FxSize::Of(source));

  const Format cocFormat = FxGraphicsUtil::FirstSupported({Format::R8, Format::RHalf});
  Ref<RenderTexture> coc = textures.Get(size, 0, cocFormat, RenderTextureReadWrite::Linear);
  // The circles of confusion come first because the passes below read them to decide how far each
  // pixel spreads.
  Graphics::Blit({}, coc, material, 0);
  // Steadied releases the texture it is given, so coc must be replaced by the one it returns.
  if (temporalActive) coc = Steadied(coc, material, jitter, blending);

  Ref<RenderTexture> blurred = textures.Get(size / 2, 0, Format::ARGBHalf);
  material->SetTexture(Ids::Coc, coc);
  Graphics::Blit(source, blurred, material, 2);
  Ref<RenderTexture> bokeh = textures.Get(size / 2, 0, Format::ARGBHalf);
  // KernelSize 0 to 3 selects passes 3 to 6. Pass 7 then filters the result back into blurred,
  // which is why two textures of half size are needed.
  Graphics::Blit(blurred, bokeh, material, Settings().KernelSize + 3);
  Graphics::Blit(bokeh, blurred, material, 7);

  composite->SetVector(Ids::Lens, lens);
  if (Context().ShowsView(DebugViewFxSettings::FocusPlane)) {
    composite->EnableKeyword("FOCUS_VIEW");
    Context().Interrupt();
  } else {
    composite->SetTexture(Ids::Blurred, blurred);
    composite->SetTexture(Ids::CompositeCoc, coc);
    composite->EnableKeyword("FOCUS_BLUR");
  }
  // Only bokeh is finished here. The composite material may still refer to blurred and coc, so
  // they must outlive this call.
  textures.Release(bokeh);
}

/// Answers with distance, coefficient and largest radius.
Vector4 FocusBlurFx::SetLens(Material& material, FxSize size) const {
  namespace Ids = FocusBlurFxIds;
  // Focus is never nearer than the focal length, which keeps the difference below from turning
  // negative.
  const float f = FocalLength(), distance = std::max(Settings().FocusDistance, f);
  // Thin lens formula in metres: a focal length of 0.05, distance 10 and aperture 5.6 give 0.0025
  // / 2.675, about 0.00093.
  const float coefficient = f * f / ((distance - f) * Settings().Aperture * FilmHeight * 2);
  const float maxCoc = MaxCocRadius(size.Height);
  material.SetFloat(Ids::Distance, distance);
  material.SetFloat(Ids::Coefficient, coefficient);
  material.SetFloat(Ids::MaxCoc, maxCoc);
  material.SetFloat(Ids::InverseMaxCoc, 1 / maxCoc);
  material.SetFloat(Ids::InverseAspect, 1 / size.Aspect());
  return {distance, coefficient, maxCoc};
}

/// The depth trembles with the jitter; blending with the last frame calms the circles.
Ref<RenderTexture> FocusBlurFx::Steadied(const Ref<RenderTexture>& coc, const Ref<Material>& material, Vector2 jitter,
                                         float blending) {
  material->SetTexture(FocusBlurFxIds::Coc, coc);
  // Carries the jitter in x and y and the blend weight in z. Without a history of the same size
  // the weight is 0, so a missing or differently sized picture adds nothing.
  material->SetVector(FocusBlurFxIds::Temporal, Vector3(jitter, HistoryMatches(Context().Size()) ? blending : 0));
  TemporaryTexture filtered(Context().Size(), coc->Format(), RenderTextureReadWrite::Linear);
  Graphics::Blit(cocHistory, filtered, material, 1);
  // Both the release and the move must wait until the draw above has read coc and the old history.
  // The filtered picture then becomes the history for the next frame, and the effect keeps owning
  // it, so the caller only borrows the result.
  Context().Textures->Release(coc);
  cocHistory = std::move(filtered);
  return cocHistory;
}

void GlowFx::Prepare(const Ref<RenderTexture>& source, const Ref<Material>& composite,
                     const Ref<Texture>& exposure) const {
  namespace Ids = GlowFxIds;
  constexpr int maxLevels = 16;
  const GlowFxSettings& settings = Settings();
  // Each doubling of the height adds one level. A height of 720 with Radius 5 gives log2(360) + 5
  // - 8 = 5.49, hence five levels and a sampleScale of 0.99.
  const float reach = std::log2(static_cast<float>(Context().Height() / 2)) + settings.Radius - 8;
  const int wholeLevels = TruncToInt32(reach);
  const float sampleScale = 0.5f + reach - static_cast<float>(wholeLevels);
  Ref<Material> material = Context().PlainMaterial("Glow");
  material->SetTexture(Ids::Exposure, exposure);
  material->SetFloat(Ids::SampleScale, sampleScale);
  SetThreshold(*material);

  // The clamp gives Spread at least one level, even if a low picture or a small radius makes
  // wholeLevels zero or negative.
  composite->SetTexture(Ids::Glow, Spread(source, material, std::clamp(wholeLevels, 1, maxLevels)));
  composite->SetVector(Ids::GlowSettings, {sampleScale, settings.Intensity});
  const bool hasDirt = settings.DirtIntensity > 0 && settings.DirtTexture;
  if (hasDirt) {
    composite->SetTexture(Ids::Dirt, settings.DirtTexture);
    composite->SetFloat(Ids::DirtIntensity, settings.DirtIntensity);
  }
  composite->EnableKeyword(hasDirt ? "GLOW_WITH_DIRT" : "GLOW");
}

void GlowFx::SetThreshold(Material& material) const {
  const float threshold = Settings().ThresholdLinear(), knee = threshold * Settings().SoftKnee + 0.00001f;
  material.SetFloat(GlowFxIds::Threshold, threshold);
  // Start, width and scale of the soft transition around the threshold: 0.8 with SoftKnee 0.5
  // gives about 0.4, 0.8 and 0.625. The tiny addend in knee prevents a division by zero for a hard
  // threshold.
  material.SetVector(GlowFxIds::Curve, {threshold - knee, 2 * knee, 0.25f / knee});
  material.SetFloat(GlowFxIds::PrefilterOffset, Settings().AntiFlicker ? -0.5f : 0);
  if (Settings().AntiFlicker) material.EnableKeyword("ANTI_FLICKER");
}

/// What is bright, taken down through ever smaller pictures and up again. Only the result stays in the cache.
Ref<RenderTexture> GlowFx::Spread(const Ref<RenderTexture>& source, const Ref<Material>& material, int levels) const {
  FxTextureCache& textures = *Context().Textures;
  const Format format = Application::IsMobile() ? Format::Default : Format::DefaultHDR;
  std::vector<Ref<RenderTexture>> chain;  // the bright parts, then the way down, then the way up
  // A copy of the reference is needed, since callers pass chain.back() and emplace_back may move
  // the elements it refers to.
  auto draw = [&](Ref<RenderTexture> from, FxSize size, int pass) {
    Graphics::Blit(from, chain.emplace_back(textures.Get(size, 0, format)), material, pass);
  };
  draw(source, Context().Size() / 2, 0);
  // At 1920 x 1080 with two levels the chain holds 960 x 540, 480 x 270 and 240 x 135. Only the
  // first step down uses pass 1.
  for (int level = 1; level <= levels; ++level) draw(chain.back(), FxSize::Of(chain.back()) / 2, level == 1 ? 1 : 2);
  // Starts below the smallest picture, which is already the input. In the example above one step
  // enlarges 240 x 135 over chain[1], so the result is 480 x 270, a quarter of the full width.
  for (int level = levels - 1; level >= 1; --level) {
    material->SetTexture(GlowFxIds::Base, chain[level]);
    draw(chain.back(), FxSize::Of(chain[level]), 3);
  }
  for (std::size_t i = 0; i + 1 < chain.size(); ++i) textures.Release(chain[i]);
  return chain.back();
}

}  // namespace game
