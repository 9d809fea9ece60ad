/*
 * Instantiates the prefab under the parent's transform and returns the new component to the
 * caller.
 */
#include "extras/ui/building/prefab_slot.h"

namespace game {

Ref<Component> PrefabSlot::Spawn() { return Instantiate(Prefab, Parent->GetTransform()); }

}  // namespace game
