#include "battle/camera/modes/sight_camera.h"

#include "battle/camera/camera_component.h"
#include "battle/camera/camera_pose.h"
#include "battle/camera/frame_smoothing.h"
#include "battle/camera/modes/camera_modes.h"
#include "battle/vehicle/safe_physics.h"
#include "battle/weapons/barrels/barrel_pose.h"
#include "battle/weapons/sight.h"
#include "framework/system.h"
#include "model/vehicle/model_objects.h"

namespace game {

REGISTER(CameraCompanion);

void SightSavedPose::End(IEntity& camera) {
  auto* saved = camera.TryGetComponentOf<SightSavedPose>();
  if (!saved) return;
  auto& view = camera.GetComponentOf<CameraComponent>();
  view.SetFieldOfView(saved->FieldOfView);
  view.Camera->NearClipPlane = saved->NearClipPlane;
  camera.RemoveComponentOf<SightSavedPose>();
}

namespace {

/// Takes the camera to the gun while the sight is up. Angles in degrees.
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
  struct EnteringNode : SightNode {
    Has<SightEnteringMarker> Phase;
  };
  struct HoldingNode : SightNode {
    Has<SightHoldingMarker> Phase;
  };
  struct LeavingNode : SightNode {
    Has<SightLeavingMarker> Phase;
  };
  struct CompanionNode : Node {
    Has<TransformComponent> Place;
    Has<CameraCompanion> Companion;
  };
  struct TrackedNode : CompanionNode {
    Has<TrackedCameraPose> Tracked;
  };

  SightCameraSystem() {
    On<&SightCameraSystem::SavePose>();
    On<&SightCameraSystem::Enter>();
    On<&SightCameraSystem::Hold>();
    On<&SightCameraSystem::Exit>();
    On<&SightCameraSystem::RestorePose>();
    On<&SightCameraSystem::RestoreWithoutWeapon>();
    On<&SightCameraSystem::CaptureTrackedPose>();
    On<&SightCameraSystem::ForgetTrackedPose>();
    OnLate<&SightCameraSystem::TrackCamera>();
  }

  void SavePose(ComponentAddedEvent&, EnteringNode&, All<CameraNode> camera) {
    if (camera->Entity->HasComponentOf<SightSavedPose>()) return;  // the vehicle's other gun has it
    const Transform& place = *camera->Place->Transform;
    camera->Entity->AddComponentOf<SightSavedPose>([&](auto& saved) {
      saved.Position = place.Position();
      saved.Rotation = place.Rotation();
      saved.FieldOfView = camera->Camera->FieldOfView();
      saved.NearClipPlane = camera->Camera->Camera->NearClipPlane;
    });
    CameraModes::Enter<SightModeMarker>(*camera->Entity);
  }

  void Enter(LateFrameEvent&, EnteringNode& weapon, All<SavedNode> camera) {
    const SightSettings& settings = *weapon.Settings;
    SightState& sight = *weapon.Sight;
    const SightSavedPose& saved = *camera->Saved;
    Transform& place = *camera->Place->Transform;
    float share = settings.EnterDuration > 0 ? Mathf::Clamp01(sight.Elapsed / settings.EnterDuration) : 1;
    const BarrelPose barrel(*weapon.Muzzles, *weapon.Turret);
    PhysicsUtil::SetPositionSafe(place, saved.Position + (barrel.AxisPoint() - saved.Position) * share);
    LookPastTheGun(*camera, barrel, share);

    const Transform& muzzle = *weapon.Muzzles->Current();
    Vector3 look = Quaternion::LookRotation(muzzle.Forward(), muzzle.Up()).EulerAngles();
    look.Y += LimitYaw(settings, sight);
    PhysicsUtil::SetRotationSafe(place, Quaternion::Slerp(saved.Rotation, Quaternion::Euler(look), share));
    camera->Camera->SetFieldOfView(Mathf::Lerp(saved.FieldOfView, settings.SightFovFrom, share));
  }

