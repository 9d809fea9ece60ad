#pragma once

#include "framework/entity.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"

namespace game {

/// Ids of the notices that wait for the player.
struct NoticeListComponent : PlainComponent, SharedMarker {
  std::vector<EntityId> Entries;
  FIELDS(PlainComponent, Entries)
};

struct NoticeListEvent : EcsEvent, SharedMarker {
  std::vector<EntityId> Entries;
  FIELDS(EcsEvent, Entries)
};

struct ActiveOptionComponent : PlainComponent, SharedMarker {};  // on a member of the party who is ready
struct SlotRefreshRequestEvent : EcsEvent {};                    // the player has clicked "Ready"
struct SlotRefreshForwardEvent : EcsEvent, SharedMarker {};      // to the server, on the user: the player is ready

// From the server, on a member of the party:
struct SlotSecondEvent : EcsEvent, SharedMarker {};  // shows the caption "Ready"

struct SlotThirdEvent : EcsEvent, SharedMarker {};  // shows the caption "In battle"
struct SlotStateEvent : EcsEvent, SharedMarker {};  // shows whether the member is ready

}  // namespace game
