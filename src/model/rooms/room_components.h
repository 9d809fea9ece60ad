#pragma once

#include "framework/group.h"
#include "net/protocol/shared_marker.h"

namespace game {

/// Joins a battle room, its members, and the panels that show it.
class RoomGroupComponent : public GroupComponent {
 public:
  using GroupComponent::GroupComponent;
};

// On a member of a room, beside his `TeamComponent`.
struct RoomMemberComponent : PlainComponent, SharedMarker {
  EntityId UserId = 0;
  FIELDS(PlainComponent, UserId)
};
struct RoomPartyComponent : PlainComponent, SharedMarker {  // he has come with others
  EntityId PartyId = 0;
  FIELDS(PlainComponent, PartyId)
};

/// The hull and the weapon that he drives, as items of the market.
struct ItemPairComponent : PlainComponent, SharedMarker {
  EntityId First = 0, Second = 0;
  FIELDS(PlainComponent, First, Second)
};

}  // namespace game
