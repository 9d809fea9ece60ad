/*
 * Describes a sprite as an area of a texture in pixels, and converts it to texture coordinates on
 * request.
 */
#include "platform/graphics/sprite.h"

namespace platform {

REGISTER(Sprite);

Ref<Sprite> Sprite::Create(const Ref<Texture2D>& texture, const platform::Rect& area, const Vector2& pivot,
                           float pixelsPerUnit, const Vector4& border) {
  auto sprite = New<Sprite>();
  sprite->texture = texture;
  sprite->area = area;
  sprite->pivot = pivot;
  sprite->pixelsPerUnit = pixelsPerUnit;
  sprite->border = border;
  return sprite;
}

// An area from x = 32 to 96 in a texture 128 wide gives 0.25 and 0.75.
Vector4 Sprite::OuterUv() const {
  Vector2 texel = texture->TexelSize();
  return {area.X * texel.X, area.Y * texel.Y, area.XMax() * texel.X, area.YMax() * texel.Y};
}

Vector4 Sprite::InnerUv() const {
  Vector2 texel = texture->TexelSize();
  // Right and top are subtracted to move inwards: borders of 8 turn 0.25 and 0.75 into 0.3125 and
  // 0.6875.
  return OuterUv() + Vector4(border.X * texel.X, border.Y * texel.Y, -border.Z * texel.X, -border.W * texel.Y);
}

}  // namespace platform
