#pragma once

#include "framework/component.h"
#include "net/protocol/shared_marker.h"

namespace game {

/// On a weapon with a sight that the player can look through. Angles are in degrees, times in seconds.
struct SightSettings : PlainComponent, SharedMarker {
  float EnterDuration = 0.4f;                // time that the camera needs to reach the gun
  float FovBlendStart = 0.4f;                // time after which the camera zooms in for one second
  float SightFovFrom = 45, SightFovTo = 15;  // fields of view before and after zooming in
  float YawLimit = 0, YawLimitApplied = 0;   // how far the player can look to the side
  float ExitFovRate = 120, ExitFov = 45;     // zooms out by this many degrees/s, up to this field of view
  FIELDS(PlainComponent, EnterDuration, FovBlendStart, SightFovFrom, SightFovTo, YawLimit, YawLimitApplied, ExitFovRate,
         ExitFov)
  void Mend();
};
struct SightState : PlainComponent {
  float Elapsed = 0;     // seconds since the sight was raised
  Vector3 AimDirection;  // in world space
  float YawOffset = 0, PitchOffset = 0;
  FIELDS(PlainComponent, Elapsed, AimDirection, YawOffset, PitchOffset)
};

// The state of the sight. A weapon with a lowered sight has none of these markers.
struct SightEnteringMarker : PlainComponent {};
struct SightHoldingMarker : PlainComponent {};
struct SightLeavingMarker : PlainComponent {};

}  // namespace game
