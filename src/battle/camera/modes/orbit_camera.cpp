/*
 * Turns a camera around the watched vehicle by mouse and changes its distance by the wheel.
 * `OrbitCameraState` keeps the rotation and distance that the player chose, while obstacles change
 * only the pose calculated from them. The camera therefore gets its chosen distance back once the
 * view is free. `OrbitPose` applies the same obstacle rules to a given rotation and distance,
 * without input.
 */
#include "battle/camera/modes/orbit_camera.h"

#include "battle/camera/modes/camera_modes.h"
#include "battle/input/action_names.h"
#include "battle/input/input_service.h"
#include "framework/system.h"
#include "platform/physics/physics.h"
#include "services/math/game_layers.h"

namespace game {

REGISTER(OrbitCameraState);

using Config = OrbitCameraConfig;

// Pitch is wrapped before it is clamped, so 350 counts as -10 degrees. Yaw may be negative by up
// to a full turn: -10 becomes 350. Roll is dropped.
Vector3 CameraOrbitMath::ClampAngles(const Vector3& angles, float minPitch, float maxPitch) {
  float pitch = std::fmod(angles.X + 180, 360.0f) - 180;
  return {Mathf::Clamp(pitch, minPitch, maxPitch), std::fmod(angles.Y + 360, 360.0f), 0};
}

CameraPose CameraOrbitMath::OrbitPose(const Transform& target, float distance, const Quaternion& rotation) {
  Quaternion view = Quaternion::Euler(ClampAngles(rotation.EulerAngles()));
  Vector3 wanted = target.Position() + view * Vector3(0, 0, -distance);
  return {ResolveObstruction(target.Position(), wanted, Config::MaxDistance), view};
}

Vector3 CameraOrbitMath::ResolveObstruction(const Vector3& target, Vector3 wanted, float reference) {
  RaycastHit hit;
  if (Physics::Linecast(target, wanted, hit, LayerMasks::Ground)) wanted = hit.Point;
  // Pulls the camera towards the target even without a hit, so it never sits directly on the point
  // that the line reached.
  wanted -= (wanted - target).Normalized() * Config::Clearance;
  if (Physics::Linecast(wanted, wanted - Vector3::Up * Config::Clearance, hit, LayerMasks::Ground)) {
    wanted.Y = hit.Point.Y + Config::Clearance;
  }
  float distance = Vector2::Distance({wanted.X, wanted.Z}, {target.X, target.Z});
  // The closer the camera is horizontally, the higher it rises: by nothing at the reference
  // distance, and by half of `Lift` at half of it.
  wanted.Y += (1 - distance / reference) * Config::Lift;
  return wanted;
}

namespace {

/// Turns the camera around the vehicle that it watches.
class OrbitCameraSystem : public EntityLookup {
 public:
  struct CameraNode : Node {
    Has<OrbitModeMarker> Mode;
    Has<OrbitCameraState> Orbit;
    Has<CameraTargetPose> Pose;
  };
  struct TargetNode : Node {
    Has<CameraTargetMarker> IsWatched;
    Has<GameObjectComponent> View;
  };

  OrbitCameraSystem() { On<&OrbitCameraSystem::Update>(); }

  void Update(LateFrameEvent& event, CameraNode& camera, All<TargetNode> target) {
    OrbitCameraState& orbit = *camera.Orbit;
    float turn = PointerAxes::Seconds * (InputService->IsActionHeld(CameraActions::Slow) ? Config::SlowFactor : 1);
    Vector3 angles = orbit.Rotation.EulerAngles();
    angles.X -= InputService->ActionValue(CameraActions::UpDown) * turn * Config::PitchRate;
    angles.Y += InputService->ActionValue(CameraActions::Sideways) * turn * Config::YawRate;
    orbit.Rotation = Quaternion::Euler(CameraOrbitMath::ClampAngles(angles));
    // Each unit of the wheel divides or multiplies the distance by 3, so zooming feels the same
    // near and far. Opposite inputs cancel out unless a limit was reached.
    orbit.Distance = Mathf::Clamp(orbit.Distance * std::pow(3.0f, -InputService->ActionValue(CameraActions::Wheel)),
                                  Config::MinDistance, Config::MaxDistance);

    Vector3 centre = target->View->GameObject->GetTransform()->Position();
    Vector3 wanted = centre + orbit.Rotation * Vector3(0, 0, -orbit.Distance);
    // Only the pose gets the corrected position; writing it into the orbit state would make every
    // obstacle shorten the distance for good.
    camera.Pose->Pose = {CameraOrbitMath::ResolveObstruction(centre, wanted, Config::MaxDistance), orbit.Rotation};
    ScheduleEventOnNode(
        CameraPoseRequest::Shared().Follow(Config::PositionSpeed, Config::RotationSpeed, event.DeltaTime), camera);
  }

  static inline Injected<IInputService> InputService;
};

}  // namespace

INSTALL("GameSceneSetup.RegisterSystems", 500, OrbitCameraSystem);

}  // namespace game
