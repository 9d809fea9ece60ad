#pragma once

#include "menus/store/paged_item_carousel.h"
#include "platform/core/behaviour.h"
#include "platform/core/color.h"
#include "platform/core/game_object.h"

namespace platform {
class Text;
}

namespace game {

class SpriteByKeyImage;

struct CardDataComponent : PlainComponent, SharedMarker {
  std::string Text, Key, CoveredKey;  // both keys are names of sprites
  std::int32_t Index = 0;
  FIELDS(PlainComponent, Text, Key, CoveredKey, Index)
};
struct CardCoveredMarker : PlainComponent, SharedMarker {};  // hides the card's text
struct CardTintMarker : PlainComponent, SharedMarker {};

class CardTintView : public Behaviour, public IComponent {
 public:
  Ref<Text> Label;
  Ref<SpriteByKeyImage> IndexIcon, KeyIcon;
  Ref<GameObject> Badge;
  Ref<GameObject> FirstObject, SecondObject;  // the first is visible while the card is covered, otherwise the second
  Color Tint = Color::Yellow;
  FIELDS(Behaviour, Label, IndexIcon, KeyIcon, Badge, FirstObject, SecondObject, Tint)
};

}  // namespace game
