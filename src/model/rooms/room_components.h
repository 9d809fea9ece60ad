#pragma once

#include "framework/group.h"
#include "net/protocol/shared_marker.h"

namespace game {

/// Connects a battle room with its members and the panels that show it.
class RoomGroupComponent : public GroupComponent {
 public:
  using GroupComponent::GroupComponent;
};

// On a member of a room, in addition to `TeamComponent`.
struct RoomMemberComponent : PlainComponent, SharedMarker {
  EntityId UserId = 0;
  FIELDS(PlainComponent, UserId)
};
struct RoomPartyComponent : PlainComponent, SharedMarker {  // the member belongs to a party
  EntityId PartyId = 0;
  FIELDS(PlainComponent, PartyId)
};

/// The hull and weapon that the member drives, as items of the market.
struct ItemPairComponent : PlainComponent, SharedMarker {
  EntityId First = 0, Second = 0;
  FIELDS(PlainComponent, First, Second)
};

}  // namespace game
