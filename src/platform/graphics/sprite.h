#pragma once

#include "platform/graphics/texture.h"

namespace platform {

/// A part of a texture for the user interface.
class Sprite final : public Object {
 public:
  /// `area` and `border` (left, bottom, right, top) in pixels of the texture, `pivot` from 0 to 1.
  static Ref<Sprite> Create(const Ref<Texture2D>& texture, const Rect& area, const Vector2& pivot,
                            float pixelsPerUnit = 100, const Vector4& border = {});

  Ref<Texture2D> Texture() const { return texture; }
  platform::Rect Rect() const { return area; }
  Vector2 Pivot() const { return pivot * area.Size(); }  // in pixels of the sprite
  Vector4 Border() const { return border; }
  float PixelsPerUnit() const { return pixelsPerUnit; }
  Vector4 OuterUv() const;  // left, bottom, right, top in texture coordinates from 0 to 1
  Vector4 InnerUv() const;  // the area inside the border, in texture coordinates

  Sprite() = default;  // for `Create` and clones
  void VisitFields(FieldVisitor& visitor) override {
    visitor.Each("Texture, Rect, Pivot, PixelsPerUnit, Border", texture, area, pivot, pixelsPerUnit, border);
  }

 private:
  Ref<Texture2D> texture;
  platform::Rect area;
  Vector2 pivot;
  float pixelsPerUnit = 100;
  Vector4 border;
};

}  // namespace platform
