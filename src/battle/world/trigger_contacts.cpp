#include "battle/world/trigger_contacts.h"

#include "framework/engine/engine.h"

namespace game {

void ContactRelay::Send(EcsEvent&& event, const Ref<Component>& other) {
  LastObject = other->GetGameObject();
  Ref<EntityLink> link = LastObject->GetComponentInParent<EntityLink>();
  if (!link) return;
  Engine->GetEngine().NewEvent(event).Attach(Target).Attach(link->Entity).Schedule();
}

void TriggerRelay::EnableColliders(const Ref<GameObject>& object) {
  for (const Ref<BoxCollider>& box : object->GetComponentsInChildren<BoxCollider>(true)) box->Enabled = true;
}

}  // namespace game
