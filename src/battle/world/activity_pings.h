#pragma once

#include "framework/component.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"

namespace game {

/// On the user's entity: how often the game tells the server that the player is active.
struct ActivityPingSettings : PlainComponent, SharedMarker {
  std::int32_t IntervalSeconds = 0;
  FIELDS(PlainComponent, IntervalSeconds)
};
struct ActivityPingEvent : EcsEvent, SharedMarker {};

/// From the server: the session of the idle player will end.
struct IdleWarningEvent : EcsEvent, SharedMarker {
  std::int32_t SecondsLeft = 0;
  FIELDS(EcsEvent, SecondsLeft)
};

}  // namespace game
