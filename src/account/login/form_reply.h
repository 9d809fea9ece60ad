#pragma once

#include "framework/event.h"
#include "net/protocol/shared_marker.h"

namespace game {

/// From the server, to the user: whether the request of a form has succeeded.
struct FormReplyEvent : EcsEvent, SharedMarker {
  bool Success = false;
  FIELDS(EcsEvent, Success)
};

}  // namespace game
