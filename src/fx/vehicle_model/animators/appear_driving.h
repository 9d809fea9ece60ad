#pragma once

#include "framework/component.h"
#include "net/protocol/shared_marker.h"

namespace game {

// From the server: how far the effect around an object that appears has come: a value and its total, on the object's
// entity.
struct ProgressValueComponent : PlainComponent, SharedMarker {
  float Value = 0;
  FIELDS(PlainComponent, Value)
};
struct ProgressTotalComponent : PlainComponent, SharedMarker {
  float Total = 0;
  FIELDS(PlainComponent, Total)
};
struct RemainingTotalComponent : ProgressTotalComponent {};  // the effect shrinks as the value grows
struct ElapsedTotalComponent : ProgressTotalComponent {};    // it grows with the value

struct AppearEffectReady : PlainComponent {};

}  // namespace game
