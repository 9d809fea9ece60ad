#pragma once

#include "framework/component.h"
#include "platform/core/behaviour.h"
#include "platform/core/game_object.h"

namespace platform {
class Text;
}

namespace game {

class SpriteByKeyImage;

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
