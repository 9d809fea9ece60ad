/*
 * Registers a set of generated noise textures, and gives the composite material a different one
 * with a random offset on each call, so that the pattern doesn't stand still.
 */
#include "render/postfx/stack/dither.h"

#include <random>

namespace game {
namespace {

namespace Ids {
const PropertyId Noise = "_DitherNoise", Tiling = "_DitherTiling";
}

/// Uses its own generator, so that loading does not change the game's random numbers.
Ref<Object> MakeNoise(int index) {
  constexpr int side = 64;
  std::mt19937 generator(static_cast<unsigned>(index));
  std::vector<Color32> pixels(side * side);
  // Seeding by index and keeping the low eight bits gives repeatable values from 0 to 255.
  for (Color32& pixel : pixels) pixel.A = static_cast<std::uint8_t>(generator());
  Ref<Texture2D> noise = New<Texture2D>(side, side, TextureFormat::Alpha8, false, true);
  noise->SetName(DitherFx::NoisePath(index));
  // Filtering between texels would average neighbouring values and weaken the noise.
  noise->FilterMode = FilterMode::Point;
  noise->SetPixels32(pixels);
  noise->Apply();
  return noise;
}

bool DefineNoise() {
  for (int i = 0; i < DitherFx::NoiseCount; ++i) Resources::Add(DitherFx::NoisePath(i), [i] { return MakeNoise(i); });
  return true;
}
const bool hasNoise = DefineNoise();

}  // namespace

void DitherFx::Prepare(Material& material) {
  noiseIndex = (noiseIndex + 1) % NoiseCount;
  const Vector2 offset{Random::Value(), Random::Value()};
  if (noiseTextures.empty()) LoadNoiseTextures();
  const Ref<Texture2D>& noise = noiseTextures[noiseIndex];
  // Without noise the keyword stays off, so the material is left untouched.
  if (!noise) return;
  // At 1920 x 1080 the 64-pixel texture repeats 30 by 16.875 times.
  const Vector2 tiling = Context().Size().AsVector() / FxSize::Of(noise).AsVector();
  material.EnableKeyword("DITHER");
  material.SetTexture(Ids::Noise, noise);
  material.SetVector(Ids::Tiling, {tiling.X, tiling.Y, offset.X, offset.Y});
}

void DitherFx::LoadNoiseTextures() {
  for (int i = 0; i < NoiseCount; ++i) noiseTextures.push_back(Resources::Load<Texture2D>(NoisePath(i)));
}

}  // namespace game
