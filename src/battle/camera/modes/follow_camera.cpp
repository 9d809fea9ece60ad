#include "battle/camera/modes/follow_camera.h"

#include "battle/camera/frame_smoothing.h"
#include "battle/camera/modes/camera_modes.h"
#include "battle/camera/modes/follow_zoom.h"
#include "battle/camera/modes/spectator_camera.h"
#include "battle/camera/modes/watched_vehicle.h"
#include "battle/input/action_names.h"
#include "battle/input/input_service.h"
#include "battle/vehicle/safe_physics.h"
#include "battle/vehicle/sync/movement.h"
#include "battle/vehicle/turret/turret.h"
#include "battle/vehicle/vehicle_state.h"
#include "framework/system.h"
#include "model/groups.h"
#include "model/vehicle/model_objects.h"

namespace game {

REGISTER(FollowCameraSettings);
REGISTER(FollowOffset);

namespace {

/// The yaw of the camera relative to its target, in degrees. A vehicle on its back turns the other way.
float YawOf(const FollowCameraInput& input, const Transform& target) {
  const bool isUpsideDown = Vector3::Angle(target.Up(), Vector3::Up) > 90;
  return isUpsideDown ? -input.YawOffset : input.YawOffset;
}

/// Calculates in which direction the camera looks.
class FollowInputSystem : public EntityLookup {
 public:
  struct InputNode : Node {
    Has<FollowCameraInput> Input;
  };
  struct FollowNode : Node {
    Has<FollowModeMarker> Mode;
    Has<FollowCameraInput> Input;
    Has<FollowOffset> Offset;
  };
  struct MouseNode : Node {
    Has<MouseAimSettingsComponent> Mouse;
  };
  struct TurretNode : Node {
    Has<TurretState> Turret;
    Has<SceneObjectComponent> Gun;
  };

  FollowInputSystem() {
    OnLate<&FollowInputSystem::TrackAim>();
    OnLate<&FollowInputSystem::UpdateLead>().After<&FollowInputSystem::TrackAim>();
    On<&FollowInputSystem::ResetLead>();
    On<&FollowInputSystem::EndLead>();
  }

  /// Turns the camera towards the aim of the mouse, before the gun gets there. If keys turn the gun, the camera looks a
  /// little ahead, because it follows with a delay. Looking up moves the camera down.
  void TrackAim(FrameEvent& event, InputNode& camera, All<WatchedVehicleNode> vehicle,
                Joined<VehicleGroupComponent, NodeList<TurretNode>> guns, All<Optional<MouseNode>> mouse) {
    if (guns.empty() || !vehicle->View->GameObject || event.DeltaTime <= 0) return;
    TurretState& turret = *guns[0].Turret;
    const Transform &seen = *vehicle->View->GameObject->GetTransform(), &gun = *guns[0].Gun->GameObject->GetTransform();
    const float late = Vector3::SignedAngle(seen.Forward(), gun.Forward(), seen.Up());
    const bool followsMouse =
        mouse && mouse->Mouse->MouseAimActive && vehicle->Entity->HasComponentOf<DriveInputComponent>();
    const float turning = turret.LastStep / event.DeltaTime + vehicle->Followed().Turning;
    const float ahead = followsMouse ? turret.PendingAimOffset : turning * FollowCameraMath::TurningLag;
    camera.Input->YawOffset = TurretMath::Wrap180(ahead + late);
    camera.Input->OffsetInput = -std::exchange(turret.PitchInput, 0.0f);
  }

