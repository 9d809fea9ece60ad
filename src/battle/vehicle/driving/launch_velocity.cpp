/*
 * Keeps the timing of a launch and applies its velocity. `Start` sets the clock, and in each fixed
 * step the system either removes an expired launch or, during the short hold time, overwrites the
 * velocity of the body. After that, physics moves the vehicle alone. `MarkLanded` starts a second
 * clock, from which `SpeedLimitFactor` brings the speed limit back.
 */
#include "battle/vehicle/driving/launch_velocity.h"

#include "battle/vehicle/body/vehicle_body.h"
#include "framework/system.h"

namespace game {

void LaunchVelocity::Start(const Vector3& velocity) {
  StartTime = Time::TimeSinceLevelLoad();
  Velocity = velocity;
  Active = true;
  Landed = false;
  LandTime = 0;
  NotifyChanged();
}

void LaunchVelocity::MarkLanded() {
  // Only the first landing counts. Otherwise each bounce would restart the return of the speed
  // limit and delay the end of the launch.
  if (Landed) return;
  Landed = true;
  LandTime = Time::TimeSinceLevelLoad();
}

bool LaunchVelocity::IsHolding() const { return Active && Time::TimeSinceLevelLoad() - StartTime < HoldTime; }
bool LaunchVelocity::IsSuspending() const { return Active && Time::TimeSinceLevelLoad() - StartTime < SuspendTime; }
bool LaunchVelocity::IsExpired() const {
  float now = Time::TimeSinceLevelLoad();
  return !Active || now - StartTime > MaxDuration || (Landed && now - LandTime > AfterLandDuration);
}

float LaunchVelocity::SpeedLimitFactor() const {
  if (IsSuspending() || !Landed) return 0;
  // The limit is back after 80% of the time after landing, 2.4 of 3 seconds. After 1.2 seconds the
  // share is 0.5 and the factor 0.25, so the limit returns gently at first.
  float share = (Time::TimeSinceLevelLoad() - LandTime) / (AfterLandDuration * 0.8f);
  if (share < 0) return 0;
  share = std::min(share, 1.0f);
  return share * share;
}

namespace {

/// Sets the velocity of launched vehicles, and ends their launch.
class LaunchVelocitySystem : public EntityLookup {
 public:
  struct LaunchedNode : Node {
    Has<LaunchVelocity> Launch;
    Has<RigidbodyComponent> Body;
  };
  LaunchVelocitySystem() { On<&LaunchVelocitySystem::ApplyLaunchVelocity>(); }

  void ApplyLaunchVelocity(FixedUpdateEvent&, LaunchedNode& vehicle) {
    // A launch that was never started counts as expired, so `Start` has to be called before the
    // next fixed step sees the component.
    if (vehicle.Launch->IsExpired()) {
      vehicle.Entity->RemoveComponentOf<LaunchVelocity>();
    } else if (vehicle.Launch->IsHolding() && vehicle.Body->Rigidbody) {
      vehicle.Body->Rigidbody->SetVelocity(vehicle.Launch->Velocity);
    }
  }
};

}  // namespace

INSTALL("BattleInstaller.RegisterCoreSystems", 500, LaunchVelocitySystem);

}  // namespace game
