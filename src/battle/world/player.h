#pragma once

#include "framework/component.h"
#include "net/protocol/shared_marker.h"

namespace game {

// On players.

struct NameComponent : PlainComponent, SharedMarker {
  std::string Name;
  FIELDS(PlainComponent, Name)
};
struct LocalPlayerComponent : PlainComponent, SharedMarker {};  // the person at this machine

}  // namespace game
