/*
 * Puts a sprite into an image and switches the image's object on or off.
 */
#pragma once

#include "framework/framework.h"
#include "platform/ui/image.h"

namespace game {

/// Shows or hides a picture.
class IconSlot : public Behaviour {
 public:
  Ref<platform::Image> Image;
  FIELDS(Behaviour, Image)

  void SetAndShow(const Ref<Sprite>& sprite) {
    // The sprite is set before the object becomes active, so the previous picture does not flash
    // up.
    Image->SetSprite(sprite);
    Image->GetGameObject()->SetActive(true);
  }
  void Hide() { Image->GetGameObject()->SetActive(false); }
};

}  // namespace game
