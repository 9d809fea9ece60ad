#pragma once

#include "framework/component.h"
#include "framework/entity.h"
#include "net/protocol/shared_marker.h"

namespace game {

/// On the user: who has asked him into a room, and waits for his answer.
struct PendingRoomInvites : PlainComponent {
  OrderedSet<EntityId> Askers;
};

/// On any entity: is kept true while the user neither is in a room nor looks for a battle.
struct MenuIdleFlag : PlainComponent, SharedMarker {
  bool IsIdle = false;
  FIELDS(PlainComponent, IsIdle)
};

}  // namespace game
