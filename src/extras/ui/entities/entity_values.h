#pragma once

#include "framework/component.h"
#include "platform/core/behaviour.h"
#include "platform/core/game_object.h"

namespace platform {
class Text;
}

namespace game {

class SpriteByKeyImage;

// NumberIconView and IndexedTextView show the `NumberComponent` of their entity.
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

/// Hides its object while the entity has a MarkedComponent. A hidden object takes no space.
class FadingElement : public Behaviour, public IComponent {
 public:
  FIELDS(Behaviour)
};

/// Creates an empty popup below its object at the start.
class PopupHolder : public Behaviour {
 public:
  FIELDS(Behaviour)
  Ref<GameObject> Popup;

  void Create();
  void Start() override { Create(); }
};

/// Shows the icon and level of its entity in the popup `Panel`.
class EntityPopupPlace : public Behaviour, public IComponent {
 public:
  Ref<GameObject> Panel;
  bool WithMenu = false;  // a right click opens a menu
  FIELDS(Behaviour, Panel, WithMenu)
};

}  // namespace game
