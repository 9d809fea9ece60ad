#pragma once

#include "framework/event.h"
#include "net/protocol/shared_marker.h"

namespace game {

/// A name that the server checks, and that the server's answer repeats.
struct CheckedNameEvent : EcsEvent, SharedMarker {
  std::string Text;
  FIELDS(EcsEvent, Text)
};
struct NameCheckEvent : CheckedNameEvent {};
struct NameTakenEvent : CheckedNameEvent {};
struct NameFreeEvent : CheckedNameEvent {};
struct NameRejectedEvent : CheckedNameEvent {};

}  // namespace game
