#pragma once

#include "content/pictures/sprite_set.h"
#include "framework/framework.h"

namespace platform {
class Image;
}

namespace game {

/// Shows a sprite of a given set by its name.
class NamedSpriteSwitcher : public Behaviour {
 public:
  Ref<SpriteSet> Source;
  Ref<Image> Target;
  FIELDS(Behaviour, Source, Target)

  void SetSpriteByName(std::string_view name);  // an unknown one changes nothing
};

}  // namespace game
