/*
 * Carries the camera from one mode to another as a timed flight. CameraCommandIssuer equips a new
 * camera entity and turns a change of the watched vehicle into a command.
 * CameraTransitionState::Begin stores the command and adds TransitionMarker, which triggers the
 * start handlers of CameraTransitionSystem; these fix the path and the angles once. The update
 * handlers then advance the flight, and its end replaces the marker with that of the next mode.
 * Without a command, the flight leads behind the watched vehicle and ends in follow mode.
 */
#include "battle/camera/modes/camera_transition.h"

#include "battle/camera/camera_component.h"
#include "battle/camera/modes/camera_bookmarks.h"
#include "battle/camera/modes/camera_modes.h"
#include "battle/camera/modes/follow_zoom.h"
#include "battle/camera/modes/free_camera.h"
#include "battle/camera/modes/orbit_camera.h"
#include "battle/camera/modes/spectator_camera.h"
#include "battle/camera/modes/watched_vehicle.h"
#include "battle/camera/shake/shake_triggers.h"
#include "framework/system.h"
#include "services/math/bezier.h"

namespace game {

REGISTER(CameraTransitionSettings);

void CameraTransitionState::Begin(IEntity& camera, std::optional<CameraCommand> command, bool usePrimarySettings) {
  // Also removes the marker of a flight in progress. Only then does adding it below count as a new
  // component and run the start handlers again.
  CameraModes::Leave(camera);
  auto& state = camera.GetComponentOf<CameraTransitionState>();
  // The path length becomes 0, which Advance treats as finished. A flight that gets no path
  // therefore ends at its first update.
  state.Reset();
  state.UsePrimarySettings = usePrimarySettings;
  state.Command = std::move(command);
  // Added last, because the start handlers read the command and the choice of settings from the
  // state.
  camera.AddComponentOf<TransitionMarker>();
}

namespace {

/// Adds the components of a battle camera to an entity with a camera and a pose. Sends the camera to the watched
/// vehicle.
class CameraCommandIssuer : public EntityLookup {
 public:
  struct NewNode : Node {
    Has<CameraComponent> Camera;
    Has<CameraTargetPose> Pose;
    Lacks<CameraTransitionState> IsNew;
  };
  struct FollowNode : Node {
    Has<FollowModeMarker> Mode;
    Has<FollowZoomComponent> Zoom;
  };
  struct FreeNode : Node {
    Has<FreeModeMarker> Mode;
    Has<FollowZoomComponent> Zoom;
  };
  struct OrbitNode : Node {
    Has<OrbitModeMarker> Mode;
    Has<OrbitCameraState> Orbit;
  };
  struct FlightNode : Node {
    Has<TransitionMarker> Mode;
    Has<FollowZoomComponent> Zoom;
    Has<CameraTransitionState> State;
  };

  CameraCommandIssuer() {
    On<&CameraCommandIssuer::SetupCameraEntity>();
    On<&CameraCommandIssuer::FollowTarget>();
    On<&CameraCommandIssuer::FollowTargetFromFreeFlight>();
    On<&CameraCommandIssuer::OrbitTarget>();
    On<&CameraCommandIssuer::RedirectFlight>();
  }

  void SetupCameraEntity(ComponentAddedEvent&, NewNode& camera) {
    const Ref<Camera>& view = camera.Camera->Camera;
    IEntity& entity = *camera.Entity;
    // From here on the entity no longer matches NewNode, so it is set up only once.
    entity.AddComponentOf<CameraTransitionState>();
    entity.AddComponentOf<CameraTransitionLinks>([&](auto& links) {
      links.Primary = view->GetGameObject()->AddComponent<CameraTransitionSettings>();
      links.Alternate = view->GetGameObject()->AddComponent<CameraTransitionSettings>();
    });
    // Components that the entity already has keep their values.
    entity.AddComponentIfAbsent<CameraPoseSpeeds>();
    entity.AddComponentIfAbsent<FollowOffset>();
    entity.AddComponentIfAbsent<FollowCameraSettings>();
    entity.AddComponentIfAbsent<FollowCameraInput>();
    entity.AddComponentIfAbsent<OrbitCameraState>();
    entity.AddComponentIfAbsent<FreeCameraSettings>();
    entity.AddComponentIfAbsent<CameraBookmarks>();
    entity.AddComponentIfAbsent<CameraBookmarkInput>();
    entity.AddComponentIfAbsent<ScreenshotComponent>();
    entity.AddComponentIfAbsent<AspectFieldOfView>();
    if (!entity.HasComponentOf<TransformComponent>()) {
      entity.AddComponentOf<TransformComponent>([&](auto& place) { place.Transform = view->GetTransform(); });
    }
    if (Ref<ShakeDriver> shake = view->GetComponent<ShakeDriver>()) {
      entity.AddComponentOf<CameraShakeTarget>([&](auto& target) { target.Driver = shake; });
    }
    entity.AddComponentOf<FollowZoomComponent>();  // last: the camera is placed as soon as it has this component
  }

