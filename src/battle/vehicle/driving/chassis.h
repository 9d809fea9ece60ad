#pragma once

#include "framework/component.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"

namespace game {

/// The driver's current input. Axes range from -1 to 1: forward and clockwise are positive.
struct ChassisComponent : PlainComponent {
  float MoveAxis = 0, TurnAxis = 0;                    // input of the driver, a player or a bot
  float EffectiveMoveAxis = 0, EffectiveTurnAxis = 0;  // input that is applied: 0 without a ControlEnabledComponent
  float SpringCoefficient = 0;                         // N/m, for each suspension ray
  FIELDS(PlainComponent, MoveAxis, TurnAxis, EffectiveMoveAxis, EffectiveTurnAxis, SpringCoefficient)
};

/// To the vehicle: its driver's axes have changed.
struct ChassisControlChangedEvent : EcsEvent {};

// Configuration from the server. `Mend` replaces unusable numbers with defaults.

struct ChassisConfigComponent : PlainComponent, SharedMarker {
  bool InvertTurnInReverse = false;
  float TrackWidth = 0;  // all lengths are in metres
  std::int32_t RaysPerTrack = 0;
  float MaxRayLength = 0;
  float RestLength = 0;  // length of a ray while the vehicle rests on level ground
  FIELDS(PlainComponent, InvertTurnInReverse, TrackWidth, RaysPerTrack, MaxRayLength, RestLength)

  void Mend();
};
struct SpeedConfigComponent : PlainComponent, SharedMarker {
  float MaxSpeed = 0;      // m/s
  float MaxTurnSpeed = 0;  // degrees/s
  float Acceleration = 0;  // m/s²
  FIELDS(PlainComponent, MaxSpeed, MaxTurnSpeed, Acceleration)

  void Mend();
};
struct HandlingConfigComponent : PlainComponent, SharedMarker {
  float BrakeAcceleration = 0;        // m/s²
  float SideGrip = 0;                 // m/s²: how fast sideways sliding ends
  float TurnAcceleration = 0;         // degrees/s²
  float CounterTurnAcceleration = 0;  // degrees/s², against the current rotation
  FIELDS(PlainComponent, BrakeAcceleration, SideGrip, TurnAcceleration, CounterTurnAcceleration)

  void Mend();
};
struct ChassisMassComponent : PlainComponent, SharedMarker {
  float Mass = 0;  // kg
  FIELDS(PlainComponent, Mass)

  void Mend();
};
struct SuspensionDampingComponent : PlainComponent, SharedMarker {
  float Damping = 0;  // N·s/m, for each suspension ray
  FIELDS(PlainComponent, Damping)

  void Mend();
};
struct RayCastRateComponent : PlainComponent, SharedMarker {
  bool Frequent = false;
  FIELDS(PlainComponent, Frequent)
};

/// On the entity of the player's options.
struct SteeringOptionComponent : PlainComponent {
  bool InvertTurnInReverse = false;
  FIELDS(PlainComponent, InvertTurnInReverse)
};

// Values that the chassis calculates from its configuration.

/// The current speed limits. They approach those of SpeedConfigComponent gradually.
struct SpeedLimitComponent : PlainComponent {
  float MaxSpeed = 0;      // m/s
  float MaxTurnSpeed = 0;  // degrees/s
  FIELDS(PlainComponent, MaxSpeed, MaxTurnSpeed)
};

/// Moves a value towards a target. The rates are changes per second.
struct LimitStepper {
  float Target = 0, RiseRate = 0, FallRate = 0, Current = 0;

  LimitStepper(float rise, float fall, float target, float current)
      : Target(target), RiseRate(rise), FallRate(fall), Current(current) {}
  void Reset(float value) { Current = Target = value; }
  float Step(float seconds);
};
struct SpeedLimitSteppersComponent : PlainComponent {
  LimitStepper Speed{1, 10, 0, 0};
  LimitStepper Turn{17.188734f, 10, 0, 0};  // rises by 0.3 radians/s²
};

}  // namespace game
