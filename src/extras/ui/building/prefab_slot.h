#pragma once

#include "framework/framework.h"

namespace game {

/// Creates copies of `Prefab` below `Parent`.
class PrefabSlot : public Behaviour {
 public:
  Ref<GameObject> Parent;
  Ref<Component> Prefab;
  FIELDS(Behaviour, Parent, Prefab)

  Ref<Component> Spawn();
};

}  // namespace game
