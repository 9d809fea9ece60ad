#pragma once

#include "framework/component.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"

namespace game {

/// On a party: number of members, at most 4. After a change, the server sends a `CountLimitEvent` to the party.
struct CountLimitComponent : PlainComponent, SharedMarker {
  int Count = 0;
  FIELDS(PlainComponent, Count)
};
struct CountLimitEvent : EcsEvent, SharedMarker {};
struct LimitLockEvent : EcsEvent, SharedMarker {};  // to the party: disables the labels that invite players
struct LimitUnlockEvent : EcsEvent, SharedMarker {};

/// Shows a place for one more member while the room has a free place.
class LimitSlotView : public Behaviour, public IComponent {
 public:
  Ref<GameObject> Slot;
  Ref<GameObject> Request;  // optional; visible until all players who were asked to join have answered
  FIELDS(Behaviour, Slot, Request)
};
struct LimitRequestMarker : PlainComponent, SharedMarker {};  // on a player who was asked to join
struct LimitExtraMarker : PlainComponent, SharedMarker {};  // on a member whose row shows `LocalizedStateLabel::Extra`

}  // namespace game
