#pragma once

#include "framework/component.h"
#include "net/protocol/shared_marker.h"

namespace game {

/// How hard the engine works, 0 to 1: climbs while the driver gives input and drops at once when it ends.
struct SpeedRampComponent : PlainComponent {
  float Base = 0;  // limit for move input
  float Current = 0;
  float Timer = 0;      // seconds since another mode was asked for
  bool Active = false;  // the raised limit holds
  FIELDS(PlainComponent, Base, Current, Timer, Active)
};
struct SpeedRampConfigComponent : PlainComponent, SharedMarker {
  float RaisedLimit = 0, TurnLimit = 0, SwitchDelay = 0;  // seconds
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
