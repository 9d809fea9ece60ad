/*
 * Moves the camera into the gun's sight and back, driven by phase markers on the weapon. When the
 * entering marker appears, the camera's pose is stored relative to the gun; late-frame handlers
 * then blend towards the barrel, hold the view there and widen it on leaving. The SightSavedPose
 * on the camera links these steps: the handlers that move the camera need it, and its removal ends
 * the sight. Leaving finishes by removing its own marker, and that removal triggers the return to
 * the saved pose and to the follow mode.
 */
#include "battle/camera/modes/sight_camera.h"

#include "battle/camera/camera_component.h"
#include "battle/camera/camera_pose.h"
#include "battle/camera/frame_smoothing.h"
#include "battle/camera/modes/camera_modes.h"
#include "battle/vehicle/safe_physics.h"
#include "battle/weapons/barrels/barrel_pose.h"
#include "battle/weapons/barrels/gun_elevation.h"
#include "battle/weapons/sight.h"
#include "framework/system.h"
#include "model/groups.h"
#include "model/vehicle/model_objects.h"
#include "model/vehicle/model_parts.h"

namespace game {

// Resets the field of view and the hidden models, but not the mode; without a saved pose it does
// nothing. The component is removed last, because the field of view is read from it. A weapon that
// is still leaving then drops its marker in Exit.
void SightSavedPose::End(IEntity& camera) {
  auto* saved = camera.TryGetComponentOf<SightSavedPose>();
  if (!saved) return;
  auto& view = camera.GetComponentOf<CameraComponent>();
  view.SetFieldOfView(saved->FieldOfView);
  view.Camera->Hidden.clear();
  camera.RemoveComponentOf<SightSavedPose>();
}

namespace {

/// Moves the camera to the gun while the player uses the sight. Angles are in degrees.
class SightCameraSystem : public EntityLookup {
 public:
  struct CameraNode : Node {
    Has<CameraComponent> Camera;
    Has<TransformComponent> Place;
  };
  struct SavedNode : CameraNode {
    Has<SightSavedPose> Saved;
  };
  struct SightNode : Node {
    Has<SightSettings> Settings;
    Has<SightState> Sight;
    Has<MuzzlePoints> Muzzles;
    Has<SceneObjectComponent> Turret;
  };
  struct TurretModelNode : Node {
    Has<AttachedPartComponent> SeenTurret;
  };
  struct AttachedModelNode : Node {
    Has<AttachedObjectComponent> Attached;
  };
  struct EnteringNode : SightNode {
    Has<SightEnteringMarker> Phase;
  };
  struct HoldingNode : SightNode {
    Has<SightHoldingMarker> Phase;
  };
  struct LeavingNode : SightNode {
    Has<SightLeavingMarker> Phase;
  };

  SightCameraSystem() {
    On<&SightCameraSystem::SavePose>();
    On<&SightCameraSystem::Enter>();
    On<&SightCameraSystem::Hold>();
    On<&SightCameraSystem::Exit>();
    On<&SightCameraSystem::RestorePose>();
    On<&SightCameraSystem::RestoreWithoutWeapon>();
  }

  void SavePose(ComponentAddedEvent&, EnteringNode& weapon, All<CameraNode> camera) {
    // Another gun of the vehicle has already saved the pose.
    if (camera->Entity->HasComponentOf<SightSavedPose>()) return;
    const Transform &place = *camera->Place->Transform, &gun = *weapon.Turret->GameObject->GetTransform();
    camera->Entity->AddComponentOf<SightSavedPose>([&](auto& saved) {
      // Stores the pose in the gun's heading, so that it can later turn with the gun. Example: a
      // gun at yaw 90 points along X, and a camera 10 m behind it has the offset (-10, 0, 0),
      // which is stored as (0, 0, -10).
      const Quaternion back = Quaternion::Inverse(HeadingOf(gun));
      saved.Position = back * (place.Position() - gun.Position());
      saved.Rotation = back * place.Rotation();
      saved.FieldOfView = camera->Camera->FieldOfView();
    });
    CameraModes::Enter<SightModeMarker>(*camera->Entity);
  }

