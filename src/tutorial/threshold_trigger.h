#pragma once

#include "framework/component.h"
#include "net/protocol/shared_marker.h"

namespace game {

/// Starts the steps of tutorials that nothing else activates, if the value has passed the threshold.
struct ThresholdComponent : PlainComponent, SharedMarker {
  float Threshold = 0, Value = 0;
  FIELDS(PlainComponent, Threshold, Value)
};

}  // namespace game
