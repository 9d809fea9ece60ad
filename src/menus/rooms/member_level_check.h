#pragma once

#include "framework/component.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"

namespace game {

/// Asked of a room: whether every member has the level that it demands. Asked of a member: whether he has.
struct MemberCheckEvent : EcsEvent {
  bool Answer = false;
  FIELDS(EcsEvent, Answer)
};
struct RequiredLevelComponent : PlainComponent, SharedMarker {  // on a room
  std::int32_t Level = 0;
  FIELDS(PlainComponent, Level)
};

}  // namespace game
