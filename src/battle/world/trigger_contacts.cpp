/*
 * Turns physics contacts into events for the trigger's entity and for the entity of the object
 * that touched it, which is found through an EntityLink on that object or its parents.
 */
#include "battle/world/trigger_contacts.h"

#include "framework/engine/engine.h"

namespace game {

REGISTER(TriggerRelay);

void ContactRelay::Send(EcsEvent&& event, const Ref<Component>& other) {
  // Set even when no link is found and nothing is sent.
  LastObject = other->GetGameObject();
  Ref<EntityLink> link = LastObject->GetComponentInParent<EntityLink>();
  if (!link) return;
  Engine->GetEngine().NewEvent(event).Attach(Target).Attach(link->Entity).Schedule();
}

/// Finds vehicles by their EntityLink, and other objects by their behaviour.
void TriggerRelay::OnTriggerEnter(const Ref<Collider>& other) {
  if (Ref<EntityLink> link = other->GetGameObject()->GetComponentInParent<EntityLink>()) {
    PairEventSender{Entity, link->Entity}.Send<TriggerEnteredEvent>();
  } else {
    SceneEventSender(Entity).Bind<TriggerEnteredEvent>(other);
  }
}
void TriggerRelay::EnableColliders(const Ref<GameObject>& object) {
  for (const Ref<BoxCollider>& box : object->GetComponentsInChildren<BoxCollider>(true)) box->Enabled = true;
}

}  // namespace game
