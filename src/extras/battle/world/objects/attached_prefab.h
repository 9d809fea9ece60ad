#pragma once

#include "battle/world/objects/prefab_instance.h"

namespace game {

/// To an entity with an AttachedPrefabComponent: its clone was created, and is still inactive.
struct InstanceReadyEvent : EcsEvent {
  Ref<GameObject> Instance;
  FIELDS(EcsEvent, Instance)
};
/// The clone from InstanceReadyEvent.
struct InstanceHolderComponent : PlainComponent {
  Ref<GameObject> Instance;
  FIELDS(PlainComponent, Instance)
};
struct InstanceAttachedMarker : PlainComponent {};

/// On a child of a prefab: other objects are attached here.
struct AttachPoint : Behaviour {};

}  // namespace game
