#pragma once

#include "framework/component.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"

namespace game {

/// On the weapon: the state of its turret. Angles are in degrees, clockwise when seen from above.
struct TurretState : PlainComponent {
  bool Locked = false;         // keeps its direction in the world while the hull turns
  float InputAxis = 0;         // input from the keys or the server, -1 to 1
  bool CentreRequest = false;  // the centre key is held
  float EffectiveAxis = 0;     // direction of the last step: -1, 0 or 1
  bool AutoCentre = false;     // the turret is turning back to 0 degrees
  float LastSentAxis = 0;
  float LastStep = 0;          // degrees that the turret turned in the last step
  float Angle = 0;             // at least 0, below 360
  float AngularSpeed = 0;      // degrees/s, never negative
  float PendingAimOffset = 0;  // degrees left to turn after mouse movements, -180 to 180
  float PitchInput = 0;        // from the mouse, for the camera
  std::int32_t KeyAxis = 0;    // keys for the gun's elevation: 1 is up, -1 is down
  double LastSendTime = 0;
  float SecondaryAimInput = 0;  // from the mouse, for the gun's elevation
  bool HoldAim = false;         // the turret waits, and mouse movements add to PendingAimOffset
  FIELDS(PlainComponent, Locked, InputAxis, CentreRequest, EffectiveAxis, AutoCentre, LastSentAxis, LastStep, Angle,
         AngularSpeed, PendingAimOffset, PitchInput, KeyAxis, LastSendTime, SecondaryAimInput, HoldAim)
  float AngleElsewhere = 0;  // estimated angle on other clients, which calculate it from the axis
  float SpeedElsewhere = 0;

  // Called after the axis was sent; `isAngleKnown` is true if the angle was sent, too.
  void NoteTold(bool isAngleKnown);
};

struct TurretConfigComponent : PlainComponent, SharedMarker {
  float MaxSpeed = 0;      // degrees/s
  float Acceleration = 0;  // degrees/s²
  FIELDS(PlainComponent, MaxSpeed, Acceleration)

  void Mend();  // replaces unusable numbers with defaults
};

/// Helps the turret to keep its direction in the world while the hull turns.
struct TurretStabiliserComponent : PlainComponent {
  float SpeedFactor = 1;  // applies to the turret's speed and acceleration
  float Strength = 0;
  Vector3 Forward, Up;      // directions of the turret in world space, in the last step
  float Compensation = 0;   // degrees to turn back in this step, because the hull has turned
  float MinimumFactor = 1;  // SpeedFactor at full strength
  bool IsActive = false;
  FIELDS(PlainComponent, SpeedFactor, Strength, Forward, Up, Compensation, MinimumFactor, IsActive)
};

/// On weapons that turn against their hull to stay on their current target.
struct StabiliserSettings : PlainComponent, SharedMarker {
  float Strength = 0;       // 0 to 1
  float MinimumFactor = 1;  // share of the turret's speed that is left at full strength
  FIELDS(PlainComponent, Strength, MinimumFactor)
};

/// On the entity of the player's options.
struct MouseAimSettingsComponent : PlainComponent {
  bool MouseAimEnabled = true;
  bool Invert = false;          // moving the mouse up aims down
  bool MouseAimActive = false;  // the player used the mouse last, not the keys
  float Sensitivity = 1;
  FIELDS(PlainComponent, MouseAimEnabled, Invert, MouseAimActive, Sensitivity)
};
/// On the entity of the player's options: the mouse aims only while a key is held.
struct MouseAimByKeyComponent : PlainComponent {};

struct TurretControlChangedEvent : EcsEvent {};

// To the weapon, for each step of the player's own turret: the first event before the step, the others after the step.
struct TurretStepEvent : EcsEvent {
  float DeltaTime = 0;
  FIELDS(EcsEvent, DeltaTime)
};
struct TurretSteppedEvent : EcsEvent {
  float DeltaTime = 0;
  FIELDS(EcsEvent, DeltaTime)
};
struct TurretMovedEvent : EcsEvent {
  float DeltaTime = 0;
  FIELDS(EcsEvent, DeltaTime)
};

struct TurretControl {
  static bool IsRotating(const TurretState& state) { return state.EffectiveAxis != 0; }
};
struct TurretMath {
  static float Wrap360(float angle);  // at least 0, below 360; 0 if the angle is not finite
  static float Wrap180(float angle);  // at least -180, below 180
};

}  // namespace game
