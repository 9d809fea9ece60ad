/*
 * Carries another object along with the camera by applying the camera's change of pose in each
 * late frame. The last pose is kept in a component that exists as long as the companion component
 * does.
 */
#include "extras/battle/camera/camera_companion.h"

#include "battle/camera/camera_pose.h"
#include "battle/vehicle/safe_physics.h"
#include "framework/system.h"

namespace game {

REGISTER(CameraCompanion);

namespace {

class CameraCompanionSystem : public EntityLookup {
 public:
  struct CompanionNode : Node {
    Has<TransformComponent> Place;
    Has<CameraCompanion> Companion;
  };
  struct TrackedNode : CompanionNode {
    Has<TrackedCameraPose> Tracked;
  };

  CameraCompanionSystem() {
    On<&CameraCompanionSystem::CaptureTrackedPose>();
    On<&CameraCompanionSystem::ForgetTrackedPose>();
    OnLate<&CameraCompanionSystem::TrackCamera>();
  }

  // Records the pose at once, so that the first late frame measures a real change and not the
  // distance from a default pose.
  void CaptureTrackedPose(ComponentAddedEvent&, CompanionNode& camera) {
    camera.Entity->AddComponentOf<TrackedCameraPose>([&](auto& tracked) { Track(tracked, *camera.Place->Transform); });
  }
  void ForgetTrackedPose(ComponentRemovedEvent&, CompanionNode& camera) {
    camera.Entity->RemoveComponentIfPresent<TrackedCameraPose>();
  }
  void TrackCamera(LateFrameEvent&, TrackedNode& camera) {
    // Must be a copy, because the next line overwrites the tracked pose.
    const TrackedCameraPose before = *camera.Tracked;
    Track(*camera.Tracked, *camera.Place->Transform);
    Transform& companion = *camera.Companion->Transform;
    PhysicsUtil::SetPositionSafe(companion, companion.Position() + (camera.Tracked->Position - before.Position));
    // This is the turn in world space since the last frame, so it is multiplied from the left. If
    // the camera's yaw goes from 10 to 15 degrees, a companion at 100 goes to 105.
    const Quaternion turn = camera.Tracked->Rotation * Quaternion::Inverse(before.Rotation);
    PhysicsUtil::SetRotationSafe(companion, turn * companion.Rotation());
  }

 private:
  static void Track(TrackedCameraPose& tracked, const Transform& place) {
    tracked.Position = place.Position();
    tracked.Rotation = place.Rotation();
  }
};
INSTALL("GameSceneSetup.RegisterSystems", 500, CameraCompanionSystem);

}  // namespace
}  // namespace game
