#pragma once

#include "framework/component.h"

namespace game {

/// Launches a vehicle: sets its velocity for a moment, and suspends its speed limit until it has landed.
class LaunchVelocity : public EcsComponent {
 public:
  static constexpr float HoldTime = 0.06f, SuspendTime = 0.2f, MaxDuration = 10, AfterLandDuration = 3;  // seconds

  float StartTime = 0;
  Vector3 Velocity;
  bool Active = false, Landed = false;
  float LandTime = 0;
  FIELDS(EcsComponent, StartTime, Velocity, Active, Landed, LandTime)

  void Start(const Vector3& velocity);
  void MarkLanded();
  bool IsHolding() const;
  bool IsSuspending() const;  // while true, the chassis does nothing
  bool IsExpired() const;
  float SpeedLimitFactor() const;  // 0: no speed limit, 1: the normal limit
};

}  // namespace game
