/*
 * Switches on the box colliders at and below a given object.
 */
#include "battle/world/trigger_relay.h"

namespace game {

void TriggerRelay::EnableColliders(const Ref<GameObject>& object) {
  for (const Ref<BoxCollider>& box : object->GetComponentsInChildren<BoxCollider>(true)) box->Enabled = true;
}

}  // namespace game
