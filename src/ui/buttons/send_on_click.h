#pragma once

#include "ui/building/component_util.h"
#include "ui/input/entity_event_trigger.h"

namespace game {

/// Makes a click on the object send the event to the entity of its panel. What has a graphic only becomes a button.
template <class E>
void SendOnClick(GameObject& object) {
  ComponentUtil::GetOrAdd<Button>(&object)->OnClick.Wire(object.AddComponent<EntityEventTrigger<E>>(),
                                                         &EntityEventTrigger<E>::Send);
}

}  // namespace game
