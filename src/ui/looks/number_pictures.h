#pragma once

#include "content/pictures/number_icons.h"
#include "content/pictures/sprite_by_key_image.h"

namespace platform {
class Text;
}

namespace game {

class SpriteByKeyImage;

/// Shows a text next to the picture of a number.
class NumberedIconRow : public Behaviour {
 public:
  Ref<SpriteByKeyImage> Icon;
  Ref<Text> Label;
  FIELDS(Behaviour, Icon, Label)

  void Set(int index, std::string_view text);  // index 0 shows "1"
};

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
