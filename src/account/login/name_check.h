#pragma once

#include "framework/event.h"
#include "net/protocol/shared_marker.h"

namespace game {

/// Base of the events about a name that the server checks. The server's answers repeat the name.
struct CheckedNameEvent : EcsEvent, SharedMarker {
  std::string Text;
  FIELDS(EcsEvent, Text)
};
struct NameCheckEvent : CheckedNameEvent {};
struct NameTakenEvent : CheckedNameEvent {};
struct NameFreeEvent : CheckedNameEvent {};
struct NameRejectedEvent : CheckedNameEvent {};

}  // namespace game
