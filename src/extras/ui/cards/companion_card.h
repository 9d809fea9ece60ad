#pragma once

#include "extras/ui/lists/linked_ids.h"
#include "framework/entity.h"
#include "platform/core/behaviour.h"

namespace game {

/// Marks a card whose entity gets a companion entity. The screen with the details of the card shows the companion.
class CompanionCard : public Behaviour, public IComponent {
 public:
  FIELDS(Behaviour)
};
struct CompanionEntityRequestEvent : LinkedIdEvent {
  using LinkedIdEvent::LinkedIdEvent;
};
struct CompanionIdComponent : PlainComponent {
  EntityId Id = 0;
  FIELDS(PlainComponent, Id)
};

}  // namespace game
