/*
 * Declares two graphics, one for sprites and one for bare textures. Image can stretch, slice, tile
 * or partly fill its sprite, and it gives the layout a preferred size through ILayoutElement.
 * RawImage shows a chosen part of a texture. Both build their mesh in OnPopulateMesh from fields
 * that the setters guard.
 */
#pragma once

#include "platform/ui/layout_element.h"
#include "platform/ui/maskable_graphic.h"

namespace platform {

class Sprite;

// Sliced and Tiled take effect only with a sprite.
enum class ImageType { Simple, Sliced, Tiled, Filled };
enum class FillMethod { Horizontal, Vertical, Radial360 };

/// Shows a sprite.
class Image : public MaskableGraphic, public ILayoutElement {
  // The namespace must be written out, because the member function Sprite hides the class of that
  // name in here.
  Ref<platform::Sprite> sprite, overrideSprite;
  ImageType type = ImageType::Simple;
  platform::FillMethod fillMethod = platform::FillMethod::Radial360;
  int fillOrigin = 0;
  float fillAmount = 1;
  // Applies to Simple and Filled only, and needs a sprite.
  bool preserveAspect = false;

 public:
  FIELDS(MaskableGraphic, sprite, overrideSprite, type, fillMethod, fillOrigin, fillAmount, preserveAspect)

  Ref<platform::Sprite> Sprite() const { return sprite; }
  void SetSprite(const Ref<platform::Sprite>& value);
  /// Returns the sprite that is shown.
  Ref<platform::Sprite> OverrideSprite() const { return overrideSprite ? overrideSprite : sprite; }
  void SetOverrideSprite(const Ref<platform::Sprite>& value);

  ImageType Type() const { return type; }
  void SetType(ImageType value);
  platform::FillMethod FillMethod() const { return fillMethod; }  // only used by the type Filled
  void SetFillMethod(platform::FillMethod value);
  /// 0 left or bottom, 1 right or top; radial: 0 bottom, 1 right, 2 top, 3 left.
  int FillOrigin() const { return fillOrigin; }
  void SetFillOrigin(int value);
  float FillAmount() const { return fillAmount; }
  void SetFillAmount(float value);  // limited to 0..1; NaN becomes 0
  bool PreserveAspect() const { return preserveAspect; }
  void SetPreserveAspect(bool value);
  void SetNativeSize();

  Ref<Texture> MainTexture() const override;
  void OnPopulateMesh(VertexHelper& mesh) override;
  float PixelsPerUnit() const;  // pixels of the sprite per canvas unit
  float PreferredWidth() const override { return NaturalSize().X; }
  float PreferredHeight() const override { return NaturalSize().Y; }

 private:
  // Gives zero without a sprite. For Sliced and Tiled it is the sum of opposite borders: 10 and 20
  // pixels at one pixel per unit give a preferred width of 30.
  Vector2 NaturalSize() const;
};

/// Shows a texture.
class RawImage : public MaskableGraphic {
  Ref<platform::Texture> texture;
  // Part of the texture in fractions of its size: {0, 0, 0.5, 1} is the left half.
  Rect uvRect{0, 0, 1, 1};

 public:
  FIELDS(MaskableGraphic, texture, uvRect)

  Ref<platform::Texture> Texture() const { return texture; }
  void SetTexture(const Ref<platform::Texture>& value);
  Rect UvRect() const { return uvRect; }
  void SetUvRect(const Rect& value);
  void SetNativeSize();

  Ref<platform::Texture> MainTexture() const override;
  void OnPopulateMesh(VertexHelper& mesh) override;
};

}  // namespace platform
