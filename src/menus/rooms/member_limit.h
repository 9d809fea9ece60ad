#pragma once

#include "framework/component.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"

namespace game {

/// How many there are of something that four are allowed of. Whoever changes it sends `CountLimitEvent` to its entity.
struct CountLimitComponent : PlainComponent, SharedMarker {
  int Count = 0;
  FIELDS(PlainComponent, Count)
};
struct CountLimitEvent : EcsEvent, SharedMarker {};
struct LimitLockEvent : EcsEvent, SharedMarker {};  // to the same: a request is under way
struct LimitUnlockEvent : EcsEvent, SharedMarker {};

/// A place for one more member of the room, as long as there is one.
class LimitSlotView : public Behaviour, public IComponent {
 public:
  Ref<GameObject> Slot;
  FIELDS(Behaviour, Slot)
};
struct LimitRequestMarker : PlainComponent, SharedMarker {};  // on somebody who was asked to join
struct LimitExtraMarker : PlainComponent, SharedMarker {};    // on a member: his label has something to add

}  // namespace game
