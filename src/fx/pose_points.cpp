/*
 * Gives an entity with a PosePointList a random point of that list and, if it also has a
 * CameraTargetPose, sets this pose relative to the watched object. The index must be picked before
 * PlaceAtPosePoint reads it.
 */
#include "fx/pose_points.h"

#include "battle/camera_input/camera_modes.h"
#include "battle/camera_input/camera_pose.h"
#include "framework/system.h"
#include "fx/vehicle_model/model_objects.h"

namespace game {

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
  struct TargetNode : Node {
    Has<CameraTargetMarker> IsWatched;
    Has<SceneObjectComponent> Model;
  };

  EffectPoseSystem() {
    On<&EffectPoseSystem::PickRandomVariant>();
    On<&EffectPoseSystem::PlaceAtPosePoint>();  // comes second, by its name
  }

  void PickRandomVariant(ComponentAddedEvent&, VariantNode& node) {
    node.Choice->Index = Random::Range(0, static_cast<int>(node.List->Points.size()));
  }
  void PlaceAtPosePoint(ComponentAddedEvent&, CameraNode& camera, All<TargetNode> target) {
    // Without points there is nothing to look up: the pose stays as it is and no request is
    // scheduled.
    if (camera.List->Points.empty()) return;
    const PosePoint& point = At(camera.List->Points, camera.Choice->Index);
    const Transform& place = *target->Model->GameObject->GetTransform();
    // The offset is in the target's own axes: if the target has turned by 180 degrees about the
    // vertical, (1, 2, -5) becomes (-1, 2, 5) before its position is added. The angles are added
    // axis by axis.
    camera.Target->Pose = {place.Rotation() * point.Offset + place.Position(),
                           Quaternion::Euler(point.EulerAngles + place.EulerAngles())};
    ScheduleEventOnNode(CameraPoseRequest::Shared(), camera);
  }
};

}  // namespace

INSTALL("EffectsInstaller.Install", 500, EffectPoseSystem);

}  // namespace game
