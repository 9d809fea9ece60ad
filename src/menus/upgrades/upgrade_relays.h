#pragma once

#include "framework/component.h"
#include "framework/entity.h"

namespace game {

// Adding one of these asks for something once.

/// For another entity of the same template and configuration, with this component.
struct SpawnRequestComponent : PlainComponent {
  std::shared_ptr<IComponent> Payload;
};

/// For another entity to have this component too, until the request is removed.
struct ComponentLinkComponent : PlainComponent {
  std::shared_ptr<IComponent> Linked;
  std::shared_ptr<IEntity> Target;
};

/// For a module to be chosen, and then looked at.
struct SignalTargetComponent : PlainComponent {
  std::shared_ptr<IEntity> Target;
};

/// On an owned item with a quantity: for one piece of it to be used, or all.
struct UseOneRequestComponent : PlainComponent {};
struct UseAllRequestComponent : PlainComponent {};

}  // namespace game
