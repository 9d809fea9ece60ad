#pragma once

#include "framework/component.h"

namespace game {

struct ImpactFlags : PlainComponent {
  bool NoSpinOnly = false;  // hits push the vehicle in the air too
  FIELDS(PlainComponent, NoSpinOnly)
};

}  // namespace game
