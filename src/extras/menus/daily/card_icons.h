#pragma once

#include "framework/component.h"

namespace game {

class IconSlot;

/// On the view of a card: the slot for the card's icon.
class CardIconView : public Behaviour, public IComponent {
 public:
  Ref<IconSlot> Slot;
  FIELDS(Behaviour, Slot)
};

}  // namespace game