  void Enter(LateFrameEvent&, EnteringNode& weapon, All<SavedNode> camera) {
    const SightSettings& settings = *weapon.Settings;
    SightState& sight = *weapon.Sight;
    // Calculated anew in each frame, so the start of the blend stays attached to a gun that moves
    // or turns.
    const SavedPose saved = PoseBehind(weapon, *camera);
    Transform& place = *camera->Place->Transform;
    // An Elapsed of 0.1 with a duration of 0.4 gives a share of 0.25. A duration of 0 goes
    // straight to the gun and avoids the division.
    float share = settings.EnterDuration > 0 ? Mathf::Clamp01(sight.Elapsed / settings.EnterDuration) : 1;
    const BarrelPose barrel(*weapon.Muzzles, *weapon.Turret);
    PhysicsUtil::SetPositionSafe(place, saved.Position + (barrel.AxisPoint() - saved.Position) * share);
    constexpr float reach = 3;  // metres from the barrel's pivot, within which the turret would block the view
    if (Vector3::Distance(place.Position(), barrel.AxisPoint()) < reach) HideTurret(weapon, *camera);

    const Transform& muzzle = *weapon.Muzzles->Current();
    Vector3 look = Quaternion::LookRotation(muzzle.Forward(), muzzle.Up()).EulerAngles();
    look.Y += LimitYaw(settings, sight);
    PhysicsUtil::SetRotationSafe(place, Quaternion::Slerp(saved.Rotation, Quaternion::Euler(look), share));
    // Ends at SightFovFrom, the value from which Hold continues.
    camera->Camera->SetFieldOfView(Mathf::Lerp(camera->Saved->FieldOfView, settings.SightFovFrom, share));
  }

  void Hold(LateFrameEvent&, HoldingNode& weapon, All<SavedNode> camera) {
    const SightSettings& settings = *weapon.Settings;
    const SightState& sight = *weapon.Sight;
    PlaceOnGun(weapon, *camera);
    // The share is not divided by a duration, so this blend spans one unit of Elapsed: 0 at
    // FovBlendStart, 0.5 half a unit later.
    camera->Camera->SetFieldOfView(
        Mathf::Lerp(settings.SightFovFrom, settings.SightFovTo, sight.Elapsed - settings.FovBlendStart));
  }

  void Exit(LateFrameEvent& event, LeavingNode& weapon, All<Optional<SavedNode>> camera) {
    // The saved pose is already gone, for example after SightSavedPose::End, so there is nothing
    // to restore and only the phase has to end.
    if (!camera) return weapon.Entity->RemoveComponentOf<SightLeavingMarker>();
    const SightSettings& settings = *weapon.Settings;
    float view = camera->Camera->FieldOfView() + settings.ExitFovRate * event.DeltaTime;
    camera->Camera->SetFieldOfView(std::min(view, settings.ExitFov));
    // Tests the value before the cap. Removing the marker leads to RestorePose, which places the
    // camera, so the steps below are skipped.
    if (view >= settings.ExitFov) return weapon.Entity->RemoveComponentOf<SightLeavingMarker>();
    // While leaving, the view follows the gun's real direction. This must come before PlaceOnGun,
    // which reads AimDirection.
    weapon.Sight->AimDirection = GunElevationState::DirectionOf(*weapon.Entity, {*weapon.Muzzles, *weapon.Turret});
    PlaceOnGun(weapon, *camera);
  }

  void RestorePose(ComponentRemovedEvent&, LeavingNode& weapon, All<SavedNode> camera) { Restore(weapon, *camera); }
  // Covers a weapon that loses a component of SightNode while it is entering or holding. The
  // leaving phase belongs to RestorePose.
  void RestoreWithoutWeapon(ComponentRemovedEvent&, SightNode& weapon, All<SavedNode> camera) {
    // Checks the markers, because the weapons of other vehicles have sights, too.
    const IEntity& entity = *weapon.Entity;
    if (entity.HasComponentOf<SightEnteringMarker>() || entity.HasComponentOf<SightHoldingMarker>())
      Restore(weapon, *camera);
  }

