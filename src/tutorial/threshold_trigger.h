#pragma once

#include "framework/component.h"
#include "net/protocol/shared_marker.h"

namespace game {

/// Activates all manual triggers of tutorials if the value is above the threshold.
struct ThresholdComponent : PlainComponent, SharedMarker {
  float Threshold = 0, Value = 0;
  FIELDS(PlainComponent, Threshold, Value)
  bool IsExceeded() const { return Value > Threshold; }
};

}  // namespace game
