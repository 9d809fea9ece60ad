#pragma once

// Views that stand on an entity and show one of its values, and what they read there.

#include "framework/entity.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"
#include "platform/core/behaviour.h"
#include "platform/core/color.h"

namespace platform {
class Text;
}

namespace game {

class SpriteByKeyImage;

struct CardDataComponent : PlainComponent, SharedMarker {
  std::string Text, Key, CoveredKey;  // of sprites
  std::int32_t Index = 0;
  FIELDS(PlainComponent, Text, Key, CoveredKey, Index)
};
struct CardCoveredMarker : PlainComponent, SharedMarker {};  // its text is not shown
struct CardBadgeMarker : PlainComponent, SharedMarker {};
struct CardTintMarker : PlainComponent, SharedMarker {};

class CardTintView : public Behaviour, public IComponent {
 public:
  Ref<Text> Label;
  Ref<SpriteByKeyImage> IndexIcon, KeyIcon;
  Ref<GameObject> Badge;
  Ref<GameObject> FirstObject, SecondObject;  // the covered look, and the open one
  Color Tint = Color::Yellow;
  FIELDS(Behaviour, Label, IndexIcon, KeyIcon, Badge, FirstObject, SecondObject, Tint)
};

// These two, and a `FormattedValueLabel`, show the `NumberComponent` of their entity.
class NumberIconView : public Behaviour, public IComponent {
 public:
  Ref<SpriteByKeyImage> Icon;
  bool ActivatesIcon = true;
  FIELDS(Behaviour, Icon, ActivatesIcon)
};
class IndexedTextView : public Behaviour, public IComponent {
 public:
  Ref<Text> Label;
  std::vector<std::string> Texts;
  FIELDS(Behaviour, Label, Texts)
};

/// Its object is transparent, and takes no room, while its entity is marked.
class FadingElement : public Behaviour, public IComponent {
 public:
  FIELDS(Behaviour)
};

/// Has an empty popup below its object from the start.
class PopupHolder : public Behaviour {
 public:
  FIELDS(Behaviour)
  Ref<GameObject> Popup;

  void Create();
  void Start() override { Create(); }
};

/// Fills a popup that stands ready with the icon and the level of its entity.
class EntityPopupPlace : public Behaviour, public IComponent {
 public:
  Ref<GameObject> Panel;
  bool WithMenu = false;  // on the right button
  FIELDS(Behaviour, Panel, WithMenu)
};

}  // namespace game
