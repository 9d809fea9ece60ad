#pragma once

#include "framework/scene/behaviour_events.h"

namespace game {

/// A behaviour that joins an entity as its component, in place of an earlier one of its class.
class AttachedBehaviour : public EntityBoundBehaviour, public IComponent {
 public:
  FIELDS(EntityBoundBehaviour)
  void AttachTo(IEntity& entity);
  void Detach();
  void OnDestroy() override { Detach(); }
};

}  // namespace game