  // When another vehicle is watched, the camera flies there. An orbiting camera then orbits this vehicle, any other
  // follows it.
  void FollowTarget(ComponentAddedEvent&, WatchedVehicleNode& vehicle, All<FollowNode> camera) {
    // The command carries the current zoom and offset, so the player's zoom outlasts the change of
    // vehicle.
    Follow(vehicle, *camera->Entity, camera->Zoom->Curve);
  }
  void FollowTargetFromFreeFlight(ComponentAddedEvent&, WatchedVehicleNode& vehicle, All<FreeNode> camera) {
    Follow(vehicle, *camera->Entity, camera->Zoom->Curve);
  }
  void OrbitTarget(ComponentAddedEvent&, WatchedVehicleNode& vehicle, All<OrbitNode> camera) {
    CameraTransitionState::Begin(
        *camera->Entity,
        CameraCommand::Orbit(vehicle.View->GameObject, camera->Orbit->Distance, camera->Orbit->Rotation), true);
  }
  void RedirectFlight(ComponentAddedEvent&, WatchedVehicleNode& vehicle, All<FlightNode> camera) {
    // A copy is needed, because Begin resets the state that holds the original.
    std::optional<CameraCommand> command = camera->State->Command;
    // A flight to a fixed pose, or one without a command, becomes a follow flight to the new
    // vehicle. A follow or orbit flight keeps its kind and values and only changes its target. If
    // it already leads to this vehicle, it goes on undisturbed.
    if (!command || command->Kind == CameraCommand::Kinds::Pose) {
      Follow(vehicle, *camera->Entity, camera->Zoom->Curve);
    } else if (command->Target != vehicle.View->GameObject) {
      command->Target = vehicle.View->GameObject;
      // The new flight starts from the pose the camera has reached, but with no speed.
      CameraTransitionState::Begin(*camera->Entity, *command, true);
    }
  }

 private:
  static void Follow(WatchedVehicleNode& vehicle, IEntity& camera, const FollowZoomCurve& curve) {
    CameraTransitionState::Begin(
        camera, CameraCommand::Follow(vehicle.View->GameObject, curve.Zoom(), curve.OffsetNormalized()), true);
  }
};

}  // namespace

INSTALL("GameSceneSetup.RegisterSystems", 500, CameraCommandIssuer);

namespace {

/// Flies the camera from one mode to the next.
class CameraTransitionSystem : public EntityLookup {
  using Kinds = CameraCommand::Kinds;

 public:
  struct FlightNode : Node {
    Has<TransitionMarker> Mode;
    Has<CameraTransitionState> State;
    Has<CameraTransitionLinks> Settings;
    Has<CameraTargetPose> Pose;
    Has<FollowZoomComponent> Zoom;
    Has<FollowOffset> Offset;
    Has<OrbitCameraState> Orbit;
  };
  // While a snap is pending, the frame update leaves the camera alone, so that UpdateSnap is the
  // one to advance it.
  struct SmoothNode : FlightNode {
    Lacks<CameraSnapPending> IsNear;
  };

  CameraTransitionSystem() {
    On<&CameraTransitionSystem::Start>();
    On<&CameraTransitionSystem::StartFollow>();
    On<&CameraTransitionSystem::StartPose>();
    On<&CameraTransitionSystem::UpdateSmooth>();
    On<&CameraTransitionSystem::UpdateSnap>();
  }

