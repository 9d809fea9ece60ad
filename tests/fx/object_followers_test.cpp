/*
 * Tests small scene behaviours one at a time by building a Runtime or EffectWorld, triggering the
 * behaviour with frames or added components, and reading back transforms, colours or poses. Where
 * the behaviour draws a random number, Random::Script fixes it before the step that consumes it,
 * so exact results can be expected.
 */
#include "fx/object_followers.h"

#include "battle/camera_input/camera_modes.h"
#include "battle/camera_input/camera_pose.h"
#include "fx/distance_check.h"
#include "fx/effect_placement.h"
#include "fx/effect_world.h"
#include "fx/hue_cycle.h"
#include "fx/pose_points.h"
#include "fx/vehicle_model/paint_shader.h"
#include "platform/graphics/material.h"
#include "platform/graphics/shader.h"
#include "platform/machine/testing.h"

using namespace game;
using test::EffectWorld;
using test::Named;

namespace {

const std::string HueShader = Shader::Define({.Name = "HueTest"});

// Keeps the sound passed to the spawn hook, which gives the test a way to reach the spawned
// object.
class Bell : public EffectSpawner {
 public:
  FIELDS(EffectSpawner)
  Ref<AudioSource> Heard;
  void OnEffectSpawned(const Ref<AudioSource>& sound) override { Heard = sound; }
};

}  // namespace

TEST(DistanceCheck, IsStrict) {
  Runtime runtime;
  auto check = GameObject::Create("Vehicle")->AddComponent<DistanceCheck>();
  EXPECT_FALSE(check->IsWithin(5));  // not enabled
  check->Enabled = true;
  // Without a Target the check acts as if the distance were 0, so 5 passes and 0 fails the strict
  // comparison.
  EXPECT_TRUE(check->IsWithin(5));
  EXPECT_FALSE(check->IsWithin(0));
  check->Target = GameObject::Create("Viewer")->GetTransform();
  check->Target->SetPosition({10, 0, 0});
  // The viewer is exactly 10 away: 10 is not less than 10, but it is less than 10.1.
  EXPECT_FALSE(check->IsWithin(10));
  EXPECT_TRUE(check->IsWithin(10.1f));
}

TEST(ObjectFollowers, StandUprightAndFollowTheMouse) {
  Runtime runtime;
  Ref<GameObject> flag = GameObject::Create("Flag"), star = GameObject::Create("Star");
  flag->AddComponent<KeepUpright>();
  star->GetTransform()->SetPosition({0, 0, 10});
  auto follower = star->AddComponent<CursorFollower>();
  follower->Target = star->GetTransform();
  // Pointer x 860 plus the offset 100 gives 960, the middle of a screen 1920 wide, so the star
  // should end straight ahead of the camera, at the camera's x and its own old depth of 10.
  follower->Offset = {100, 0, 0};
  flag->GetTransform()->SetRotation(Quaternion::Euler(30, 40, 50));
  MovePointer(860, 540);
  runtime.Frame(0.1f);
  EXPECT_EQ(flag->GetTransform()->Rotation(), Quaternion::Identity);
  EXPECT_EQ(star->GetTransform()->Position(), Vector3(0, 0, 10));  // there is no camera yet
  Ref<Camera> camera = GameObject::Create(std::string(CursorFollower::CameraName))->AddComponent<Camera>();
  camera->GetTransform()->SetPosition({3, 0, 0});
  runtime.Advance(5, 0.05f);
  EXPECT_NEAR(Vector3::Distance(star->GetTransform()->Position(), {3, 0, 10}), 0, 0.01f);
}

TEST(EffectSpawner, TellsItsSound) {
  EffectWorld world;
  world.AddMap();
  Ref<Bell> bell = GameObject::Create("Bell")->AddComponent<Bell>();
  // The prefab needs an AudioSource, because that is what the spawner hands to the hook.
  bell->EffectPrefab =
      GameObject::Prefab("Ring", [](GameObject& object) { object.AddComponent<AudioSource>(); })->GetTransform();
  bell->SpawnAt({1, 2, 3});
  ASSERT_TRUE(bell->Heard);
  EXPECT_EQ(bell->Heard->GetTransform()->Position(), Vector3(1, 2, 3));
  EXPECT_TRUE(bell->Heard->GetGameObject()->ActiveSelf());
}

TEST(PosePoints, ShowTheWatchedVehicleFromOneOfThem) {
  EffectWorld world;
  IEntity& vehicle = world.Engine().CreateEntity("Vehicle");
  Ref<GameObject> model = GameObject::Create("Model");
  model->GetTransform()->SetPose({10, 0, 0}, Quaternion::Euler(0, 90, 0));
  vehicle.AddComponentOf<SceneObjectComponent>([&](auto& scene) { scene.GameObject = model; });
  vehicle.AddComponentOf<CameraTargetMarker>();
  IEntity& camera = world.Engine().CreateEntity("Camera");
  camera.AddComponentOf<CameraTargetPose>();
  camera.AddComponentOf<PosePointList>([](PosePointList& list) {
    list.Points = {{{0, 5, 0}, {}}, {{0, 0, 1}, {0, 10, 0}}};
  });
  // Must come before PosePointIndex is added, since adding it draws the point. With two points,
  // 0.7 selects the second.
  Random::Script({0.7});
  camera.AddComponentOf<PosePointIndex>();
  const CameraPose& pose = camera.GetComponentOf<CameraTargetPose>().Pose;
  // The vehicle's yaw of 90 turns the local offset (0, 0, 1) into (1, 0, 0), which is added to x =
  // 10. The yaws add up too: 90 + 10 = 100.
  EXPECT_EQ(pose.Position, Vector3(11, 0, 0));
  EXPECT_NEAR(pose.Rotation.EulerAngles().Y, 100, 0.01f);
}

TEST(HueCycle, StartsAgainAtRed) {
  Runtime runtime;
  auto cycle = GameObject::Create("Paint")->AddComponent<HueCycleMaterials>();
  Ref<Material> paint = New<Material>(Shader::Find(HueShader));
  cycle->AddMaterial(paint);
  Random::Script({0.99});
  runtime.Frame(0.02f);
  EXPECT_EQ(paint->GetColor(PaintShaderIds::PaintColor), Color::HSVToRGB(0.99f, 1, 1));
  // The hue runs past the end of its range here and restarts at exactly 0, without carrying over a
  // remainder.
  runtime.Frame(0.02f);
  EXPECT_EQ(paint->GetColor(PaintShaderIds::PaintColor), Color::HSVToRGB(0, 1, 1));
}
