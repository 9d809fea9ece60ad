/*
 * Gives the camera a last view of the watched vehicle once the battle has an outcome. `BeginView`
 * takes the camera out of its modes and adds the index component. That addition triggers the
 * random choice, and then the first placement in the late handlers. From then on `StayWithTarget`
 * repeats the placement in late frames while the target still moves and no camera mode is active.
 */
#include "fx/screen/battle_end_view.h"

#include "battle/camera/camera_pose.h"
#include "battle/camera/modes/camera_modes.h"
#include "battle/camera/modes/sight_camera.h"
#include "battle/world/battle_progress.h"
#include "framework/system.h"
#include "model/vehicle/model_objects.h"

namespace game {

REGISTER(PosePointList);

namespace {

class EffectPoseSystem : public EntityLookup {
 public:
  struct VariantNode : Node {
    Has<PosePointList> List;
    Has<PosePointIndex> Choice;
  };
  struct CameraNode : VariantNode {
    Has<CameraTargetPose> Target;
  };
  struct RestingNode : CameraNode {  // excludes spectators: they have a view of their own
    Lacks<FollowModeMarker> DoesNotFollow;
    Lacks<OrbitModeMarker> DoesNotOrbit;
    Lacks<FreeModeMarker> IsNotFlown;
    Lacks<TransitionMarker> HasArrived;
    Lacks<SightModeMarker> IsNoSight;
  };
  // The missing index makes the view start once: after `BeginView` has added it, the camera no
  // longer matches.
  struct WaitingNode : Node {
    Has<PosePointList> List;
    Lacks<PosePointIndex> HasNoChoice;
    Lacks<FreeModeMarker> IsNotFlown;  // a flying spectator keeps the view
  };
  struct ResultNode : Node {
    Has<OutcomeRecord> Outcome;
  };
  struct TargetNode : Node {
    Has<CameraTargetMarker> IsWatched;
    Has<SceneObjectComponent> Model;
  };

  EffectPoseSystem() {
    On<&EffectPoseSystem::BeginView>();
    On<&EffectPoseSystem::PickRandomVariant>();
    OnLate<&EffectPoseSystem::PlaceAtPosePoint>();  // late, because it needs the index that `PickRandomVariant` chooses
    OnLate<&EffectPoseSystem::StayWithTarget>();
  }

  void BeginView(ComponentAddedEvent&, ResultNode&, All<NodeList<TargetNode>> targets, All<WaitingNode> camera) {
    if (targets.empty()) return;
    SightSavedPose::End(*camera->Entity);
    CameraModes::Leave(*camera->Entity);  // from now on only this system moves it
    // Added last, because this starts the choice and the placement, which count on the modes being
    // over.
    camera->Entity->AddComponentOf<PosePointIndex>();
  }
  void PickRandomVariant(ComponentAddedEvent&, VariantNode& node) {
    node.Choice->Index = Random::Range(0, static_cast<int>(node.List->Points.size()));
  }
  void PlaceAtPosePoint(ComponentAddedEvent&, CameraNode& camera, All<TargetNode> target) { Place(camera, *target); }
  /// Follows the vehicle, which can roll on for a while.
  void StayWithTarget(LateFrameEvent& event, RestingNode& camera, All<TargetNode> target) {
    const Vector3 place = target->Model->GameObject->GetTransform()->Position();
    constexpr float standing = 0.05f;  // m/s
    // The limit grows with the frame time, so it is a speed and not a distance: at 0.02 s per
    // frame, the target must have moved more than 0.001 m.
    const bool hasMoved = Vector3::Distance(place, lastPlace) > standing * event.DeltaTime;
    lastPlace = place;
    if (hasMoved) Place(camera, *target);
  }

 private:
  void Place(CameraNode& camera, const TargetNode& target) {
    // Without points the index has nothing to select, so the pose stays as it is.
    if (camera.List->Points.empty()) return;
    const PosePoint& point = At(camera.List->Points, camera.Choice->Index);
    const Transform& place = *target.Model->GameObject->GetTransform();
    // The offset turns with the target, but the angles are added axis by axis: a point with a yaw
    // of 225 on a target with a yaw of 90 gives 315.
    camera.Target->Pose = {place.Rotation() * point.Offset + place.Position(),
                           Quaternion::Euler(point.EulerAngles + place.EulerAngles())};
    ScheduleEventOnNode(CameraPoseRequest::Shared(), camera);
  }

  // Where the target was in the previous call of `StayWithTarget`. The system holds one value, not
  // one per camera.
  Vector3 lastPlace;
};

}  // namespace

INSTALL("EffectsInstaller.Install", 500, EffectPoseSystem);

}  // namespace game
