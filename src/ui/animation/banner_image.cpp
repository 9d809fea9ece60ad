/*
 * Shows a texture, a sprite or a sprite named by key in one child object and fades it in. Each
 * show method makes the matching component the current graphic and notes the time, then sets the
 * picture and its aspect ratio. Update raises the alpha from there until the fade is over.
 */
#include "ui/animation/banner_image.h"

#include "content/pictures/sprite_by_key_image.h"
#include "platform/graphics/sprite.h"
#include "platform/graphics/texture.h"
#include "platform/ui/maskable_graphic.h"
#include "ui/building/ui_tree.h"

namespace game {

Ref<BannerImage> BannerImage::Frame(GameObject& object) {
  const Ref<BannerImage> image = object.AddComponent<BannerImage>();
  image->Fitter = Ui::Add<AspectRatioFitter>(object, "Picture");
  image->ImageObject = image->Fitter->GetGameObject();
  return image;
}

void BannerImage::BeginFade(const Ref<Graphic>& shown) {
  fadeStart = Time::Now();
  graphic = shown;
}

void BannerImage::ShowTexture(const Ref<Texture>& texture) {
  const Ref<RawImage> image = ImageObject->GetComponent<RawImage>();
  BeginFade(image);
  image->SetTexture(texture);
  SetAspectFromTexture(*texture);
}

void BannerImage::ShowSprite(const Ref<Sprite>& sprite) {
  const Ref<Image> image = ImageObject->GetComponent<Image>();
  BeginFade(image);
  image->SetSprite(sprite);
  SetAspectFromTexture(*image->MainTexture());
}

void BannerImage::ShowSpriteKey(std::string_view key, float aspect) {
  BeginFade(ImageObject->GetComponent<Image>());
  ImageObject->GetComponent<SpriteByKeyImage>()->SetKey(key);
  SetAspect(aspect);
}

void BannerImage::SetAspectFromTexture(const Texture& texture) const {
  // A height of 0 would divide by zero, so the old ratio stays; 400 by 200 gives 2.
  if (texture.Height() >= 1) SetAspect(static_cast<float>(texture.Width()) / static_cast<float>(texture.Height()));
}

bool BannerImage::SetColor(const Color& color) const {
  if (graphic) graphic->SetColor(color);
  return graphic != nullptr;
}

void BannerImage::Update() {
  if (!fadeStart) return;
  Color color = CurrentColor();
  // The full alpha is read once, before the first fade overwrites it, and is reused for later
  // pictures. With 0.8 and a duration of 0.3 s, the share after 0.15 s is 0.5 and the alpha 0.4.
  if (!targetAlpha) targetAlpha = color.A;
  const float share = Mathf::Clamp01((Time::Now() - *fadeStart) / FadeDuration);
  color.A = share * *targetAlpha;
  SetColor(color);
  if (share == 1) fadeStart.reset();
}

}  // namespace game
