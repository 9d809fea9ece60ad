#pragma once

#include "framework/scene/entity_behaviour.h"
#include "services/boot/engine_access.h"

namespace game {

/// Sends an event to its entity when a button asks for it: `button->OnClick.Wire(trigger,
/// &EntityEventTrigger<E>::Send)`. Without an entity of its own it takes that of the nearest object above.
template <class E>
class EntityEventTrigger : public Behaviour {
 public:
  FIELDS(Behaviour)
  std::shared_ptr<IEntity> Entity;

  void Send() {
    auto target = Entity;
    if (auto holder = GetComponentInParent<EntityBehaviour>(); !target && holder) target = holder->Entity;
    EngineAccess::SendEventToBoundEntity<E>(target);
  }
};

}  // namespace game