  // Three handlers answer the new marker, and their conditions exclude each other: this one takes
  // follow and orbit commands, StartFollow takes flights without a command, and StartPose takes
  // fixed poses.
  void Start(ComponentAddedEvent&, FlightNode& camera, All<WatchedVehicleNode> vehicle) {
    if (!camera.State->Command) return;
    const CameraCommand& command = *camera.State->Command;
    const CameraTransitionSettings& settings =
        *(camera.State->UsePrimarySettings ? camera.Settings->Primary : camera.Settings->Alternate);
    if (command.Kind == Kinds::Follow) BeginFollow(camera, *vehicle, settings);
    if (command.Kind == Kinds::Orbit) {
      Ref<Transform> target = vehicle->View->GameObject->GetTransform();
      CameraPose end = CameraOrbitMath::OrbitPose(*target, command.Distance, command.Rotation);
      Begin(camera, end.Position, end.Rotation.EulerAngles(), settings);
    }
  }
  void StartFollow(ComponentAddedEvent&, FlightNode& camera, All<WatchedVehicleNode> vehicle) {
    if (!camera.State->Command) BeginFollow(camera, *vehicle, *camera.Settings->Primary);
  }
  // Kept apart from Start because a fixed pose needs no watched vehicle. Restoring a free bookmark
  // even removes the watch marker before the flight begins.
  void StartPose(ComponentAddedEvent&, FlightNode& camera) {
    const std::optional<CameraCommand>& command = camera.State->Command;
    if (!command || command->Kind != Kinds::Pose) return;
    Begin(camera, command->Pose.Position, command->Pose.Rotation.EulerAngles(), *camera.Settings->Alternate);
  }

  void UpdateSmooth(LateFrameEvent& event, SmoothNode& camera, All<Optional<WatchedVehicleNode>> vehicle) {
    Advance(camera, event.DeltaTime);
    ScheduleEventOnNode(CameraPoseRequest::Shared().Follow(10, 12, event.DeltaTime), camera);
    // Checked after the pose was advanced and requested, so the last step of the flight is still
    // passed on before the mode changes.
    if (camera.State->Done) Complete(camera, static_cast<bool>(vehicle));
  }
  void UpdateSnap(CameraSnapEvent& event, FlightNode& camera) {
    Advance(camera, event.DeltaTime);
    ScheduleEventOnNode(CameraPoseRequest::Shared(), camera);
    if (camera.State->Done) CameraModes::Enter<FollowModeMarker>(*camera.Entity);
  }

 private:
  static void BeginFollow(FlightNode& camera, const WatchedVehicleNode& vehicle,
                          const CameraTransitionSettings& settings) {
    const FollowZoomCurve& curve = camera.Zoom->Curve;
    // A fresh state makes the end depend on the vehicle, the zoom curve and the offset, not on how
    // the camera followed before.
    FollowCameraState state;
    FollowedVehicle followed = vehicle.Followed();
    Vector3 end = FollowCameraMath::CameraPosition(followed, curve, state, camera.Offset->Offset, 0);
    float pitch = -FollowCameraMath::TargetPitch(state, curve) * Mathf::Rad2Deg;
    // The end is computed once. If the vehicle moves during the flight, the path does not bend
    // after it.
    Begin(camera, end, {pitch, followed.Target->EulerAngles().Y, 0}, settings);
  }

