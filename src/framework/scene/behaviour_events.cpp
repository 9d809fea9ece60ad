/*
 * Stores a shared entity in a behaviour and schedules events with that entity attached.
 */
#include "framework/scene/behaviour_events.h"

namespace game {

void EntityBoundBehaviour::Bind(IEntity& entity) {
  Entity = entity.Share();
  SetEnabled(true);
}

void EntityBoundBehaviour::Send(EcsEvent&& event) { EventBuilder(event).Attach(Entity).Schedule(); }

}  // namespace game
