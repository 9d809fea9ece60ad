#pragma once

#include "framework/component.h"
#include "net/protocol/shared_marker.h"

namespace game {

/// On a weapon: every shot pushes its vehicle back.
struct RecoilComponent : PlainComponent, SharedMarker {
  float Impulse = 0;  // in units of 50,000 N for one physics step
  FIELDS(PlainComponent, Impulse)
};

}  // namespace game
