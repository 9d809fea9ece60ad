#pragma once

#include "framework/component.h"
#include "net/protocol/shared_marker.h"

namespace game {

struct ImpactFlags : PlainComponent, SharedMarker {
  bool NoSpinOnly = false;  // hits also move the vehicle while it is in the air
  FIELDS(PlainComponent, NoSpinOnly)
};

}  // namespace game
