#pragma once

#include "framework/component.h"
#include "net/protocol/shared_marker.h"

namespace game {

/// The weapon has a sight to look through. Angles in degrees, times in seconds.
struct SightSettings : PlainComponent, SharedMarker {
  float EnterDuration = 0.4f;                // of the camera's way to the gun
  float FovBlendStart = 0.4f;                // when it starts to zoom in, for one second
  float SightFovFrom = 45, SightFovTo = 15;  // fields of view
  float YawLimit = 0, YawLimitApplied = 0;   // of looking aside
  float ExitFovRate = 120, ExitFov = 45;     // zooms out so fast, up to here
  FIELDS(PlainComponent, EnterDuration, FovBlendStart, SightFovFrom, SightFovTo, YawLimit, YawLimitApplied, ExitFovRate,
         ExitFov)
  void Mend();
};
struct SightState : PlainComponent {
  float Elapsed = 0;     // since the sight came up
  Vector3 AimDirection;  // in the world
  float YawOffset = 0, PitchOffset = 0;
  FIELDS(PlainComponent, Elapsed, AimDirection, YawOffset, PitchOffset)
};

// What the sight is doing; none while it is down.
struct SightEnteringMarker : PlainComponent {};
struct SightHoldingMarker : PlainComponent {};
struct SightLeavingMarker : PlainComponent {};

}  // namespace game