  void Hold(LateFrameEvent&, HoldingNode& weapon, All<SavedNode> camera) {
    const SightSettings& settings = *weapon.Settings;
    SightState& sight = *weapon.Sight;
    Transform& place = *camera->Place->Transform;
    BarrelPose barrel(*weapon.Muzzles, *weapon.Turret);
    PhysicsUtil::SetPositionSafe(place, barrel.AxisPoint());
    LookPastTheGun(*camera, barrel, 1);
    PhysicsUtil::SetRotationSafe(place, Quaternion::LookRotation(sight.AimDirection, barrel.Up()));
    Vector3 look = place.EulerAngles();
    float yaw = Mathf::Clamp(LimitYaw(settings, sight), -settings.YawLimitApplied, settings.YawLimitApplied);
    place.SetEulerAngles({look.X - sight.PitchOffset, look.Y + yaw, look.Z});
    camera->Camera->SetFieldOfView(
        Mathf::Lerp(settings.SightFovFrom, settings.SightFovTo, sight.Elapsed - settings.FovBlendStart));
  }

  void Exit(LateFrameEvent& event, LeavingNode& weapon, All<Optional<SavedNode>> camera) {
    if (!camera) return weapon.Entity->RemoveComponentOf<SightLeavingMarker>();
    const SightSettings& settings = *weapon.Settings;
    float view = camera->Camera->FieldOfView() + settings.ExitFovRate * event.DeltaTime;
    camera->Camera->SetFieldOfView(std::min(view, settings.ExitFov));
    if (view >= settings.ExitFov) weapon.Entity->RemoveComponentOf<SightLeavingMarker>();
  }

  void RestorePose(ComponentRemovedEvent&, LeavingNode&, All<SavedNode> camera) { Restore(*camera); }
  void RestoreWithoutWeapon(ComponentRemovedEvent&, SightNode& weapon, All<SavedNode> camera) {
    const IEntity& entity = *weapon.Entity;  // others have sights too
    if (entity.HasComponentOf<SightEnteringMarker>() || entity.HasComponentOf<SightHoldingMarker>()) Restore(*camera);
  }

  void CaptureTrackedPose(ComponentAddedEvent&, CompanionNode& camera) {
    camera.Entity->AddComponentOf<TrackedCameraPose>([&](auto& tracked) { Track(tracked, *camera.Place->Transform); });
  }
  void ForgetTrackedPose(ComponentRemovedEvent&, CompanionNode& camera) {
    camera.Entity->RemoveComponentIfPresent<TrackedCameraPose>();
  }
  void TrackCamera(LateFrameEvent&, TrackedNode& camera) {
    TrackedCameraPose before = *camera.Tracked;
    Track(*camera.Tracked, *camera.Place->Transform);
    Transform& companion = *camera.Companion->Transform;
    PhysicsUtil::SetPositionSafe(companion, companion.Position() + (camera.Tracked->Position - before.Position));
    Quaternion turn = camera.Tracked->Rotation * Quaternion::Inverse(before.Rotation);
    PhysicsUtil::SetRotationSafe(companion, turn * companion.Rotation());
  }

 private:
  /// The camera ends up inside of the turret: what is nearer than the muzzle is not drawn.
  static void LookPastTheGun(SavedNode& camera, const BarrelPose& barrel, float share) {
    constexpr float rim = 0.2f;  // of the barrel, around its mouth
    const float near = camera.Saved->NearClipPlane,
                gun = Vector3::Distance(barrel.AxisPoint(), barrel.MuzzlePosition()) + rim;
    camera.Camera->Camera->NearClipPlane = Mathf::Lerp(near, std::max(near, gun), share);
  }
  static void Restore(SavedNode& camera) {
    Transform& place = *camera.Place->Transform;
    PhysicsUtil::SetPositionSafe(place, camera.Saved->Position);
    PhysicsUtil::SetRotationSafe(place, camera.Saved->Rotation);
    camera.Camera->Camera->NearClipPlane = camera.Saved->NearClipPlane;
    SmoothingState::Restart(*camera.Entity, place);
    camera.Entity->RemoveComponentOf<SightSavedPose>();
    CameraModes::Enter<FollowModeMarker>(*camera.Entity);
  }
  static float LimitYaw(const SightSettings& settings, SightState& sight) {
    return sight.YawOffset = Mathf::Clamp(sight.YawOffset, -settings.YawLimit, settings.YawLimit);
  }
  static void Track(TrackedCameraPose& tracked, const Transform& place) {
    tracked.Position = place.Position();
    tracked.Rotation = place.Rotation();
  }
};

}  // namespace

INSTALL("GameSceneSetup.RegisterSystems", 500, SightCameraSystem);

}  // namespace game
