#pragma once

#include "framework/entity.h"
#include "net/protocol/shared_marker.h"

namespace game {

/// On the user: the players whom the user has blocked.
struct BlockListComponent : PlainComponent, SharedMarker {
  OrderedSet<EntityId> Ids;
  FIELDS(PlainComponent, Ids)
};

struct SilencedMarker : PlainComponent, SharedMarker {};  // on a player who is not allowed to chat

}  // namespace game
