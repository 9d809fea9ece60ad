/*
 * Paints a tinted brush and a repeating pattern into the pixels of a texture. Stamp works out a
 * clipped pixel rectangle and passes it to Blend, with the shared callbacks before and after.
 * Blend takes each pixel of the rectangle back through the inverse transform and skips those
 * outside the unit square. For the others it gathers the old, brush and pattern colours into one
 * sample, to which BlendPixel applies the formula of the blend mode.
 */
#include "extras/render/decals/paint/texture_stamp.h"

#include "extras/render/decals/paint/paint_util.h"

namespace game {

namespace {

PerRun<TextureStamp> defaultStamp;

/// The colours that are combined for one pixel. A missing brush or pattern is white.
struct StampSample {
  Color Old, Brush, Pattern;
};

// A brush in any format but Alpha8 holds normals and is scaled by the strength alone; otherwise
// NormalOffset gives the tilt and the brush's alpha weakens it. Only x and y are added, so z has
// to be rebuilt before packing.
Color BlendNormal(const TextureStamp& stamp, const StampSample& sample) {
  const bool isNormalMap = stamp.Brush && stamp.Brush->Format() != TextureFormat::Alpha8;
  Vector3 tilt = isNormalMap ? StampNormal::Unpack(sample.Brush) : Vector3(stamp.NormalOffset);
  if (stamp.Pattern) StampNormal::AddXY(tilt, StampNormal::Unpack(sample.Pattern));
  Vector3 normal = StampNormal::Unpack(sample.Old);
  StampNormal::AddScaledXY(normal, tilt, isNormalMap ? stamp.Strength : stamp.Strength * sample.Brush.A);
  StampNormal::RebuildZ(normal);
  return StampNormal::Pack(normal.Normalized());
}

Color BlendPixel(const TextureStamp& stamp, const StampSample& sample) {
  const auto& [old, brush, pattern] = sample;
  const Color tint = stamp.Tint * Color(1, 1, 1, stamp.Strength), paint = tint * brush * pattern;
  switch (stamp.BlendMode) {
    case StampBlend::Over:
      return StampOver::Blend(old, paint);
    case StampBlend::OverKeepAlpha:
      return StampOverKeepAlpha::Blend(old, paint);
    case StampBlend::EraseAlpha:
      return StampEraseAlpha::Blend(old, stamp.Strength * brush.A * pattern.A);
    case StampBlend::Add:
      return StampAdd::Blend(old, paint);
    case StampBlend::Subtract:
      return StampSubtract::Blend(old, paint);
    case StampBlend::Normal:
      return BlendNormal(stamp, sample);
    case StampBlend::Lerp:
      return Color::Lerp(old, tint * pattern, stamp.Strength * brush.A);
  }
  return old;
}

}  // namespace

TextureStamp& TextureStamp::Default() { return *defaultStamp; }

void TextureStamp::Stamp(Texture2D& target, const Matrix3x3& transform) const {
  PixelRect bounds;
  if (!ComputeBounds(target, transform, bounds)) return;
  if (*BeforeStamp) (*BeforeStamp)(target, bounds);
  Blend(target, transform, bounds);
  if (*AfterStamp) (*AfterStamp)(target, bounds);
}

void TextureStamp::Blend(Texture2D& target, const Matrix3x3& transform, const PixelRect& bounds) const {
  const Matrix3x3 inverse = transform.Inverse();
  // With a width of 512 and a scale of 0.5, one tile is 256 pixels wide, so pixel 320 has u =
  // 1.25, which SampleWrapped turns into 0.25.
  const Vector2 tile = Vector2(target.Width(), target.Height()) * PatternScale;
  const Vector2 tilesPerPixel(PaintUtil::SafeReciprocal(tile.X), PaintUtil::SafeReciprocal(tile.Y));
  for (int x = bounds.XMin; x < bounds.XMax; ++x) {
    for (int y = bounds.YMin; y < bounds.YMax; ++y) {
      Vector2 uv;
      if (!SampleInside(inverse, x, y, uv)) continue;
      const Vector2 inPattern = Vector2(x, y) * tilesPerPixel;
      const StampSample sample{target.GetPixel(x, y), Brush ? Brush->GetPixelBilinear(uv.X, uv.Y) : Color::White,
                               Pattern ? SampleWrapped(*Pattern, inPattern.X, inPattern.Y) : Color::White};
      target.SetPixel(x, y, BlendPixel(*this, sample));
    }
  }
}

bool TextureStamp::ComputeBounds(const Texture2D& target, const Matrix3x3& transform, PixelRect& bounds) {
  Vector2 min = transform.MultiplyPoint(Vector2::Zero), max = min;
  for (const Vector2& corner : {Vector2::Right, Vector2::Up, Vector2::One}) {
    min = Vector2::Min(min, transform.MultiplyPoint(corner));
    max = Vector2::Max(max, transform.MultiplyPoint(corner));
  }
  if (!(max.X > min.X && max.Y > min.Y)) return false;
  // Clamping before the conversion keeps huge coordinates within the range of an int. For a width
  // of 64, a stamp from -3.2 to 4.1 gives 0 to 5, with the end exclusive; one wholly to the right
  // gives 64 to 64, so Blend visits no pixels.
  auto within = [](float pixel, int size) { return TruncToInt32(Mathf::Clamp(pixel, 0, static_cast<float>(size))); };
  bounds = {within(std::floor(min.X), target.Width()), within(std::ceil(max.X), target.Width()),
            within(std::floor(min.Y), target.Height()), within(std::ceil(max.Y), target.Height())};
  return true;
}

bool TextureStamp::SampleInside(const Matrix3x3& inverse, int x, int y, Vector2& uv) {
  uv = inverse.MultiplyPoint(Vector2(x, y));
  return Rect(0, 0, 1, 1).Contains(uv);
}

Color TextureStamp::SampleWrapped(const Texture2D& texture, float u, float v) {
  return texture.GetPixelBilinear(std::fmod(u, 1.0f), std::fmod(v, 1.0f));
}

Color StampOver::Blend(const Color& old, const Color& paint) {
  // Returning here also avoids a division by zero where both alphas are 0.
  if (!(paint.A > 0)) return old;
  // If both alphas are 0.5, the new alpha is 0.75, and the old and new colours weigh 0.25 / 0.75
  // and 0.5 / 0.75.
  const float uncovered = 1 - paint.A, alpha = uncovered * old.A + paint.A;
  const Color mixed = (old * old.A * uncovered + paint * paint.A) / alpha;
  return {mixed.R, mixed.G, mixed.B, alpha};
}

Color StampOverKeepAlpha::Blend(const Color& old, const Color& paint) {
  if (!(old.A > 0)) return old;
  const Color mixed = StampOver::Blend(old, paint);
  return {mixed.R, mixed.G, mixed.B, old.A};
}

Color StampNormal::Pack(const Vector3& normal) {
  const Vector3 packed = normal * 0.5f + Vector3::One * 0.5f;
  return {packed.X, packed.Y, packed.Z, packed.X};
}

void StampNormal::RebuildZ(Vector3& normal) {
  // The max keeps a strong tilt from giving the square root a negative number.
  normal.Z = std::sqrt(std::max(0.0f, 1 - normal.X * normal.X - normal.Y * normal.Y));
}

}  // namespace game