  void UpdateLead(FrameEvent&, InputNode&, Self<FollowNode> camera, All<WatchedVehicleNode> vehicle) {
    if (!vehicle->View->GameObject) return;
    const FollowedVehicle followed = vehicle->Followed();
    camera->Offset->Offset = FollowCameraMath::Lead(followed, YawOf(*camera->Input, *followed.Target));
  }
  /// Looks straight at a vehicle that was moved to another place, because it does not drive yet.
  void ResetLead(MovementSnappedEvent&, WatchedVehicleNode&, All<FollowNode> camera) { camera->Offset->Offset = {}; }
  void EndLead(ComponentRemovedEvent&, FollowNode& camera) { camera.Offset->Offset = {}; }
};

/// Keeps the camera behind the vehicle that it watches.
class FollowCameraSystem : public EntityLookup {
 public:
  struct CameraNode : Node {
    Has<TransformComponent> Place;
    Has<CameraTargetPose> Pose;
    Has<FollowZoomComponent> Zoom;
    Has<FollowOffset> Offset;
  };
  using NewCameraNode = WithoutMode<CameraNode>;
  struct FollowNode : CameraNode {
    Has<FollowModeMarker> Mode;
    Has<FollowCameraSettings> Settings;
    Has<FollowCameraInput> Input;
  };
  struct SmoothNode : FollowNode {
    Lacks<CameraSnapPending> IsNear;
  };
  struct SnapNode : Node {
    Has<CameraSnapPending> IsFar;
  };
  struct OwnVehicleNode : WatchedVehicleNode {
    Has<DriveInputComponent> Driver;
  };
  struct ControlNode : Node {
    Has<CameraControlSettings> Control;
  };
  struct InputNode : Node {
    Has<FollowCameraInput> Input;
  };

  FollowCameraSystem() {
    On<&FollowCameraSystem::PlaceInitially>();
    On<&FollowCameraSystem::PlaceNewCamera>();
    On<&FollowCameraSystem::ResetState>();
    On<&FollowCameraSystem::CaptureCameraPose>();
    On<&FollowCameraSystem::UpdateSmooth>();
    OnLate<&FollowCameraSystem::PlaceReturned>();  // after the visible vehicle was placed
    On<&FollowCameraSystem::AwaitSnap>();
    OnLate<&FollowCameraSystem::AnnounceSnap>();
    On<&FollowCameraSystem::UpdateSnap>();
  }

  // The camera and the vehicle can be added in any order. The last one places the camera.
  void PlaceInitially(ComponentAddedEvent&, WatchedVehicleNode& vehicle, All<NewCameraNode> camera) {
    Place(*camera, vehicle);
  }
  void PlaceNewCamera(ComponentAddedEvent&, NewCameraNode& camera, All<WatchedVehicleNode> vehicle) {
    Place(camera, *vehicle);
  }

  void ResetState(ComponentAddedEvent&, FollowNode& camera) { camera.Settings->State = {}; }
  void CaptureCameraPose(ComponentAddedEvent&, FollowNode& camera) {
    const Transform& place = *camera.Place->Transform;
    camera.Pose->Pose = {place.Position(), place.Rotation()};
  }

  void UpdateSmooth(LateFrameEvent& event, SmoothNode& camera, All<Optional<WatchedVehicleNode>> vehicle,
                    All<Optional<ControlNode>> control) {
    Compute(event.DeltaTime, camera, vehicle, control);
    ScheduleEventOnNode(CameraPoseRequest::Shared().Follow(10, 12, event.DeltaTime), camera);
  }

  /// Places the camera immediately when the player's vehicle appears again, without a flight from the wreck.
  void PlaceReturned(MovementSnappedEvent&, OwnVehicleNode& vehicle, All<FollowNode> camera) {
    Place(*camera, vehicle);
  }

  // When the vehicle was moved to another place, the camera waits until all objects have been placed. It then moves to
  // the vehicle in the same frame.
  void AwaitSnap(MovementSnappedEvent&, WatchedVehicleNode&, All<InputNode> camera) {
    camera->Entity->AddComponentIfAbsent<CameraSnapPending>();
  }
  void AnnounceSnap(LateFrameEvent& event, SnapNode& camera) {
    camera.Entity->RemoveComponentOf<CameraSnapPending>();
    CameraSnapEvent snap;
    snap.DeltaTime = event.DeltaTime;
    ScheduleEventOnNode(snap, camera);
  }
  void UpdateSnap(CameraSnapEvent& event, FollowNode& camera, All<Optional<WatchedVehicleNode>> vehicle,
                  All<Optional<ControlNode>> control) {
    Compute(event.DeltaTime, camera, vehicle, control);
    ScheduleEventOnNode(CameraPoseRequest::Shared(), camera);
  }

