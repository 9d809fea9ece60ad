#pragma once

#include "framework/component.h"
#include "net/protocol/shared_marker.h"

namespace game {

/// The engine's load, 0 to 1. Rises while the driver gives input, and is 0 without input.
struct SpeedRampComponent : PlainComponent {
  float Base = 0;  // limit while driving forwards or backwards
  float Current = 0;
  float Timer = 0;      // seconds for which `RampModeComponent::Requested` has differed from `Active`
  bool Active = false;  // the raised limit applies
  FIELDS(PlainComponent, Base, Current, Timer, Active)
};
struct SpeedRampConfigComponent : PlainComponent, SharedMarker {
  float RaisedLimit = 0, TurnLimit = 0, SwitchDelay = 0;  // the delay is in seconds
  FIELDS(PlainComponent, RaisedLimit, TurnLimit, SwitchDelay)
};
struct SpeedRampBaseComponent : PlainComponent, SharedMarker {
  float Normal = 0, Ghost = 0;
  FIELDS(PlainComponent, Normal, Ghost)
};
struct RampModeComponent : PlainComponent, SharedMarker {
  bool Requested = false;
  FIELDS(PlainComponent, Requested)
};
struct SpeedRampScaleComponent : PlainComponent, SharedMarker {
  float MoveScale = 0, TurnScale = 0, ForwardGain = 0;
  FIELDS(PlainComponent, MoveScale, TurnScale, ForwardGain)
};
struct SpeedRampGainComponent : PlainComponent, SharedMarker {
  float BackwardGain = 0, PositiveTurnGain = 0, NegativeTurnGain = 0;
  FIELDS(PlainComponent, BackwardGain, PositiveTurnGain, NegativeTurnGain)
};

}  // namespace game
