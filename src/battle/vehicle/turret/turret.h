#pragma once

#include "framework/component.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"

namespace game {

/// How a turret turns; on the weapon's entity. Angles in degrees, clockwise seen from above.
struct TurretState : PlainComponent {
  bool Locked = false;         // follows only the stabiliser
  float InputAxis = 0;         // of the keys, -1 to 1
  bool CentreRequest = false;  // the centre key is held
  float EffectiveAxis = 0;     // -1, 0 or 1 after each step
  bool AutoCentre = false;     // turns back to 0 degrees
  float LastSentAxis = 0;
  float LastStep = 0;          // how far the last step turned it
  float Angle = 0;             // from 0 on, below 360
  float AngularSpeed = 0;      // degrees/s, never negative
  float PendingAimOffset = 0;  // what the mouse still wants, -180 to 180
  float PitchInput = 0;        // of the mouse, for the camera
  std::int32_t KeyAxis = 0;    // of the gun's elevation: 1 is up
  double LastSendTime = 0;
  float SecondaryAimInput = 0;  // of the mouse, for the gun's elevation
  bool HoldAim = false;         // mouse offsets wait
  FIELDS(PlainComponent, Locked, InputAxis, CentreRequest, EffectiveAxis, AutoCentre, LastSentAxis, LastStep, Angle,
         AngularSpeed, PendingAimOffset, PitchInput, KeyAxis, LastSendTime, SecondaryAimInput, HoldAim)
  float AngleElsewhere = 0;  // where the others see it, who know the axis only
  float SpeedElsewhere = 0;

  void NoteTold(bool isAngleKnown);  // the others hear of its axis, and of its angle
};

struct TurretConfigComponent : PlainComponent, SharedMarker {
  float MaxSpeed = 0;      // degrees/s
  float Acceleration = 0;  // degrees/s²
  FIELDS(PlainComponent, MaxSpeed, Acceleration)

  void Mend();  // as those of the chassis
};

/// Keeps the turret's direction in the world while the hull turns below it.
struct TurretStabiliserComponent : PlainComponent {
  float SpeedFactor = 1;  // of the turret's speed and acceleration
  float Strength = 0;
  Vector3 Forward, Up;      // of the turret in the world when last looked at
  float Compensation = 0;   // degrees of the hull's turn to take back in this step
  float MinimumFactor = 1;  // of the speed at full strength
  bool IsActive = false;
  FIELDS(PlainComponent, SpeedFactor, Strength, Forward, Up, Compensation, MinimumFactor, IsActive)
};

/// On weapons that stay on their target.
struct StabiliserSettings : PlainComponent, SharedMarker {
  float Strength = 0;       // 0 to 1
  float MinimumFactor = 1;  // of the turret's speed at full strength
  FIELDS(PlainComponent, Strength, MinimumFactor)
};

/// On the entity of the player's options.
struct MouseAimSettingsComponent : PlainComponent {
  bool MouseAimEnabled = true;
  bool Invert = false;          // up is down
  bool MouseAimActive = false;  // the mouse was used last, not the keys
  float Sensitivity = 1;
  FIELDS(PlainComponent, MouseAimEnabled, Invert, MouseAimActive, Sensitivity)
};
/// Beside it: the mouse aims only while a key is held.
struct MouseAimByKeyComponent : PlainComponent {};

struct TurretControlChangedEvent : EcsEvent {};

// Around every step of a turret, to the weapon.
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
  static float Wrap360(float angle);  // from 0 on, below 360; 0 for what is not finite
  static float Wrap180(float angle);  // from -180 on, below 180
};

}  // namespace game
