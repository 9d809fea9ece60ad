#pragma once

#include "framework/component.h"
#include "net/protocol/shared_marker.h"

namespace game {

// From the server, on the entity of a new object: the progress of the effect around it, as a value and its total.
struct ProgressValueComponent : PlainComponent, SharedMarker {
  float Value = 0;
  FIELDS(PlainComponent, Value)
};
struct ProgressTotalComponent : PlainComponent, SharedMarker {
  float Total = 0;
  FIELDS(PlainComponent, Total)
};
struct RemainingTotalComponent : ProgressTotalComponent {};  // the effect shrinks as the value grows
struct ElapsedTotalComponent : ProgressTotalComponent {};    // the effect grows with the value

struct AppearEffectReady : PlainComponent {};

}  // namespace game
