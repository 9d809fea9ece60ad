#pragma once

#include "framework/entity.h"
#include "framework/event.h"
#include "platform/physics/rigidbody.h"

namespace game {

/// On a body that follows another one.
struct CompanionAnchorComponent : PlainComponent {
  std::shared_ptr<IEntity> Owner;
  Ref<Rigidbody> OwnerBody;
  FIELDS(PlainComponent, Owner, OwnerBody)
};
struct CompanionMarker : PlainComponent {};

/// To a companion and its owner, when they know each other.
struct CompanionLinkedEvent : EcsEvent {};

}  // namespace game
