#pragma once

#include "framework/component.h"
#include "net/protocol/shared_marker.h"

namespace game {

/// On any entity: whether the user is neither in a room nor searching for a battle.
struct MenuIdleFlag : PlainComponent, SharedMarker {
  bool IsIdle = false;
  FIELDS(PlainComponent, IsIdle)
};

}  // namespace game
