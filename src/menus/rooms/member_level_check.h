#pragma once

#include "framework/component.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"

namespace game {

/// Asks a member whether the member's level is high enough for the room, or asks the room about all members.
struct MemberCheckEvent : EcsEvent {
  bool Answer = false;
  FIELDS(EcsEvent, Answer)
};
struct RequiredLevelComponent : PlainComponent, SharedMarker {  // on a room
  std::int32_t Level = 0;
  FIELDS(PlainComponent, Level)
};

}  // namespace game
