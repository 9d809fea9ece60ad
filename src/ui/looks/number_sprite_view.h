#pragma once

#include "content/pictures/number_icons.h"
#include "content/pictures/sprite_by_key_image.h"

namespace game {

/// Shows a small number as a picture.
class NumberSpriteView : public Behaviour {
 public:
  Ref<SpriteByKeyImage> Image;
  FIELDS(Behaviour, Image)

  void Show(int number) {
    Image->GetGameObject()->SetActive(true);
    ShowNumberIcon(*Image, number);
  }
};

}  // namespace game
