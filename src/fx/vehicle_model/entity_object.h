#pragma once

#include "framework/component.h"

namespace game {

/// On a model: another object of the same entity. It has an EntityBehaviour.
struct EntityObjectHolder : Behaviour, IComponent {
  Ref<platform::GameObject> GameObject;
  FIELDS(Behaviour, GameObject)
};

}  // namespace game
