/*
 * Flies a camera by keys and mouse and keeps it away from walls and ground. When the mode starts,
 * the settings take over the camera's target pose. In each late frame, the input turns and moves
 * that stored pose, `ResolveMove` corrects the new position, and a changed result is copied back
 * to the target. A pose request with the frame time follows in either case.
 */
#include "battle/camera/modes/free_camera.h"

#include "battle/camera/modes/camera_modes.h"
#include "battle/input/action_names.h"
#include "battle/input/input_service.h"
#include "framework/system.h"
#include "platform/physics/physics.h"
#include "services/math/game_layers.h"

namespace game {

REGISTER(FreeCameraSettings);

// Tests the six world axes one after the other. Each hit shortens the move, so the later axes test
// what is left of it.
Vector3 FreeCamera::ResolveMove(const Vector3& from, Vector3 to) {
  RaycastHit hit;
  for (const Vector3& direction :
       {Vector3::Right, Vector3::Left, Vector3::Up, Vector3::Down, Vector3::Forward, Vector3::Back}) {
    if (Vector3::Dot(direction, to - from) <= 0) continue;
    // The line starts one metre behind the camera, so it still crosses a surface that the camera
    // touches.
    if (Physics::Linecast(from - direction, from + direction * Clearance, hit, LayerMasks::Ground)) {
      // Keeps only the motion along the wall: a move of (1, 0, 1) against a wall facing -X becomes
      // (0, 0, 1).
      to -= hit.Normal * Vector3::Dot(hit.Normal, to - from);
    }
  }
  // Starts above the end point to find ground that the move has just entered. With ground at 10 m,
  // an end at 11.5 m is lifted to 12 m.
  if (Physics::Linecast(to + Vector3::Up, to + Vector3::Down * Clearance, hit, LayerMasks::Ground)) {
    to.Y = hit.Point.Y + Clearance;
  }
  return to;
}

namespace {

/// Flies the camera by keys and mouse, independently of the vehicles.
class FreeCameraSystem : public EntityLookup {
  using Keys = FreeCameraActions;

 public:
  struct CameraNode : Node {
    Has<FreeModeMarker> Mode;
    Has<FreeCameraSettings> Settings;
    Has<CameraTargetPose> Target;
  };

  FreeCameraSystem() {
    On<&FreeCameraSystem::AdoptTargetPose>();
    On<&FreeCameraSystem::Update>();
  }

  void AdoptTargetPose(ComponentAddedEvent&, CameraNode& camera) { camera.Settings->Pose = camera.Target->Pose; }

  void Update(LateFrameEvent& event, CameraNode& camera) {
    FreeCameraSettings& settings = *camera.Settings;
    float slow = IsHeld(CameraActions::Slow) ? settings.SlowFactor : 1;
    // Both keys can act together: with the default settings, 13 * 0.5 * 4 gives 26 m/s.
    float speed = settings.MoveSpeed * slow * (IsHeld(CameraActions::Boost) ? settings.BoostFactor : 1);
    if (InputService->IsActionTriggered(Keys::ToggleLevel)) settings.LevelMove = !settings.LevelMove;

    Vector3 angles = Turn(settings, slow * event.DeltaTime, slow * PointerAxes::Seconds);
    Quaternion rotation = Quaternion::Euler(angles);
    // A level move uses only the yaw, so looking down does not steer the camera into the ground.
    Vector3 move = (settings.LevelMove ? Quaternion::Euler(0, angles.Y, 0) : rotation) * MoveInput();
    // Stops diagonal moves from being faster, but leaves weaker input as it is.
    if (move.SqrMagnitude() > 1) move.Normalize();
    // This refers to the stored pose, so `next` has to be complete before that pose is
    // overwritten.
    const Vector3& from = settings.Pose.Position;
    CameraPose next{FreeCamera::ResolveMove(from, from + move * (speed * event.DeltaTime)), rotation};

    CameraPoseRequest& request = CameraPoseRequest::Shared();
    request.DeltaTime = event.DeltaTime;
    if (!next.Equals(settings.Pose)) {
      settings.Pose = camera.Target->Pose = next;
      request.PositionSpeed = settings.PositionSpeed;
      request.RotationSpeed = settings.RotationSpeed;
    }
    ScheduleEventOnNode(request, camera);
  }

  static inline Injected<IInputService> InputService;

 private:
  static bool IsHeld(std::string_view action) { return InputService->IsActionHeld(action); }
  // Gives 1, -1, or 0 if both or neither are held.
  static float Between(std::string_view less, std::string_view more) {
    return static_cast<float>(IsHeld(more) - IsHeld(less));
  }

  static Vector3 Turn(const FreeCameraSettings& settings, float time, float mouseTime) {
    float pitch = Between(Keys::PitchUp, Keys::PitchDown) * 0.5f * time;
    float yaw = Between(Keys::YawLeft, Keys::YawRight) * 0.5f * time;
    if (InputService->IsActionHeldWithMouse(Keys::MouseLook, PointerAxes::RightButton)) {
      pitch -= InputService->ActionValue(CameraActions::UpDown) * mouseTime;
      yaw += InputService->ActionValue(CameraActions::Sideways) * mouseTime;
    }
    Vector3 angles = settings.Pose.Rotation.EulerAngles();
    // Brings the pitch into a range around zero before the clamp: 350 becomes -10. Otherwise, a
    // slight look upwards would jump to the largest downward pitch.
    float turned = std::fmod(angles.X + pitch * settings.PitchRate + 180, 360.0f) - 180;
    return {Mathf::Clamp(turned, settings.MinPitch, settings.MaxPitch),
            std::fmod(angles.Y + yaw * settings.YawRate + 360, 360.0f), 0};
  }

  static Vector3 MoveInput() {
    float up = InputService->AxisValue(Keys::Up, false) - InputService->AxisValue(Keys::Down, false) +
               InputService->AxisValue(Keys::SecondUp, true) - InputService->AxisValue(Keys::SecondDown, true);
    return {Between(Keys::Left, Keys::Right), up, Between(Keys::Back, Keys::Forward)};
  }
};

}  // namespace

INSTALL("GameSceneSetup.RegisterSystems", 500, FreeCameraSystem);

}  // namespace game
