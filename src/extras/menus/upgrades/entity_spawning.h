#pragma once

#include "framework/component.h"
#include "framework/entity.h"
#include "net/protocol/shared_marker.h"

namespace game {

/// Asks for a new entity with the template and configuration of this entity, plus the component `Payload`.
struct SpawnRequestComponent : PlainComponent, SharedMarker {
  std::shared_ptr<IComponent> Payload;
  FIELDS(PlainComponent, Payload)
};

/// Adds the component `Linked` to the entity `Target`. Removes it when this component is removed.
struct ComponentLinkComponent : PlainComponent, SharedMarker {
  std::shared_ptr<IComponent> Linked;
  std::shared_ptr<IEntity> Target;
  FIELDS(PlainComponent, Linked, Target)
};

/// Selects and highlights the module `Target`.
struct SignalTargetComponent : PlainComponent, SharedMarker {
  std::shared_ptr<IEntity> Target;
  FIELDS(PlainComponent, Target)
};

}  // namespace game
