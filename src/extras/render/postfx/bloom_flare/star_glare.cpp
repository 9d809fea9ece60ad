/*
 * Draws a star glare by blurring the source repeatedly along each ray, with a longer reach in
 * every pass, and then combining the rays. Render rebuilds the tables of sample offsets and
 * weights if a setting marked them dirty or the picture has a new size, and then draws from them.
 * The camera's rotation is applied while drawing, so turning the camera needs no rebuild.
 */
#include "extras/render/postfx/bloom_flare/star_glare.h"

namespace game {
namespace {

// The values follow the order of the fields in GlareShape. The rays stay empty here; BuildTables
// fills them in on its own copy.
const std::array<GlareShape, 5>& Shapes() {
  static const std::array<GlareShape, 5> shapes{{{0, "Cross", 2, 4, 1, 0.85f, 0, 0.5f, -1, 90},
                                                 {1, "Long cross", 2, 4, 1, 0.95f, 0, 0.5f, -1, 90},
                                                 {2, "Snowflake", 3, 4, 1, 0.96f, 0.349f, 0.5f, -1, -1},
                                                 {3, "Line", 1, 4, 1, 0.96f, 0, 0, -1, -1},
                                                 {4, "Sun", 4, 4, 1, 0.88f, 0, 0, 0.95f, 45}}};
  return shapes;
}

// Each entry holds a shape index, an angle offset in radians and a colour mix. The table fills the
// indices 0 to 8, which leaves 9 for the custom preset.
const std::array<GlarePreset, BloomStarGlare::CustomPreset>& Presets() {
  static const std::array<GlarePreset, BloomStarGlare::CustomPreset> presets{{{0, 0, 0.5f},
                                                                              {1, 0.44f, 0.5f},
                                                                              {1, 1.22f, 1.5f},
                                                                              {2, 0.17f, 0.5f},
                                                                              {2, 0.7f, 1.5f},
                                                                              {4, 0, 0.5f},
                                                                              {4, 0.79f, 1.5f},
                                                                              {3, 1.57f, 0.5f},
                                                                              {3, 0, 0.5f}}};
  return presets;
}

/// Returns the samples along one ray. Samples outside of the picture have the weight 0.
GlarePassTaps TapsAlong(Vector2 step, float decay, float exponent, const std::array<Vector4, 8>& colors, float gain) {
  GlarePassTaps taps;
  for (int i = 0; i < 8; ++i) {
    const Vector4 offset(i * step.X, i * step.Y);
    // Offsets are shares of the picture's width and height, so samples 0.9 or more away on either
    // axis are dropped.
    if (std::abs(offset.X) >= 0.9f || std::abs(offset.Y) >= 0.9f) continue;
    taps.Offsets[i] = offset;
    taps.Offsets[i + 8] = -offset;
    // The weight falls with distance: a decay of 0.85 and an exponent of 1 give sample 2 the
    // factor 0.7225.
    taps.Weights[i] = taps.Weights[i + 8] = std::pow(decay, i * exponent) * colors[i] * gain;
  }
  return taps;
}

}  // namespace

void GlareShape::Rebuild() {
  // With a count of 0, rays that are already stored are kept.
  if (RayCount == 0) return;
  // Each ray is also sampled backwards, so half a turn is enough: three rays without a fixed step
  // lie at 0, 60 and 120 degrees.
  const float step = (AngleStep > 0 ? AngleStep : 180.0f / RayCount) * Mathf::Deg2Rad;
  Rays.clear();
  for (int i = 0; i < RayCount; ++i) {
    // The alternate decay goes to the even indices. In "Sun", rays 0 and 2 get 0.95, and rays 1
    // and 3 get 0.88.
    Rays.push_back({Passes, Length, AlternateDecay > 0 && i % 2 == 0 ? AlternateDecay : Decay, i * step});
  }
}

void BloomStarGlare::SetPreset(int value) {
  if (value != Preset) Set(&BloomStarGlare::Preset, value);
}

void BloomStarGlare::SetCustomCount(int count) {
  if (count < 0) throw ArgumentRangeError("the number of presets cannot be " + std::to_string(count));
  if (count == std::ssize(CustomPresets)) return;
  CustomPresets.resize(count);
  // Keeps the index inside the shortened list; for an empty list it becomes 0.
  CustomIndex = std::max(0, std::min(CustomIndex, count - 1));
}

void BloomStarGlare::Render(const Ref<Material>& material, const Ref<RenderTexture>& source,
                            const Ref<RenderTexture>& destination, float angle) {
  Graphics::Blit(Texture2D::Black(), destination);
  if (isDirty || FxSize::Of(source) != cachedSize) {
    // The size and the flag are updated only after this succeeds. If it throws, the destination
    // stays black and the next call tries again.
    BuildTables(FxSize::Of(source));
    cachedSize = FxSize::Of(source);
    isDirty = false;
  }
  RenderCached(source, destination, material, angle);
}

void BloomStarGlare::BuildTables(FxSize size) {
  const bool isCustom = Preset == CustomPreset && !CustomPresets.empty();
  // The custom preset falls back to preset 0 while the list of custom presets is empty.
  const GlarePreset& preset =
      isCustom ? At(CustomPresets, CustomIndex) : At(Presets(), Preset == CustomPreset ? 0 : Preset);
  GlareShape shape = isCustom ? preset.CustomShape : At(Shapes(), preset.ShapeIndex);
  if (shape.Rays.empty()) shape.Rebuild();
  const int passes = std::min(shape.Passes, MaxPasses);
  // Checked before the old tables are replaced. RenderCached relies on at least one ray and one
  // pass, as it uses the first texture it drew.
  if (shape.Rays.empty() || std::ssize(shape.Rays) > MostRays || passes < 1 || MaxPasses > MostPasses) {
    throw ArgumentRangeError("a glare must have one to four rays with one to four passes");
  }

  const Vector2 pixels = size.AsVector();
  // Scales the decay to the picture size. 1920 by 1080 gives about 0.053 and half that size about
  // 0.106, because a step of one pixel then covers twice the share of the picture.
  const float firstExponent = (std::atan(Mathf::Pi / 8) + 0.1f) * 280 / (pixels.X + pixels.Y) * 1.2f;
  tables = {.CameraFactor = shape.CameraFactor};
  for (const GlareRay& ray : shape.Rays) {
    const float angle = shape.AngleOffset + preset.AngleOffset + ray.Angle;
    // Dividing by the size in pixels turns the direction into a step of one pixel, before the two
    // lengths scale it.
    Vector2 step = Vector2(std::cos(angle), std::sin(angle)) / pixels * ray.Length * RayLength;
    float exponent = firstExponent;
    GlareRayTaps& taps = tables.Rays.emplace_back();
    // Step and exponent grow together, so the decay over a given distance stays the same. With a
    // factor of 4 and lengths of 1, the steps are 1, 4, 16 and 64 pixels.
    for (int pass = 0; pass < passes; ++pass, step *= PassStep, exponent *= PassStep) {
      // The row counts down while the pass counts up, so the last pass gets row 0. The gain rises
      // from 0.5 to 2 over four passes.
      taps.push_back(
          TapsAlong(step, ray.Decay, exponent, Colors(passes - 1 - pass, preset.ColorMix), (pass + 1) * 0.5f));
    }
  }
}

/// Row 0 belongs to the pass with the longest reach and has the strongest colours. The last row is grey.
BloomStarGlare::ColorRow BloomStarGlare::Colors(int row, float colorMix) const {
  constexpr Vector4 neutral(0.63f, 0.63f, 0.63f);
  ColorRow colors;
  for (int tap = 0; tap < 8; ++tap) {
    // With four passes at most, row 0 is a quarter grey and row 3 entirely grey.
    const Vector4 faded = Vector4::Lerp(Gradient.Evaluate(tap / 7.0f), neutral, (row + 1.0f) / MaxPasses);
    colors[tap] = Vector4::Lerp(neutral, Vector4::Scale(faded, Tint), colorMix);
  }
  return colors;
}

void BloomStarGlare::RenderCached(const Ref<RenderTexture>& source, const Ref<RenderTexture>& destination,
                                  const Ref<Material>& material, float angle) const {
  const BloomFlareIds& ids = BloomFlareShared::InitPropertyIds();
  const int rayCount = static_cast<int>(tables.Rays.size());
  std::vector<Ref<RenderTexture>> textures, rayEnds;
  for (const GlareRayTaps& ray : tables.Rays) {
    // Every ray starts again from the source, while its passes build on each other.
    Ref<RenderTexture> last = source;
    for (const GlarePassTaps& pass : ray) {
      PackTaps(*material, pass, WeightScale, angle * tables.CameraFactor);
      Graphics::Blit(last, textures.emplace_back(BloomFlareShared::GetTemporary(cachedSize)), material, 2);
      last = textures.back();
    }
    rayEnds.push_back(last);
  }
  for (int ray = 0; ray < rayCount; ++ray) {
    // Each ray gets an equal share, such as 0.5 for two rays, so more rays do not brighten the
    // sum.
    material->SetVector(ids.Taps[ray], Vector4::One / static_cast<float>(rayCount));
    material->SetTexture(ids.Auxiliary[ray], rayEnds[ray]);
  }
  destination->DiscardContents();
  // The pass matches the number of rays, from 19 for one to 22 for four.
  Graphics::Blit(textures.front(), destination, material, 18 + rayCount);
  for (const Ref<RenderTexture>& texture : textures) BloomFlareShared::Release(texture);
}

/// Packs four samples into each matrix, one per row.
void BloomStarGlare::PackTaps(Material& material, const GlarePassTaps& taps, float weightScale, float rotation) {
  const BloomFlareIds& ids = BloomFlareShared::InitPropertyIds();
  const float cos = std::cos(rotation), sin = std::sin(rotation);
  for (int matrix = 0; matrix < 4; ++matrix) {
    Matrix4x4 offsets, weights;
    for (int row = 0; row < 4; ++row) {
      // Sample 6, for example, goes to row 2 of matrix 1. Matrices 2 and 3 hold the mirrored
      // samples.
      const Vector4& offset = taps.Offsets[4 * matrix + row];
      offsets.SetRow(row, {cos * offset.X - sin * offset.Y, sin * offset.X + cos * offset.Y});
      weights.SetRow(row, Vector3(taps.Weights[4 * matrix + row]) * weightScale);
    }
    material.SetMatrix(ids.GlareOffsets[matrix], offsets);
    material.SetMatrix(ids.GlareWeights[matrix], weights);
  }
}

void BloomStarGlare::ReleaseAll() {
  tables.Clear();
  // Forces a rebuild at the next Render, which could not draw from the emptied tables.
  MarkDirty();
}

}  // namespace game
