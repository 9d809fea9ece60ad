#pragma once

#include "framework/event.h"
#include "net/protocol/shared_marker.h"

namespace game {

/// From the server, on the user: whether it has done what a form asked for.
struct FormReplyEvent : EcsEvent, SharedMarker {
  bool Success = false;
  FIELDS(EcsEvent, Success)
};

}  // namespace game
