#pragma once

#include "framework/component.h"
#include "net/protocol/shared_marker.h"

namespace game {

struct ImpactFlags : PlainComponent, SharedMarker {
  bool NoSpinOnly = false;  // hits push the vehicle in the air too
  FIELDS(PlainComponent, NoSpinOnly)
};

}  // namespace game
