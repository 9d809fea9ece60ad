#pragma once

#include "framework/component.h"
#include "net/protocol/shared_marker.h"

namespace game {

/// On an item that is a slot for modules.
struct SlotRewardComponent : PlainComponent, SharedMarker {
  bool IsForWeapon = false;
  FIELDS(PlainComponent, IsForWeapon)
};

}  // namespace game