  static void Begin(FlightNode& camera, const Vector3& end, const Vector3& endAngles,
                    const CameraTransitionSettings& settings) {
    CameraTransitionState& state = *camera.State;
    const CameraPose& start = camera.Pose->Pose;
    Vector3 startAngles = start.Rotation.EulerAngles();
    // Both inner control points lie at this height, one above each end, so the camera leaves and
    // arrives vertically. With ends at 3 m and 5 m and an arc height of 1 m, the points are at 6
    // m, and the middle of the curve passes at 5.5 m.
    float top = std::max(start.Position.Y, end.Y) + settings.ArcHeight;
    state.P0 = start.Position;
    state.P1 = {start.Position.X, top, start.Position.Z};
    state.P2 = {end.X, top, end.Z};
    state.P3 = end;
    // Half of the way takes half of the time: L / 2 = a / 2 * (T / 2)².
    float factor = 4 / (settings.Duration * settings.Duration);
    // The angles get the same factor as the path, so that turning and moving share one timing.
    state.PitchStepper.Start(startAngles.X, endAngles.X, factor);
    state.YawStepper.Start(startAngles.Y, endAngles.Y, factor);
    // This is the straight distance, not the length of the curve. It serves as the scale for
    // Travelled, whose share of it becomes the curve's parameter.
    state.PathLength = Vector3::Distance(state.P0, state.P3);
    // For 10 m in 0.55 s, the factor is about 13.2 and the acceleration about 132 m/s². After
    // 0.275 s the camera has covered 132 / 2 * 0.275², which is 5 m, or half of the way.
    state.Acceleration = state.PathLength * factor;
    state.Speed = state.Travelled = 0;
    state.Done = false;
  }

  static void Advance(FlightNode& camera, float seconds) {
    CameraTransitionState& state = *camera.State;
    // A length of 0 would be a divisor below. The speed can fall below zero when a long frame
    // brakes too far, and ending here keeps the camera from flying backwards.
    if (state.PathLength == 0 || state.Speed < 0) {
      state.Done = true;
      return;
    }
    // The test for a positive acceleration lets the reversal happen only once. Path and angles
    // must be reversed together, or they would finish at different times.
    if (state.Travelled > state.PathLength / 2 && state.Acceleration > 0) {
      state.Acceleration = -state.Acceleration;
      state.PitchStepper.ReverseAcceleration();
      state.YawStepper.ReverseAcceleration();
    }
    float gain = seconds * state.Acceleration;
    // Uses the mean speed of the step. With a speed of 2, an acceleration of 10 and 0.1 s, the
    // gain is 1, the way 2.5 * 0.1 = 0.25 m and the new speed 3. The limit keeps the curve's
    // parameter from exceeding 1.
    state.Travelled = std::min(state.Travelled + (state.Speed + gain / 2) * seconds, state.PathLength);
    state.Speed += gain;

    CameraPose& pose = camera.Pose->Pose;
    // The steps are added to the angles of the current pose, and its roll stays as it is.
    Vector3 angles = pose.Rotation.EulerAngles();
    angles.X += state.PitchStepper.Advance(seconds);
    angles.Y += state.YawStepper.Advance(seconds);
    pose = {Bezier::Cubic(state.Travelled / state.PathLength, state.P0, state.P1, state.P2, state.P3),
            Quaternion::Euler(angles)};
    // The last centimetre is skipped, since the camera is almost at rest there and might not reach
    // the exact end.
    if (state.PathLength - state.Travelled < 0.01f) state.Done = true;
  }

  static void Complete(FlightNode& camera, bool hasTarget) {
    // Zoom and offset stay unchanged here, as there is no command to take them from.
    if (!camera.State->Command) return CameraModes::Enter<FollowModeMarker>(*camera.Entity);
    CameraCommand command = *camera.State->Command;
    // Without a target, the vehicle was removed during the flight.
    if (command.Kind == Kinds::Pose || !hasTarget) return CameraModes::Enter<FreeModeMarker>(*camera.Entity);
    if (command.Kind == Kinds::Follow) {
      // The values are set before Enter adds the marker, so that the mode finds them in place when
      // it begins. The orbit branch keeps the same order.
      camera.Zoom->Curve.SetZoom(command.Zoom);
      camera.Zoom->Curve.SetOffsetNormalized(command.OffsetNormalized);
      CameraModes::Enter<FollowModeMarker>(*camera.Entity);
    } else {
      camera.Orbit->Distance = command.Distance;
      camera.Orbit->Rotation = command.Rotation;
      CameraModes::Enter<OrbitModeMarker>(*camera.Entity);
    }
  }
};

}  // namespace

INSTALL("GameSceneSetup.RegisterSystems", 500, CameraTransitionSystem);

}  // namespace game