  /// Returns the zoom input of the keys and the mouse wheel. Positive values zoom out.
  static float ZoomInputValue(bool invertWheel) {
    return InputService->AxisValue(CameraActions::ZoomOut, false) -
           InputService->AxisValue(CameraActions::ZoomIn, false) + WheelValue(invertWheel);
  }

  static inline Injected<IInputService> InputService;

 private:
  static void Place(CameraNode& camera, const WatchedVehicleNode& vehicle) {
    if (!vehicle.View->GameObject) return;
    CameraPose pose = FollowCameraMath::InitialPose(vehicle.Followed(), camera.Zoom->Curve, camera.Offset->Offset);
    Transform& place = *camera.Place->Transform;
    camera.Pose->Pose = pose;
    PhysicsUtil::SetPositionSafe(place, pose.Position);
    PhysicsUtil::SetRotationSafe(place, pose.Rotation);
    SmoothingState::Restart(*camera.Entity, place);
    CameraModes::Enter<FollowModeMarker>(*camera.Entity);
  }

  static void Compute(float seconds, FollowNode& camera, const Optional<WatchedVehicleNode>& vehicle,
                      const Optional<ControlNode>& control) {
    if (!vehicle || !vehicle->View->GameObject) return;  // the camera stays at its last position
    FollowedVehicle followed = vehicle->Followed();
    const Transform& target = *followed.Target;
    FollowZoomCurve& curve = camera.Zoom->Curve;
    FollowCameraState& state = camera.Settings->State;
    FollowCameraInput& input = *camera.Input;
    ApplyZoomInput(curve, camera.Settings->ZoomSpeed, seconds, std::exchange(input.OffsetInput, 0.0f),
                   control && control->Control->InvertWheel);

    const bool isFast = input.YawOffset != 0;
    const float yaw = YawOf(input, target);
    Vector3 position = FollowCameraMath::CameraPosition(followed, curve, state, camera.Offset->Offset, yaw);

    CameraPose& pose = camera.Pose->Pose;
    Vector3 angles = pose.Rotation.EulerAngles() * Mathf::Deg2Rad;
    FollowCameraMath::UpdatePitch(angles, curve, seconds, state, isFast);
    FollowCameraMath::UpdateYaw(Quaternion::Euler(0, yaw, 0) * target.Forward(), angles, seconds, state, isFast);
    FollowCameraMath::ReturnRoll(angles, camera.Settings->RollReturnSpeed, seconds);
    Vector3 next = FollowCameraMath::CatchUp(seconds, position, pose.Position, state, target.Position(), isFast);
    pose.Position = FollowCameraMath::SlideAlongWalls(seconds, pose.Position, next, position, state);
    pose.Rotation = Quaternion::Euler(angles * Mathf::Rad2Deg);
  }

  static float WheelValue(bool isInverted) {
    constexpr float scale = 0.032f;
    float wheel = InputService->AxisValue(CameraActions::Wheel, false) * scale;
    return isInverted ? -wheel : wheel;
  }
  static void ApplyZoomInput(FollowZoomCurve& curve, float zoomSpeed, float seconds, float offsetInput,
                             bool invertWheel) {
    constexpr float offsetScale = 6 / 180.0f;
    float keys = InputService->ActionAmount(CameraActions::ZoomOut) - InputService->ActionAmount(CameraActions::ZoomIn);
    curve.SetZoom(curve.Zoom() + keys * zoomSpeed * seconds + WheelValue(invertWheel));
    curve.SetOffsetNormalized(curve.OffsetNormalized() + offsetScale * offsetInput);
  }
};

}  // namespace

INSTALL("GameSceneSetup.RegisterSystems", 500, FollowInputSystem);
INSTALL("GameSceneSetup.RegisterSystems", 500, FollowCameraSystem);

}  // namespace game
