#pragma once

#include "framework/component.h"
#include "net/protocol/shared_marker.h"

namespace game {

/// On a weapon that prefers targets near its aim and near itself.
struct TargetScoreWeights : PlainComponent, SharedMarker {
  float Angle = 0;     // what the edge of the weapon's cone costs
  float Distance = 0;  // what its full range costs
  FIELDS(PlainComponent, Angle, Distance)
};

}  // namespace game
