/*
 * Checks where the camera goes once a battle has ended. Adding an OutcomeRecord to a battle entity
 * triggers the change: a random point from PosePointList is chosen and the camera's pose is
 * derived from it and the watched vehicle. A freely flying spectator is left alone, and an open
 * sight view is closed first.
 */
#include "fx/screen/battle_end_view.h"

#include "battle/camera/camera_component.h"
#include "battle/camera/camera_pose.h"
#include "battle/camera/modes/camera_modes.h"
#include "battle/weapons/sight.h"
#include "battle/world/battle_progress.h"
#include "fx/effect_world.h"
#include "model/vehicle/model_objects.h"
#include "platform/graphics/light.h"

using namespace game;
using test::EffectWorld;

TEST(PosePoints, ShowTheWatchedVehicleFromARandomPoint) {
  EffectWorld world;
  Ref<GameObject> model = GameObject::Create("Model");
  model->GetTransform()->SetPose({10, 0, 0}, Quaternion::Euler(0, 90, 0));
  IEntity& vehicle = world.AddModel(model);
  vehicle.AddComponentOf<CameraTargetMarker>();
  IEntity& camera = world.Engine().CreateEntity("Camera");
  camera.AddComponentOf<CameraTargetPose>();
  world.AddBehaviour<PosePointList>(camera).Points = {{{0, 5, 0}, {}}, {{0, 0, 1}, {0, 10, 0}}};
  // Scripted before the battle ends, because the point is drawn at that moment; 0.7 picks the
  // second of the two.
  Random::Script({0.7});
  world.Engine().CreateEntity("Battle").AddComponentOf<OutcomeRecord>();  // ends the battle
  // Held by reference, so the check after the next frame sees the updated pose.
  const CameraPose& pose = camera.GetComponentOf<CameraTargetPose>().Pose;
  EXPECT_EQ(pose.Position, Vector3(11, 0, 0));
  EXPECT_NEAR(pose.Rotation.EulerAngles().Y, 100, 0.01f);
  model->GetTransform()->SetPosition({20, 0, 0});  // the vehicle is still rolling
  world.Frame();
  // The chosen point stays fixed to the model, so moving the model by 10 moves the pose from 11 to
  // 21.
  EXPECT_EQ(pose.Position, Vector3(21, 0, 0));
}

TEST(PosePoints, LeaveTheViewOfAFlyingSpectator) {
  EffectWorld world;
  world.AddModel(GameObject::Create("Model")).AddComponentOf<CameraTargetMarker>();
  IEntity& camera = world.Engine().CreateEntity("Camera");
  // A pose that no pose point would produce, so any overwrite is noticed.
  camera.AddComponentOf<CameraTargetPose>().Pose.Position = {3, 4, 5};
  camera.AddComponentOf<FreeModeMarker>();
  world.AddBehaviour<PosePointList>(camera).Points = {{{0, 5, 0}, {}}};
  world.Engine().CreateEntity("Battle").AddComponentOf<OutcomeRecord>();
  EXPECT_EQ(camera.GetComponentOf<CameraTargetPose>().Pose.Position, Vector3(3, 4, 5));
  EXPECT_TRUE(camera.HasComponentOf<FreeModeMarker>());
}

TEST(PosePoints, EndTheSightViewAfterTheBattle) {
  EffectWorld world;
  IEntity& vehicle = world.AddModel(GameObject::Create("Model"));
  vehicle.AddComponentOf<CameraTargetMarker>();
  // The part only needs to be some component with a transform, and a Light serves for that.
  vehicle.AddComponentOf<AttachedPartComponent>(
      [](auto& turret) { turret.Part = GameObject::Create("Turret")->AddComponent<Light>(); });
  const Ref<Camera> view = GameObject::Create("Camera")->AddComponent<Camera>();
  IEntity& camera = world.Engine().CreateEntity("Camera");
  camera.AddComponentOf<CameraTargetPose>();
  camera.AddComponentOf<CameraComponent>([&](auto& component) { component.Camera = view; });
  world.AddBehaviour<PosePointList>(camera).Points = {{{0, 5, 0}, {}}};
  IEntity& weapon = world.AddWeapon();
  vehicle.JoinGroup<VehicleGroupComponent>(weapon);
  weapon.AddComponentOf<SceneObjectComponent>(
      [&](auto& scene) { scene.GameObject = weapon.GetComponentOf<MuzzlePoints>().GetGameObject(); });
  weapon.AddComponentOf<SightSettings>();
  weapon.AddComponentIfAbsent<SightState>();
  // Remembered before zooming, as the value that must come back when the battle ends.
  const float wide = view->FieldOfView;
  weapon.AddComponentOf<SightEnteringMarker>();
  // Moves the sight some way into its zoom, so one frame is enough to narrow the view.
  weapon.GetComponentOf<SightState>().Elapsed = 0.3f;
  world.Frame();
  // Without a narrowed view, the later comparison with the wide one would prove nothing.
  ASSERT_LT(view->FieldOfView, wide);

  // The battle ends while the key for the sight is held.
  world.Engine().CreateEntity("Battle").AddComponentOf<OutcomeRecord>();
  world.Frame();
  EXPECT_EQ(view->FieldOfView, wide);
  // Imitates releasing the key. The end of the battle may already have removed or added these
  // markers, hence the tolerant calls.
  weapon.RemoveComponentIfPresent<SightEnteringMarker>();
  weapon.AddComponentIfAbsent<SightLeavingMarker>();
  world.Run(1);
  // The model stands unrotated at the origin, so the local point is also the world position.
  EXPECT_EQ(view->GetTransform()->Position(), Vector3(0, 5, 0));
  EXPECT_EQ(view->FieldOfView, wide);
  EXPECT_FALSE(camera.HasComponentOf<FollowModeMarker>() || weapon.HasComponentOf<SightLeavingMarker>());
}
