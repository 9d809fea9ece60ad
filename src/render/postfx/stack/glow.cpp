/*
 * Builds the glow texture and hands it to the composite material. Prepare derives the number of
 * blur levels from the picture height and the radius, SetThreshold defines what counts as bright,
 * and Spread draws the pictures whose last one the composite reads. The returned texture is still
 * held from the cache when Prepare ends, since the composite needs it later.
 */
#include "render/postfx/stack/glow.h"

#include "platform/machine/application.h"

namespace game {
namespace {

using Format = RenderTextureFormat;

const bool hasShader = DefineFxShaders({{"Glow", 4}});

namespace Ids {
const PropertyId Exposure = "_AutoExposure", Threshold = "_Threshold", Curve = "_Curve";
const PropertyId PrefilterOffset = "_PrefilterOffset", SampleScale = "_SampleScale", Base = "_Base";
const PropertyId Glow = "_Glow", GlowSettings = "_GlowSettings", Dirt = "_Dirt", DirtIntensity = "_DirtIntensity";
}  // namespace Ids

}  // namespace

void GlowFx::Prepare(const Ref<RenderTexture>& source, const Ref<Material>& composite,
                     const Ref<Texture>& exposure) const {
  constexpr int maxLevels = 16;
  const GlowFxSettings& settings = Settings();
  // A height of 1080 with Radius 4 gives log2(540) + 4 - 8 = 5.08, so five whole levels and a
  // sampleScale of 0.58. The fraction goes into sampleScale so that the glow can grow smoothly
  // between two level counts.
  const float reach = std::log2(static_cast<float>(Context().Height() / 2)) + settings.Radius - 8;
  const int wholeLevels = TruncToInt32(reach);
  const float sampleScale = 0.5f + reach - static_cast<float>(wholeLevels);
  Ref<Material> material = Context().PlainMaterial("Glow");
  material->SetTexture(Ids::Exposure, exposure);
  material->SetFloat(Ids::SampleScale, sampleScale);
  SetThreshold(*material);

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
  // The small addend keeps knee above zero when SoftKnee or the threshold is 0, because the curve
  // divides by it. Threshold 1 with SoftKnee 0.5 gives a curve of about 0.5, 1 and 0.5.
  const float threshold = Settings().ThresholdLinear(), knee = threshold * Settings().SoftKnee + 0.00001f;
  material.SetFloat(Ids::Threshold, threshold);
  material.SetVector(Ids::Curve, {threshold - knee, 2 * knee, 0.25f / knee});
  material.SetFloat(Ids::PrefilterOffset, Settings().AntiFlicker ? -0.5f : 0);
  if (Settings().AntiFlicker) material.EnableKeyword("ANTI_FLICKER");
}

/// Scales the bright parts down through several pictures and up again. Only the result stays in the cache.
Ref<RenderTexture> GlowFx::Spread(const Ref<RenderTexture>& source, const Ref<Material>& material, int levels) const {
  FxTextureCache& textures = *Context().Textures;
  const Format format = Application::IsMobile() ? Format::Default : Format::DefaultHDR;
  std::vector<Ref<RenderTexture>> chain;  // the bright parts, then the smaller pictures, then the larger ones
  // The source is taken by value: emplace_back may move the vector's storage, and a reference to
  // chain.back() would then dangle.
  auto draw = [&](Ref<RenderTexture> from, FxSize size, int pass) {
    Graphics::Blit(from, chain.emplace_back(textures.Get(size, 0, format)), material, pass);
  };
  draw(source, Context().Size() / 2, 0);
  for (int level = 1; level <= levels; ++level) draw(chain.back(), FxSize::Of(chain.back()) / 2, level == 1 ? 1 : 2);
  // With three levels, chain[0] to chain[3] hold the way down. Level 2 then enlarges chain[3] over
  // chain[2] into chain[4], and level 1 enlarges that over chain[1] into chain[5], the result.
  // With one level this loop does not run and chain[1] is the result.
  for (int level = levels - 1; level >= 1; --level) {
    material->SetTexture(Ids::Base, chain[level]);
    draw(chain.back(), FxSize::Of(chain[level]), 3);
  }
  for (std::size_t i = 0; i + 1 < chain.size(); ++i) textures.Release(chain[i]);
  return chain.back();
}

}  // namespace game
