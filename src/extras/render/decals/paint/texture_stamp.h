#pragma once

#include "extras/render/decals/paint/stamp_matrix.h"
#include "platform/graphics/texture.h"

namespace game {

enum class StampBlend : std::int32_t { Over, OverKeepAlpha, EraseAlpha, Add, Subtract, Normal, Lerp };
NAMES(StampBlend, Over, OverKeepAlpha, EraseAlpha, Add, Subtract, Normal, Lerp)

/// The imprint of a brush.
struct TextureStamp {
  std::string Name = "Stamp";
  float Strength = 1;
  float Rotation = 0;            // radians
  Vector2 Offset, Size{10, 10};  // pixels
  StampBlend BlendMode = StampBlend::Over;
  Ref<Texture2D> Brush;  // lies over the stamp
  Color Tint = Color::White;
  Vector2 NormalOffset;              // tilts a normal map where the brush has no colours
  Ref<Texture2D> Pattern;            // tiles the target
  Vector2 PatternScale{0.5f, 0.5f};  // of one tile, in sizes of the target
  RECORD(Name, Strength, Rotation, Offset, Size, BlendMode, Brush, Tint, NormalOffset, Pattern, PatternScale)

  using Callback = std::function<void(Texture2D& target, const PixelRect& bounds)>;
  static inline PerRun<Callback> BeforeStamp, AfterStamp;

  static TextureStamp& Default();
  TextureStamp& SetDefault() const { return Default() = *this; }
  void CopyTo(TextureStamp* other) const {  // may be none
    if (other) *other = *this;
  }

  /// Blends it into the pixels onto which the transform maps the unit square. It does not apply the texture.
  void Stamp(Texture2D& target, const Matrix3x3& transform) const;

  /// The pixels of the target that can be touched; false when the square has become a line.
  static bool ComputeBounds(const Texture2D& target, const Matrix3x3& transform, PixelRect& bounds);
  static bool SampleInside(const Matrix3x3& inverse, int x, int y, Vector2& uv);
  static Color SampleWrapped(const Texture2D& texture, float u, float v);
};

// What each mode does with one pixel.

struct StampOver {
  static Color Blend(const Color& old, const Color& paint);
};
struct StampOverKeepAlpha {
  static Color Blend(const Color& old, const Color& paint);
};
struct StampEraseAlpha {
  static Color Blend(const Color& old, float amount) { return {old.R, old.G, old.B, old.A - amount}; }
};
struct StampAdd {
  static Color Blend(const Color& old, const Color& paint) { return old + paint; }
};
struct StampSubtract {
  static Color Blend(const Color& old, const Color& paint) { return old - paint; }
};
struct StampNormal {
  static Vector3 Unpack(const Color& color) { return {color.R * 2 - 1, color.G * 2 - 1, 0}; }
  static Color Pack(const Vector3& normal);  // x stands in red and in alpha
  static void RebuildZ(Vector3& normal);
  static void AddXY(Vector3& normal, const Vector3& tilt) { AddScaledXY(normal, tilt, 1); }
  static void AddScaledXY(Vector3& normal, const Vector3& tilt, float scale) { normal += Vector2(tilt) * scale; }
};

}  // namespace game
