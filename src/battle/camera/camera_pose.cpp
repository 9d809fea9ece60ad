/*
 * Moves a camera to its `CameraTargetPose` when a `CameraPoseRequest` arrives, then announces the
 * move with `TransformUpdatedEvent`. It also adds smoothing to cameras that have a place and a
 * target.
 */
#include "battle/camera/camera_pose.h"

#include "battle/camera/frame_smoothing.h"
#include "battle/vehicle/safe_physics.h"
#include "framework/system.h"

namespace game {

REGISTER(CameraTargetPose);

// Each call clears and returns the same object, so a request must be filled and sent before the
// next call.
CameraPoseRequest& CameraPoseRequest::Shared() {
  static CameraPoseRequest shared;
  shared.PositionSpeed = shared.RotationSpeed = shared.DeltaTime = std::nullopt;
  return shared;
}

namespace {

/// Moves the cameras of the battle towards their target pose.
class CameraPoseApplySystem : public EntityLookup {
 public:
  struct CameraNode : Node {
    Has<TransformComponent> Place;
    Has<CameraTargetPose> Target;
    Has<CameraPoseSpeeds> Speeds;
  };
  struct PlacedNode : Node {
    Has<TransformComponent> Place;
    Has<CameraTargetPose> Target;
  };

  CameraPoseApplySystem() {
    On<&CameraPoseApplySystem::ApplyPose>();
    On<&CameraPoseApplySystem::SmoothCamera>();
    On<&CameraPoseApplySystem::EndSmoothing>();
  }

  void ApplyPose(CameraPoseRequest& request, CameraNode& camera) {
    float positionShare = 1, rotationShare = 1;
    if (request.DeltaTime) {
      CameraPoseSpeeds& speeds = *camera.Speeds;
      // A speed given in the request is stored and so serves later requests that leave it out.
      speeds.PositionSpeed = request.PositionSpeed.value_or(speeds.PositionSpeed);
      speeds.RotationSpeed = request.RotationSpeed.value_or(speeds.RotationSpeed);
      // A speed of 4 and a frame of 0.02 seconds move the camera 0.08 of the remaining way.
      positionShare = speeds.PositionSpeed * *request.DeltaTime;
      rotationShare = speeds.RotationSpeed * *request.DeltaTime;
    }
    Transform& place = *camera.Place->Transform;
    const CameraPose& target = camera.Target->Pose;
    PhysicsUtil::SetPositionSafe(place, Vector3::Lerp(place.Position(), target.Position, positionShare));
    Vector3 from = place.EulerAngles(), to = target.Rotation.EulerAngles();
    // `LerpAngle` takes the short way round: halfway from 350 to 10 degrees is 0, not 180. Roll is
    // always set to 0.
    place.SetEulerAngles(
        {Mathf::LerpAngle(from.X, to.X, rotationShare), Mathf::LerpAngle(from.Y, to.Y, rotationShare), 0});
    // After a jump the smoothing has to start from the new place, or it would still work from the
    // old one.
    if (!request.DeltaTime) SmoothingState::Restart(*camera.Entity, place);
    ScheduleEventOfTypeOnNode<TransformUpdatedEvent>(camera);
  }

  void SmoothCamera(ComponentAddedEvent&, PlacedNode& camera) {
    camera.Entity->AddComponentOf<SmoothedTransform>([&](auto& smoothed) {
      smoothed.Enabled = true;
      smoothed.Target = camera.Place->Transform;
    });
  }
  void EndSmoothing(ComponentRemovedEvent&, PlacedNode& camera) {
    camera.Entity->RemoveComponentIfPresent<SmoothedTransform>();
  }
};

}  // namespace

INSTALL("GameSceneSetup.RegisterSystems", 500, CameraPoseApplySystem);

}  // namespace game
