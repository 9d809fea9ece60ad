/*
 * Implements two stages that work on the bloom: a blur along lines and a recolouring through a
 * gradient. For the streaks, a rebuild turns shape, angle and length into sample offsets, and
 * rendering draws one texture per line and merges them back into the input. The ramp bakes its
 * gradient into a small texture, which must exist before rendering, and returns a new temporary
 * that the caller has to release.
 */
#include "extras/render/postfx/bloom_flare/flare_stages.h"

namespace game {

void StreakLine::Release() {
  BloomFlareShared::Release(std::exchange(Texture, nullptr));
  // The entry itself stays in the list of lines without offsets, so a rebuild has to come before
  // the next rendering.
  Offsets.clear();
}

void BloomLineStreaks::SetShape(int value) {
  if (std::exchange(Shape, value) != value) RebuildCurrent();
}

void BloomLineStreaks::Rebuild(int shape) {
  static const std::vector<float> turns[] = {{0, 90}, {0, -75, 75}, {0, 65, 90, 115}};
  Lines.clear();
  // An unknown shape leaves no lines, and Render then returns with the texture unchanged.
  if (shape < 0 || shape >= std::ssize(turns)) return;
  for (float turn : turns[shape]) Lines.push_back({ComputeOffsets(8, Angle + turn)});
}

std::vector<Vector4> BloomLineStreaks::ComputeOffsets(int count, float degrees) const {
  const float radians = degrees * Mathf::Deg2Rad;
  // Dividing x by the aspect ratio keeps a line equally long on the screen at every angle.
  const Vector4 end(std::cos(radians) * Length / FxSize::OfScreen().Aspect(), std::sin(radians) * Length);
  std::vector<Vector4> offsets;
  // The factor runs from -1 to 1, so the samples lie on both sides of the centre. With 8 samples,
  // i = 0 gives -1, i = 1 about -0.71 and i = 7 gives 1. The count must be at least 2.
  for (int i = 0; i < count; ++i) offsets.push_back(end * (2 * Mathf::Clamp01(i / (count - 1.0f)) - 1));
  return offsets;
}

void BloomLineStreaks::Render(const Ref<RenderTexture>& texture, const Ref<Material>& material) {
  if (Lines.empty()) return;
  const BloomFlareIds& ids = BloomFlareShared::InitPropertyIds();
  const int count = static_cast<int>(Lines.size());
  material->SetVector(ids.Streak, StreakVector);
  for (StreakLine& line : Lines) {
    line.Texture = BloomFlareShared::GetTemporary(FxSize::Of(texture));
    for (int tap = 0; const Vector4& offset : line.Offsets) material->SetVector(At(ids.Taps, tap++), offset);
    Graphics::Blit(texture, line.Texture, material, 27);
  }
  // The last line is left out because the merging blit takes it as its source.
  for (int i = 0; i < count - 1; ++i) material->SetTexture(At(ids.Auxiliary, i), Lines[i].Texture);
  texture->DiscardContents();
  // The pass depends on the number of lines: 28 for two, 29 for three, 30 for four. The texture
  // may be overwritten only now, since each line was blurred from it.
  Graphics::Blit(Lines.back().Texture, texture, material, 26 + count);
  for (StreakLine& line : Lines) BloomFlareShared::Release(std::exchange(line.Texture, nullptr));
}

void BloomLineStreaks::ReleaseLines() {
  for (StreakLine& line : Lines) line.Release();
}

void BloomGradientRamp::SetIntensity(float value) {
  Intensity = std::max(value, 0.0f);
  // An intensity of 2 with the factors 0.8 and 0.1 gives 1.6 here and 0.2 for the other colour.
  ColorA.X = Intensity * FactorA;
  ColorB.X = Intensity * FactorB;
}

void BloomGradientRamp::SetFactorA(float value) {
  FactorA = std::max(value, 0.0f);
  ColorA.X = Intensity * FactorA;
}

void BloomGradientRamp::SetFactorB(float value) {
  FactorB = std::max(value, 0.0f);
  ColorB.X = Intensity * FactorB;
}

void BloomGradientRamp::CreateRamp() {
  RampTexture = New<Texture2D>(256, 1, TextureFormat::ARGB32, false);
  RefreshRamp();
}

void BloomGradientRamp::RefreshRamp() {
  // Dividing by 255 puts the last of the 256 pixels exactly at the gradient's end.
  for (int x = 0; x < RampTexture->Width(); ++x) RampTexture->SetPixel(x, 0, Gradient.Evaluate(x / 255.0f));
  RampTexture->Apply();
}

Ref<RenderTexture> BloomGradientRamp::Render(const Ref<Material>& material, const Ref<RenderTexture>& source) const {
  const BloomFlareIds& ids = BloomFlareShared::InitPropertyIds();
  Ref<RenderTexture> result = BloomFlareShared::GetTemporary(FxSize::Of(source));
  material->SetVector(ids.RampColorA, ColorA);
  material->SetTexture(ids.Ramp, RampTexture);
  material->SetVector(ids.RampColorB, ColorB);
  material->SetFloat(ids.RampFloatA, FloatA);
  material->SetFloat(ids.RampFloatB, FloatB);
  // The mode selects the shader pass, so mode 3 draws with pass 6.
  Graphics::Blit(source, result, material, 3 + Mode);
  return result;
}

}  // namespace game