 private:
  // Keeps only the yaw, so a gun on a slope does not tilt the saved pose.
  static Quaternion HeadingOf(const Transform& gun) { return Quaternion::Euler(0, gun.EulerAngles().Y, 0); }

  /// Returns the saved pose, moved and turned together with the gun.
  static SavedPose PoseBehind(const SightNode& weapon, const SavedNode& camera) {
    const Transform& gun = *weapon.Turret->GameObject->GetTransform();
    const Quaternion heading = HeadingOf(gun);
    // Reverses the calculation in SavePose. If the gun now has yaw 180, the stored (0, 0, -10)
    // becomes (0, 0, 10), which is again behind it.
    return {gun.Position() + heading * camera.Saved->Position, heading * camera.Saved->Rotation};
  }
  /// Hides the models that can block the view. The gun's effects stay visible, because they belong to the weapon's own
  /// object.
  static void HideTurret(const SightNode& weapon, const SavedNode& camera) {
    std::vector<Ref<Transform>>& hidden = camera.Camera->Camera->Hidden;
    // PlaceOnGun calls this in each frame, so without clearing, the list would keep growing.
    hidden.clear();
    for (const TurretModelNode& vehicle : GroupNodesOfType<VehicleGroupComponent, TurretModelNode>(*weapon.Entity)) {
      if (vehicle.SeenTurret->Part) hidden.push_back(vehicle.SeenTurret->Part->GetTransform());
    }
    for (const AttachedModelNode& model : GroupNodesOfType<VehicleGroupComponent, AttachedModelNode>(*weapon.Entity)) {
      if (model.Attached->Instance) hidden.push_back(model.Attached->Instance->GetTransform());
    }
  }
  static void PlaceOnGun(const SightNode& weapon, SavedNode& camera) {
    HideTurret(weapon, camera);
    const SightSettings& settings = *weapon.Settings;
    SightState& sight = *weapon.Sight;
    Transform& place = *camera.Place->Transform;
    const BarrelPose barrel(*weapon.Muzzles, *weapon.Turret);
    PhysicsUtil::SetPositionSafe(place, barrel.AxisPoint());
    PhysicsUtil::SetRotationSafe(place, Quaternion::LookRotation(sight.AimDirection, barrel.Up()));
    const Vector3 look = place.EulerAngles();
    // There are two limits: YawLimit changes the stored offset, YawLimitApplied only the view.
    // With limits of 10 and 6, an offset of 12 is stored as 10 and shown as 6.
    const float yaw = Mathf::Clamp(LimitYaw(settings, sight), -settings.YawLimitApplied, settings.YawLimitApplied);
    // A positive X angle looks down, so subtracting makes a positive PitchOffset look up.
    place.SetEulerAngles({look.X - sight.PitchOffset, look.Y + yaw, look.Z});
  }
  static void Restore(const SightNode& weapon, SavedNode& camera) {
    Transform& place = *camera.Place->Transform;
    // Without the turret's object there is no reference for the saved pose. The camera then stays
    // where it is, but the sight still ends completely.
    if (weapon.Turret->GameObject) {
      const SavedPose pose = PoseBehind(weapon, camera);
      PhysicsUtil::SetPositionSafe(place, pose.Position);
      PhysicsUtil::SetRotationSafe(place, pose.Rotation);
    }
    camera.Camera->Camera->Hidden.clear();
    // Needs the final pose, so the smoothing starts from the restored place and not from the gun.
    // The saved pose may be removed only after PoseBehind has read it.
    SmoothingState::Restart(*camera.Entity, place);
    camera.Entity->RemoveComponentOf<SightSavedPose>();
    CameraModes::Enter<FollowModeMarker>(*camera.Entity);
  }
  // Writes the limited value back, so turning beyond the limit does not add up and turning back
  // takes effect at once.
  static float LimitYaw(const SightSettings& settings, SightState& sight) {
    return sight.YawOffset = Mathf::Clamp(sight.YawOffset, -settings.YawLimit, settings.YawLimit);
  }
};

}  // namespace

INSTALL("GameSceneSetup.RegisterSystems", 500, SightCameraSystem);

}  // namespace game
