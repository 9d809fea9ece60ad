/*
 * Feeds several picture effects into a material that the caller passes in: each Prepare sets the
 * numbers and textures of its effect, and a keyword that switches it on in the shader. Vignette
 * and dither leave their keyword off when the mask or noise they need is missing. Spectrum, grain
 * and noise textures are made or loaded on first use and kept between calls, until OnDisable lets
 * go of them.
 */
#include "render/postfx/stack/composite_effects.h"

#include <random>

namespace game {
namespace {

namespace FringeFxIds {
const PropertyId Amount = "_FringeAmount", Spectrum = "_FringeSpectrum";
}
namespace CustomLutFxIds {
const PropertyId Table = "_CustomLut", Settings = "_CustomLutSettings";
}
namespace VignetteFxIds {
const PropertyId Color = "_VignetteColor", Center = "_VignetteCenter", Shape = "_VignetteShape";
const PropertyId Mask = "_VignetteMask", Opacity = "_VignetteOpacity";
}  // namespace VignetteFxIds
namespace GrainFxIds {
const PropertyId Settings = "_GrainSettings", Tiling = "_GrainTiling", Grain = "_Grain", Phase = "_Phase";
}
namespace DitherFxIds {
const PropertyId Noise = "_DitherNoise", Tiling = "_DitherTiling";
}

/// From a generator of its own: loading takes nothing from the game's random numbers.
Ref<Object> MakeNoise(int index) {
  constexpr int side = 64;
  std::mt19937 generator(static_cast<unsigned>(index));
  std::vector<Color32> pixels(side * side);
  // Keeps the low eight bits of each number, so alpha spans 0 to 255. The index is the seed, so an
  // index gives the same noise in every run.
  for (Color32& pixel : pixels) pixel.A = static_cast<std::uint8_t>(generator());
  Ref<Texture2D> noise = New<Texture2D>(side, side, TextureFormat::Alpha8, false, true);
  noise->SetName(DitherFx::NoisePath(index));
  noise->FilterMode = FilterMode::Point;
  noise->SetPixels32(pixels);
  noise->Apply();
  return noise;
}

bool DefineNoise() {
  // Captures i by value, because the factory may run after the loop variable is gone.
  for (int i = 0; i < DitherFx::NoiseCount; ++i) Resources::Add(DitherFx::NoisePath(i), [i] { return MakeNoise(i); });
  return true;
}
const bool hasAssets = DefineFxShaders({{"Grain", 2}}) && DefineNoise();

Vector2 RandomOffset() { return {Random::Value(), Random::Value()}; }

}  // namespace

void FringeFx::Prepare(Material& material) {
  material.EnableKeyword("FRINGE");
  material.SetFloat(FringeFxIds::Amount, Settings().Intensity * 0.03f);
  material.SetTexture(FringeFxIds::Spectrum, Settings().SpectrumTexture ? Settings().SpectrumTexture : OwnSpectrum());
}

// Builds the fallback once, as three texels in red, green and blue. Clamping keeps the red and
// blue ends from blending into each other.
Ref<Texture> FringeFx::OwnSpectrum() {
  if (ownSpectrum) return ownSpectrum;
  ownSpectrum = New<Texture2D>(3, 1, TextureFormat::RGB24, false);
  ownSpectrum->SetName("Fringe spectrum");
  ownSpectrum->WrapMode = WrapMode::Clamp;
  ownSpectrum->AnisoLevel = 0;
  ownSpectrum->HideFlags = FxHideFlags::NotSaved;
  ownSpectrum->SetPixels(std::array{Color::Red, Color::Green, Color::Blue});
  ownSpectrum->Apply();
  return ownSpectrum;
}

bool CustomLutFx::Active() const {
  const Ref<Texture>& table = Settings().LookupTexture;
  // The table must be a strip of square tiles, as wide as its height squared: 1024 x 32 passes,
  // since the root of 1024 is 32, but 512 x 32 fails, since 22 is not 32. The null check has to
  // come before the size is read.
  return PostFxEffect::Active() && table && Settings().Contribution > 0 &&
         table->Height() == TruncToInt32(std::sqrt(table->Width()));
}

void CustomLutFx::Prepare(Material& material) {
  const Ref<Texture>& table = Settings().LookupTexture;
  material.EnableKeyword("CUSTOM_LUT");
  material.SetTexture(CustomLutFxIds::Table, table);
  // The third value is the last index along a tile's side, such as 31 for a height of 32.
  material.SetVector(CustomLutFxIds::Settings, {{table->TexelSize(), table->Height() - 1.0f}, Settings().Contribution});
}

void CustomLutFx::DrawOnScreen() const {
  if (Settings().LookupTexture) Context().DrawInCorner(Settings().LookupTexture);
}

void VignetteFx::Prepare(Material& material) {
  namespace Ids = VignetteFxIds;
  const VignetteFxSettings& settings = Settings();
  material.SetColor(Ids::Color, settings.Color);
  if (settings.Mode == VignetteFxSettings::Procedural) {
    // Runs from 6 at roundness 0 to 1 at roundness 1; a roundness of 0.5 gives 3 + 0.5 = 3.5.
    const float exponent = (1 - settings.Roundness) * 6 + settings.Roundness;
    material.SetVector(Ids::Center, Vector3(settings.Center));
    material.EnableKeyword("VIGNETTE");
    material.SetVector(Ids::Shape,
                       {settings.Intensity * 3, settings.Smoothness * 5, exponent, settings.Rounded ? 1.0f : 0});
  } else if (settings.Mode == VignetteFxSettings::Masked && settings.Mask && settings.Opacity > 0) {
    material.EnableKeyword("VIGNETTE_MASKED");
    material.SetTexture(Ids::Mask, settings.Mask);
    material.SetFloat(Ids::Opacity, settings.Opacity);
  }
}

bool GrainFx::Active() const {
  return PostFxEffect::Active() && Settings().Intensity > 0 && FxGraphicsUtil::Supports(RenderTextureFormat::ARGBHalf);
}

void GrainFx::Prepare(Material& material) {
  material.EnableKeyword("GRAIN");
  const Vector2 offset = RandomOffset();
  // Has to come before the tiling, which reads the size of the texture made here.
  DrawGrain();
  // Counts how often the grain repeats across the picture. At 1920 x 1080 and size 1 that is 10 by
  // 5.625 times; size 2 halves both, which makes the grain coarser.
  const Vector2 tiling = Context().Size().AsVector() / FxSize::Of(grainTexture).AsVector() / Settings().Size;
  material.SetTexture(GrainFxIds::Grain, grainTexture);
  material.SetVector(GrainFxIds::Settings, {Settings().LuminanceContribution, Settings().Intensity * 20});
  material.SetVector(GrainFxIds::Tiling, {tiling.X, tiling.Y, offset.X, offset.Y});
}

void GrainFx::DrawGrain() {
  // A render texture can lose its contents on the graphics card while the object lives on, so an
  // existing reference is not enough.
  if (!grainTexture || !grainTexture->IsCreated()) {
    FxGraphicsUtil::DestroyIfPresent(grainTexture);
    grainTexture = New<RenderTexture>(192, 192, 0, RenderTextureFormat::ARGBHalf);
    grainTexture->SetName("Grain");
    grainTexture->AnisoLevel = 0;
    grainTexture->Create();
  }
  Ref<Material> generator = Context().MaterialOf("Grain");
  generator->SetFloat(GrainFxIds::Phase, Time::RealtimeSinceStartup() / 20);
  Graphics::Blit({}, grainTexture, generator, Settings().Colored ? 1 : 0);
}

void DitherFx::Prepare(Material& material) {
  // Moves on before use, so the first call takes texture 1, and texture 0 follows texture 63.
  noiseIndex = (noiseIndex + 1) % NoiseCount;
  const Vector2 offset = RandomOffset();
  if (noiseTextures.empty()) LoadNoiseTextures();
  const Ref<Texture2D>& noise = noiseTextures[noiseIndex];
  if (!noise) return;
  const Vector2 tiling = Context().Size().AsVector() / FxSize::Of(noise).AsVector();
  material.EnableKeyword("DITHER");
  material.SetTexture(DitherFxIds::Noise, noise);
  material.SetVector(DitherFxIds::Tiling, {tiling.X, tiling.Y, offset.X, offset.Y});
}

void DitherFx::LoadNoiseTextures() {
  for (int i = 0; i < NoiseCount; ++i) noiseTextures.push_back(Resources::Load<Texture2D>(NoisePath(i)));
}

}  // namespace game
