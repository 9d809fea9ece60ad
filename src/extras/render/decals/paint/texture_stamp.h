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
  Ref<Texture2D> Brush;  // a texture that covers the stamp
  Color Tint = Color::White;
  Vector2 NormalOffset;              // tilts a normal map where the brush has no colour
  Ref<Texture2D> Pattern;            // a texture that repeats over the target
  Vector2 PatternScale{0.5f, 0.5f};  // size of one repetition, as a share of the target
  RECORD(Name, Strength, Rotation, Offset, Size, BlendMode, Brush, Tint, NormalOffset, Pattern, PatternScale)

  using Callback = std::function<void(Texture2D& target, const PixelRect& bounds)>;
  static inline PerRun<Callback> BeforeStamp, AfterStamp;

  static TextureStamp& Default();
  TextureStamp& SetDefault() const { return Default() = *this; }
  void CopyTo(TextureStamp* other) const {  // ignores null
    if (other) *other = *this;
  }

  /// Blends the stamp into the pixels to which the transform maps the unit square. Does not upload the texture.
  void Stamp(Texture2D& target, const Matrix3x3& transform) const;
  // Does not call BeforeStamp and AfterStamp.
  void Blend(Texture2D& target, const Matrix3x3& transform, const PixelRect& bounds) const;

  /// Calculates which pixels of the target the stamp can change. Returns false if the transformed square is only a
  /// line.
  static bool ComputeBounds(const Texture2D& target, const Matrix3x3& transform, PixelRect& bounds);
  static bool SampleInside(const Matrix3x3& inverse, int x, int y, Vector2& uv);
  static Color SampleWrapped(const Texture2D& texture, float u, float v);
};

// How each mode blends one pixel.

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
  static Color Pack(const Vector3& normal);  // stores x in red and in alpha
  static void RebuildZ(Vector3& normal);
  static void AddXY(Vector3& normal, const Vector3& tilt) { AddScaledXY(normal, tilt, 1); }
  static void AddScaledXY(Vector3& normal, const Vector3& tilt, float scale) { normal += Vector2(tilt) * scale; }
};

}  // namespace game
