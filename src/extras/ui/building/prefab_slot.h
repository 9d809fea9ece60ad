#pragma once

#include "framework/framework.h"

namespace game {

/// A place for copies of a prefab.
class PrefabSlot : public Behaviour {
 public:
  Ref<GameObject> Parent;
  Ref<Component> Prefab;
  FIELDS(Behaviour, Parent, Prefab)

  Ref<Component> Spawn();
};

}  // namespace game
