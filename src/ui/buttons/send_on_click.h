#pragma once

#include "ui/building/component_util.h"
#include "ui/input/entity_event_trigger.h"

namespace game {

/// Sends an event of the class E to the panel's entity when the object is clicked. Adds a button if there is none.
template <class E>
void SendOnClick(GameObject& object) {
  ComponentUtil::GetOrAdd<Button>(&object)->OnClick.Wire(object.AddComponent<EntityEventTrigger<E>>(),
                                                         &EntityEventTrigger<E>::Send);
}

}  // namespace game
