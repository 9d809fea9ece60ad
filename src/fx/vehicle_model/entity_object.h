#pragma once

#include "framework/component.h"

namespace game {

/// On a model: another object that belongs to its entity, with an EntityBehaviour.
struct EntityObjectHolder : Behaviour, IComponent {
  Ref<platform::GameObject> GameObject;
  FIELDS(Behaviour, GameObject)
};

}  // namespace game
