#pragma once

#include "content/pictures/sprite_set.h"
#include "framework/framework.h"

namespace platform {
class Image;
}

namespace game {

/// Shows a sprite by its name, from a given set or from the sprites of the canvas.
class NamedSpriteSwitcher : public Behaviour {
 public:
  Ref<SpriteSet> Source;
  Ref<Image> Target;  // without a `Source`, the image needs a `SpriteByKeyImage` next to it
  FIELDS(Behaviour, Source, Target)

  void SetSpriteByName(std::string_view name);  // an unknown name changes nothing
};

}  // namespace game
