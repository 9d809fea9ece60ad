/*
 * Compares the axes of the turret object when a turret step begins with those sampled after the
 * previous step, and turns the difference into a compensation and a speed factor. The order of
 * events matters: TurretSteppedEvent has to sample after the turret has turned, or the turret's
 * own movement would be counted as a turn of the hull.
 */
#include "battle/vehicle/sync/movement.h"
#include "battle/vehicle/turret/turret.h"
#include "battle/weapons/targeting/current_target.h"
#include "framework/system.h"
#include "model/groups.h"
#include "model/vehicle/model_objects.h"
#include "services/math/mend_number.h"

namespace game {

REGISTER(StabiliserSettings);

namespace {

/// Calculates how far the hull has turned a turret that should keep its direction.
class TurretStabiliserSystem : public EntityLookup {
 public:
  struct StabiliserNode : Node {
    Has<TurretStabiliserComponent> Stabiliser;
    Has<TurretState> Turret;
    Has<TurretConfigComponent> Config;
    Has<SceneObjectComponent> Object;
  };
  struct SettingsNode : Node {
    Has<StabiliserSettings> Settings;
  };
  struct TargetNode : Node {
    Has<CurrentTarget> Target;
  };
  struct ModeNode : Node {
    Has<MouseAimSettingsComponent> Mouse;
  };
  struct VehicleNode : Node {
    Has<MovementRevisionComponent> Revision;
  };
  TurretStabiliserSystem() {
    On<&TurretStabiliserSystem::SampleTurretAxes>();
    On<&TurretStabiliserSystem::SampleReturnedTurret>();
    On<&TurretStabiliserSystem::UpdateStabiliser>();
  }

  void SampleTurretAxes(TurretSteppedEvent&, StabiliserNode& weapon) { Sample(weapon); }
  /// Ignores the turn of a vehicle that was moved to another place.
  void SampleReturnedTurret(MovementSnappedEvent&, VehicleNode&,
                            Each<Joined<VehicleGroupComponent, StabiliserNode>> weapon) {
    Sample(*weapon);
  }

  void UpdateStabiliser(TurretStepEvent& event, StabiliserNode& weapon, Self<Optional<SettingsNode>> settings,
                        Self<Optional<TargetNode>> target, All<Optional<ModeNode>> mode) {
    TurretStabiliserComponent& stabiliser = *weapon.Stabiliser;
    stabiliser.Strength = settings ? settings->Settings->Strength : 0;
    stabiliser.MinimumFactor = settings ? settings->Settings->MinimumFactor : 1;
    MendNumber("the stabiliser's Strength", stabiliser.Strength, 0, 1, 0);
    MendNumber("the stabiliser's MinimumFactor", stabiliser.MinimumFactor, 0, 1, 1);
    stabiliser.IsActive = target && stabiliser.Strength > 0;
    // Copied before Sample overwrites them: these are the axes from the last sample.
    Vector3 forward = stabiliser.Forward, up = stabiliser.Up;
    stabiliser.SpeedFactor = 1;
    stabiliser.Compensation = 0;
    Sample(weapon);
    bool followsMouse = mode && mode->Mouse->MouseAimActive;
    // Leaves only after sampling, so that the turn seen in this step is not carried into a later
    // one.
    if (!target && !followsMouse) return;
    float yaw = SignedYawChange(stabiliser.Forward, forward, up, stabiliser.Up);
    float most = weapon.Config->Acceleration * event.DeltaTime;
    // The turret can only make up for so much in one step. With an Acceleration of 120 and a
    // DeltaTime of 0.02 the limit is 2.4 degrees, so a yaw of 4 becomes 2.4.
    stabiliser.Compensation = Mathf::Clamp(yaw, -most, most);
    if (!stabiliser.IsActive) return;
    // With Strength 0.75, MinimumFactor 0.5 and a compensation of 2.4, rest is 0.25: the pending
    // aim offset falls by 0.6, SpeedFactor becomes 0.5 * 0.25 + 0.5 = 0.625, and the compensation
    // ends at 1.8. At full strength the offset is unchanged and SpeedFactor equals MinimumFactor.
    float rest = 1 - stabiliser.Strength;
    if (followsMouse) weapon.Turret->PendingAimOffset -= rest * stabiliser.Compensation;
    stabiliser.SpeedFactor = (1 - stabiliser.MinimumFactor) * rest + stabiliser.MinimumFactor;
    stabiliser.Compensation *= stabiliser.Strength;
  }

 private:
  static void Sample(StabiliserNode& weapon) {
    Ref<Transform> object = weapon.Object->GameObject->GetTransform();
    weapon.Stabiliser->Forward = object->Forward();
    weapon.Stabiliser->Up = object->Up();
  }

  /// Returns the degrees between two directions, without the tilt between their up vectors.
  static float SignedYawChange(const Vector3& newForward, const Vector3& oldForward, const Vector3& oldUp,
                               const Vector3& newUp) {
    if (newForward == oldForward && newUp == oldUp) return 0;
    Vector3 turned = Quaternion::FromToRotation(newUp, oldUp) * newForward;
    float angle = Vector3::Angle(turned, oldForward);
    // Angle has no sign, so the cross product supplies it: with up along y, a turn from +z towards
    // +x is positive.
    return Vector3::Dot(Vector3::Cross(turned, newUp), oldForward) >= 0 ? angle : -angle;
  }
};

}  // namespace

INSTALL("BattleInstaller.RegisterCoreSystems", 500, TurretStabiliserSystem);

}  // namespace game
