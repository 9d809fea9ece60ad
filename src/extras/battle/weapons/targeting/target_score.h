#pragma once

#include "framework/component.h"
#include "net/protocol/shared_marker.h"

namespace game {

/// On a weapon that prefers targets near its aim and near the weapon.
struct TargetScoreWeights : PlainComponent, SharedMarker {
  float Angle = 0;     // points deducted at the edge of the weapon's cone
  float Distance = 0;  // points deducted at the weapon's full range
  FIELDS(PlainComponent, Angle, Distance)
};

}  // namespace game
