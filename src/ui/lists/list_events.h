#pragma once

#include "framework/entity.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"

namespace game {

struct IdListEvent : EcsEvent, SharedMarker {
  IdListEvent() = default;
  explicit IdListEvent(OrderedSet<EntityId> ids) : Ids(std::move(ids)) {}
  explicit IdListEvent(const std::vector<EntityId>& ids) {
    for (EntityId id : ids) Ids.Add(id);
  }
  OrderedSet<EntityId> Ids;
  FIELDS(EcsEvent, Ids)
};

/// Has ids that an entity has asked for. `Target` is the id of that entity.
struct IdListTargetEvent : IdListEvent {
  IdListTargetEvent() = default;
  template <class Ids>
  IdListTargetEvent(EntityId target, const Ids& ids) : IdListEvent(ids), Target(target) {}
  EntityId Target = 0;
  FIELDS(IdListEvent, Target)
};

}  // namespace game
