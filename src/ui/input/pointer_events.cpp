/*
 * Wraps pointer callbacks in events for the object's entity, dropping them while there is none.
 * Awake must run first to find the EntityBehaviour.
 */
#include "ui/input/pointer_events.h"

#include <algorithm>

#include "framework/scene/entity_behaviour.h"
#include "services/boot/engine_access.h"

namespace game {

void UiEventForwarder::Awake() { entityBehaviour = GetComponent<EntityBehaviour>(); }

void UiEventForwarder::Forward(PointerDataEvent&& event, PointerEventData* data) {
  event.Data = data;
  if (auto entity = entityBehaviour->Entity) EngineAccess::SendEvent(event, *entity);
}

}  // namespace game
