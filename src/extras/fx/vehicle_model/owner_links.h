#pragma once

#include "framework/component.h"
#include "net/protocol/shared_marker.h"

namespace game {

// Connections between a model and its owner.

/// Added to an entity with an owner, together with its model.
struct ModelRootComponent : PlainComponent {
  Ref<Component> Root;
  FIELDS(PlainComponent, Root)
};
struct OwnerRefComponent : PlainComponent, SharedMarker {
  std::shared_ptr<IEntity> Owner;
  FIELDS(PlainComponent, Owner)
};
/// On the model's root: the entity of its owner.
struct ModelEntityRef : Behaviour, IComponent {
  FIELDS(Behaviour)
  std::shared_ptr<IEntity> Entity;
};

}  // namespace game
