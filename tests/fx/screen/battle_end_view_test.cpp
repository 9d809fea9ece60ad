#include "fx/screen/battle_end_view.h"

#include "battle/camera/camera_pose.h"
#include "battle/camera/modes/camera_modes.h"
#include "battle/world/battle_progress.h"
#include "fx/effect_world.h"

using namespace game;
using test::EffectWorld;

TEST(PosePoints, ShowTheWatchedVehicleFromOneOfThem) {
  EffectWorld world;
  Ref<GameObject> model = GameObject::Create("Model");
  model->GetTransform()->SetPose({10, 0, 0}, Quaternion::Euler(0, 90, 0));
  IEntity& vehicle = world.AddModel(model);
  vehicle.AddComponentOf<CameraTargetMarker>();
  IEntity& camera = world.Engine().CreateEntity("Camera");
  camera.AddComponentOf<CameraTargetPose>();
  world.AddBehaviour<PosePointList>(camera).Points = {{{0, 5, 0}, {}}, {{0, 0, 1}, {0, 10, 0}}};
  Random::Script({0.7});
  world.Engine().CreateEntity("Battle").AddComponentOf<OutcomeRecord>();  // it is over
  const CameraPose& pose = camera.GetComponentOf<CameraTargetPose>().Pose;
  EXPECT_EQ(pose.Position, Vector3(11, 0, 0));
  EXPECT_NEAR(pose.Rotation.EulerAngles().Y, 100, 0.01f);
}
