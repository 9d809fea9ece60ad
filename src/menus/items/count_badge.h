#pragma once

#include "framework/component.h"

namespace platform {
class Text;
}  // namespace platform

namespace game {

class SpriteByKeyImage;

// What a badge tells the objects above it.
struct CountBadgeShown {};
struct CountBadgeHidden {};
struct CountBadgeReset {};
struct CountBadgeReleased {
  Ref<GameObject> Badge;
};

struct ItemIconUtil {
  static void SetIconByNumber(const Ref<SpriteByKeyImage>& icon, std::int64_t number);
};

/// A number of its entity, as a text or as a picture.
class CountBadge : public Behaviour, public IComponent {
 public:
  Ref<Text> Label;  // one of the two
  Ref<SpriteByKeyImage> Picture;
  bool WithName = false;
  FIELDS(Behaviour, Label, Picture, WithName)
};

}  // namespace game
