#pragma once

#include "framework/framework.h"
#include "platform/core/behaviour.h"

namespace game {

/// Marks the object in a card that is visible only while the card is selected.
class CardSelectionMarker : public Behaviour {
 public:
  FIELDS(Behaviour)
};

}  // namespace game
