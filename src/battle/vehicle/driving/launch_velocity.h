#pragma once

#include "framework/component.h"

namespace game {

/// Throws a vehicle: holds a velocity for a moment and relaxes its speed limit until it has landed.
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
  bool IsSuspending() const;  // the chassis does nothing
  bool IsExpired() const;
  float SpeedLimitFactor() const;  // 0: no limit, 1: the full one
};

}  // namespace game
