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

struct ActiveOptionComponent : PlainComponent, SharedMarker {};  // the member is ready
struct SlotRefreshRequestEvent : EcsEvent {};                    // from a button
struct SlotRefreshForwardEvent : EcsEvent, SharedMarker {};      // to the server, on the user

// From the server, on a member of the party.
struct SlotSecondEvent : EcsEvent, SharedMarker {};

struct SlotThirdEvent : EcsEvent, SharedMarker {};
struct SlotStateEvent : EcsEvent, SharedMarker {};

}  // namespace game
