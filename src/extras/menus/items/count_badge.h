#pragma once

#include "framework/component.h"

namespace platform {
class Text;
}  // namespace platform

namespace game {

class SpriteByKeyImage;

// Messages that a badge sends to its parent objects.
struct CountBadgeShown {};
struct CountBadgeHidden {};
struct CountBadgeReset {};
struct CountBadgeReleased {
  Ref<GameObject> Badge;
};

struct ItemIconUtil {
  static void SetIconByNumber(const Ref<SpriteByKeyImage>& icon, std::int64_t number);
};

/// Shows a number of its entity, such as the level of an item, as a text or a picture.
class CountBadge : public Behaviour, public IComponent {
 public:
  Ref<Text> Label;  // unused if Picture is set
  Ref<SpriteByKeyImage> Picture;
  bool WithName = false;
  FIELDS(Behaviour, Label, Picture, WithName)
};

}  // namespace game
