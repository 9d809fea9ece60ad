/*
 * Stores the touched object in LastObject, then schedules the event only if that object or a
 * parent has an EntityLink.
 */
#include "battle/world/contact_relay.h"

#include "framework/engine/engine.h"

namespace game {

void ContactRelay::Send(EcsEvent&& event, const Ref<Component>& other) {
  LastObject = other->GetGameObject();
  Ref<EntityLink> link = LastObject->GetComponentInParent<EntityLink>();
  if (!link) return;
  Engine->GetEngine().NewEvent(event).Attach(Target).Attach(link->Entity).Schedule();
}

}  // namespace game
