#pragma once

#include "framework/framework.h"

namespace game {

/// Creates and removes copies of a prefab below its object.
class PrefabSlot : public Behaviour {
 public:
  Ref<GameObject> Parent;
  Ref<Component> Prefab;
  FIELDS(Behaviour, Parent, Prefab)

  Ref<Component> Spawn();
};

}  // namespace game
