#pragma once

#include "ui/input/entity_event_trigger.h"

namespace game {

/// Makes an object with a graphic a button that sends the event to the entity of its panel.
template <class E>
void SendOnClick(GameObject& object) {
  object.AddComponent<Button>()->OnClick.Wire(object.AddComponent<EntityEventTrigger<E>>(),
                                              &EntityEventTrigger<E>::Send);
}

}  // namespace game
