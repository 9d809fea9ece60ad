#pragma once

#include "framework/component.h"
#include "platform/ui/image.h"
#include "platform/ui/layout_fitters.h"

namespace game {

/// Shows a picture without distortion, and fades in each new picture.
class BannerImage : public Behaviour {
 public:
  Ref<GameObject> ImageObject;  // has a RawImage for textures, otherwise an Image
  Ref<AspectRatioFitter> Fitter;
  float FadeDuration = 0.3f;
  FIELDS(Behaviour, ImageObject, Fitter, FadeDuration)

  template <class Shown>
  static Ref<BannerImage> Build(GameObject& object) {
    const Ref<BannerImage> image = Frame(object);
    image->ImageObject->AddComponent<Shown>();
    return image;
  }
  void ShowTexture(const Ref<Texture>& texture);
  void ShowSprite(const Ref<Sprite>& sprite);
  void ShowSpriteKey(std::string_view key, float aspect);
  void SetAspect(float aspect) const { Fitter->SetAspectRatio(aspect); }
  void SetAspectFromTexture(const Texture& texture) const;
  void SetFitInside(bool inside) const {
    Fitter->SetAspectMode(inside ? AspectMode::FitInParent : AspectMode::EnvelopeParent);
  }
  Color CurrentColor() const { return graphic ? graphic->Color() : Color::Black; }
  bool SetColor(const Color& color) const;  // returns false before the first picture
  bool HasPicture() const { return graphic != nullptr; }

  void Update() override;

 private:
  static Ref<BannerImage> Frame(GameObject& object);
  void BeginFade(const Ref<Graphic>& shown);

  Ref<Graphic> graphic;
  std::optional<float> fadeStart, targetAlpha;
};

}  // namespace game
