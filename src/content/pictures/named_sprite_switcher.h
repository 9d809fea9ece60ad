#pragma once

#include "content/pictures/sprite_set.h"
#include "framework/framework.h"

namespace platform {
class Image;
}

namespace game {

/// Shows a sprite by its name: of a given set, or without one of those that its canvas has.
class NamedSpriteSwitcher : public Behaviour {
 public:
  Ref<SpriteSet> Source;
  Ref<Image> Target;  // without a set a `SpriteByKeyImage` stands beside it
  FIELDS(Behaviour, Source, Target)

  void SetSpriteByName(std::string_view name);  // an unknown one changes nothing
};

}  // namespace game
