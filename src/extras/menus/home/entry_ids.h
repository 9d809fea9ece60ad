#pragma once

#include "framework/entity.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"

namespace game {

struct EntryEventSendEntityIdEvent : EcsEvent {};  // sent by a button to its entity

/// To the user, and forwarded to the server: the id of the entity whose button the player has clicked.
struct EntityIdEvent : EcsEvent, SharedMarker {
  game::EntityId EntityId = 0;
  FIELDS(EcsEvent, EntityId)
};

}  // namespace game
