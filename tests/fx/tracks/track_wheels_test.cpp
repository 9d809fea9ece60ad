/*
 * Checks how wheels and tracks follow the ground, from bare geometry up to a driven tank. The
 * first fixture builds two wheels by hand and steps them directly, so the expected heights can be
 * worked out on paper. The second assembles a vehicle from components, writes contact and velocity
 * into its tracks, lets the world run and reads distance, scroll and speed. The last tests drive a
 * whole tank onto a raised strip and place a single follower bone.
 */
#include "fx/tracks/track_wheels.h"

#include "battle/camera/distance_check.h"
#include "battle/vehicle/body/combined_parts.h"
#include "battle/vehicle/body/vehicle_body.h"
#include "battle/vehicle/driving/chassis.h"
#include "battle/vehicle/driving/track.h"
#include "fx/effect_world.h"
#include "fx/tracks/track_visuals.h"
#include "model/options/game_settings.h"
#include "model/vehicle/model_parts.h"
#include "platform/graphics/shader.h"
#include "platform/graphics/skinned_mesh_renderer.h"
#include "platform/machine/testing.h"
#include "render/materials/paint_shader.h"

using namespace game;
using test::BattleVehicle;
using test::EffectWorld;

namespace {

/// Two wheels with a radius of 0.5 m and a distance of one metre. Their model stands at y = 0.
class TrackWheelsTest : public testing::Test {
 protected:
  TrackWheelsTest() {
    model = GameObject::Create("Model")->GetTransform();
    for (float z : {0.5f, -0.5f}) {
      Ref<Transform> bone = GameObject::Create("Wheel")->GetTransform();
      bone->SetParent(model);
      track.Wheels.emplace_back(Vector3(0, 0, z), bone, Vector3(0, 0.5f, 0));
    }
    // The pair points into the vector, so it is made after both wheels are in; a later
    // emplace_back could move them and leave the pointers dangling.
    track.Pairs.push_back({&track.Wheels[0], &track.Wheels[1], 1});
    track.RayLift = track.Droop = 1;
  }
  // The size is the full extent, so a centre at y = -5 with a height of 10 puts the top at 0.
  void Box(const Vector3& centre, const Vector3& size) {
    GameObject::Create("Box", [&](GameObject& box) {
      box.Layer = 11;
      box.GetTransform()->SetPosition(centre);
      box.AddComponent<BoxCollider>()->Size = size;
    });
  }
  // A frame lasts 0.1 s, so a wheel moves at most speed * 0.1 m per call: at 1000 it arrives at
  // once, at 1 it covers 0.1 m.
  void Update(float speed = 1000) {
    runtime.Frame(0.1f);
    track.Update(model, speed, 1.04f);
  }
  // On ground level with the model a bone stands one radius above it, which is taken off here. A
  // wheel that hangs lower gives a negative height.
  float Height(int wheel) const { return At(track.Wheels, wheel).Bone->LocalPosition().Y - 0.5f; }

  Runtime runtime;
  Ref<Transform> model;
  TrackWheels track;
};

}  // namespace

TEST_F(TrackWheelsTest, WheelsTouchTheGroundAndHangDownInTheAir) {
  Update();
  EXPECT_FLOAT_EQ(Height(0), -1) << "in the air";
  // There is still no ground, so the return from -1 to 0 comes from the tilt alone.
  model->SetRotation(Quaternion::Euler(0, 0, 90));
  Update();
  EXPECT_NEAR(Height(0), 0, 1e-5f) << "on the side";
  model->SetRotation(Quaternion::Identity);
  Box({0, -5, 0}, {20, 10, 20});
  Update(1);
  EXPECT_FLOAT_EQ(Height(0), 0);
  // The ground is now 0.3 m too low. The slow step covers 0.1 m of that, the fast one after it the
  // rest.
  model->SetPosition({0, 0.3f, 0});
  Update(1);
  EXPECT_FLOAT_EQ(Height(0), -0.1f) << "on their way down, at 1 m/s";
  Update();
  EXPECT_NEAR(Height(1), -0.3f, 1e-5f);
}

TEST_F(TrackWheelsTest, TrackRaisesTheLowerNeighbour) {
  Box({0, -0.5f, 0.5f}, {1, 1, 0.2f});  // below the first wheel only
  runtime.Frame(0.1f);
  track.UpdateWithoutPairs(model, 1000, 1.04f);
  EXPECT_FLOAT_EQ(Height(0), 0);
  // Nothing lies below the second wheel, which alone would hang at -1. A track of 1.04 m across a
  // level gap of 1 m allows a height difference of sqrt(1.0816 - 1), about 0.286 m, and holds it
  // there.
  EXPECT_NEAR(Height(1), -std::sqrt(1.04f * 1.04f - 1), 1e-5f);
}

TEST_F(TrackWheelsTest, BothWheelsRiseOverAKerbBetweenThem) {
  Box({0, -5, 0}, {20, 10, 20});
  // The kerb sticks out 0.1 m above the ground and spans z from -0.1 to 0.1. Straight below the
  // wheel centres at 0.5 and -0.5 the ground is flat, so only the space between them can raise the
  // wheels.
  Box({0, 0, 0}, {4, 0.2f, 0.2f});
  Update();
  EXPECT_NEAR(Height(0), 0.1f, 1e-4f);
  EXPECT_NEAR(Height(1), 0.1f, 1e-4f);
}

namespace {

/// A vehicle without physics. The tests set the movement of its tracks.
class TrackVisualsTest : public testing::Test {
 protected:
  TrackVisualsTest() {
    settings = model->AddComponent<TrackVisualSettings>();
    wheel = model->Child("Wheel")->GetTransform();
    // Both tracks share one bone. The angle expected of it follows from the left radius: 2.5 m /
    // 0.5 m = 5 rad, about 286.48 degrees.
    settings->LeftWheels.SpinningWheels = settings->RightWheels.SpinningWheels = {wheel};
    settings->LeftWheels.SpinningRadii = {0.5f};
    settings->RightWheels.SpinningRadii = {0};
    Ref<MeshRenderer> renderer = model->AddComponent<MeshRenderer>();
    Ref<Material> material = New<Material>(Shader::Find(Shader::Define({.Name = "Hull"})));
    material->SetName("HullTRACKS");
    renderer->SetMaterial(material);

    vehicle.AddComponentOf<SceneObjectComponent>([&](auto& scene) { scene.GameObject = model; });
    vehicle.AddComponentOf<PartRendererComponent>([&](auto& part) { part.Renderer = renderer; });
    vehicle.AddComponentOf<ChassisComponent>();
    vehicle.AddComponentOf<SpeedLimitComponent>([](auto& limits) { limits.MaxSpeed = 10; });
    vehicle.AddComponentOf<SpeedConfigComponent>([](auto& speed) { speed.Acceleration = 4; });
    vehicle.AddComponentOf<RigidbodyComponent>([](auto& body) {
      body.Rigidbody = GameObject::Create("Body")->AddComponent<Rigidbody>();
      body.Rigidbody->UseGravity = false;
    });
    vehicle.AddComponentOf<TracksComponent>([](auto& tracks) { tracks.Left.Side = -1, tracks.Right.Side = 1; });
    vehicle.AddComponent(settings);
    Ref<DistanceCheck> check = model->AddComponent<DistanceCheck>();
    check->Enabled = true;
    check->Target = viewer;
    vehicle.AddComponent(check);
    vehicle.AddComponentOf<PartsShownMarker>();
  }
  TracksComponent& Tracks() { return vehicle.GetComponentOf<TracksComponent>(); }
  void Touch(const Vector3& velocity) {
    for (Track* track : {&Tracks().Left, &Tracks().Right}) track->ContactCount = 5, track->BodyVelocity = velocity;
  }

  EffectWorld world;
  Ref<GameObject> model = GameObject::Create("Model");
  Ref<Transform> viewer = GameObject::Create("Viewer")->GetTransform(), wheel;
  Ref<TrackVisualSettings> settings;
  IEntity& vehicle = world.Engine().CreateEntity("Vehicle");
};

}  // namespace

TEST_F(TrackVisualsTest, TracksMoveAsFastAsTheGroundBelowThem) {
  Touch({0, 0, 2});
  world.Run(2.5f);
  EXPECT_NEAR(settings->LeftTrackDistance, 2.5f, 1e-3f);
  const Color scroll = settings->TrackMaterial->GetColor(PaintShaderIds::TrackScroll);
  EXPECT_NEAR(scroll.R, -0.5f, 1e-3f);
  EXPECT_NEAR(scroll.G, -0.5f, 1e-3f);
  EXPECT_NEAR(Quaternion::Angle(wheel->LocalRotation(), Quaternion::AngleAxis(286.48f, Vector3::Right)), 0, 0.2f);

  // Contact and velocity stay set, so a distance that no longer grows is due to the viewer alone.
  viewer->SetPosition({0, 0, 60});
  world.Run(1);
  EXPECT_NEAR(settings->LeftTrackDistance, 2.5f, 1e-3f) << "too far away to see";
}

TEST_F(TrackVisualsTest, TracksFollowTheControlsInTheAir) {
  ChassisComponent& chassis = vehicle.GetComponentOf<ChassisComponent>();
  // Without contact the axes decide the speed. At an acceleration of 4 the left track has 4 after
  // one second; after four it would have 16 but is held at the limit of 10.
  chassis.EffectiveMoveAxis = 1;
  chassis.EffectiveTurnAxis = 1;  // to the right, so the left track is faster
  world.Run(1);
  EXPECT_NEAR(Tracks().Left.Speed, 4, 0.1f);
  world.Run(3);
  EXPECT_FLOAT_EQ(Tracks().Left.Speed, 10);
  EXPECT_FLOAT_EQ(Tracks().Right.Speed, 5);

  // Now the tracks touch the ground under a body that stands still, while the move axis is still
  // 1.
  Touch({});
  chassis.EffectiveTurnAxis = 0;
  world.Run(4);
  EXPECT_FLOAT_EQ(Tracks().Left.Speed, 0.05f) << "before a wall they slip";
}

TEST(TracksOfAVehicle, WheelsTurnAndStayOnTheGround) {
  EffectWorld world;
  world.LevelGround();
  world.Ground({-1.2f, 0, 15}, {1, 0.3f, 14});  // 15 cm high, below the left track
  world.AddMap();
  BattleVehicle tank = world.Add({.IsOwn = true});
  const TrackWheels& left = tank.Vehicle->GetComponentOf<TrackWheelsComponent>().Left;
  auto bottom = [&](const TrackWheel& wheel) { return wheel.Bone->Position().Y - 0.43f; };
  world.Run(1);
  for (const TrackWheel& wheel : left.Wheels) EXPECT_NEAR(bottom(wheel), 0, 0.02f);

  Press(KeyCode::W);
  // The strip begins at z = 8, so at 11 the tank is well onto it. The frame limit ends the loop if
  // it never gets there, and the 3 s afterwards let it settle before heights are measured.
  for (int i = 0; i < 600 && tank.Position().Z < 11; ++i) world.Frame();
  Release(KeyCode::W);
  world.Run(3);
  EXPECT_GT(left.Distance, 5);
  const auto& hull =
      dynamic_cast<SkinnedMeshRenderer&>(*tank.Vehicle->GetComponentOf<PartRendererComponent>().Renderer);
  EXPECT_EQ(hull.Bones.size(), hull.SharedMesh->Bindposes().size()) << "each moves what is seen of it";
  // The angle adds up over full turns instead of wrapping at 360; the ratio checked for the
  // rollers needs this.
  EXPECT_GT(left.SpinningWheels[0].LastAngle, 360);
  ASSERT_EQ(left.Followers.size(), 2u);
  for (const WheelFollower& roller : left.Followers) {
    EXPECT_NEAR(roller.LastAngle, left.SpinningWheels[0].LastAngle * 4, 30) << "it is smaller";
    EXPECT_NEAR(roller.Bone->Position().Y - roller.Reference->Bone->Position().Y, 0.31f, 0.01f);
  }
  for (const TrackWheel& wheel : left.Wheels) EXPECT_NEAR(bottom(wheel), 0.15f, 0.03f) << wheel.Bone->Position().Z;

  GameSettings::Instance = std::make_shared<GameSettings>();  // lowest quality
  BattleVehicle other = world.Add({.Position = {10, 0, 0}});
  const TrackWheels& still = other.Vehicle->GetComponentOf<TrackWheelsComponent>().Left;
  // At 3 m above the ground, wheels that were updated would drop and leave 0.
  other.Body().GetTransform()->SetPosition({10, 3, 0});
  world.Run(0.2f);
  EXPECT_FLOAT_EQ(still.Wheels[0].Current.Y, 0) << "only the own vehicle moves its wheels";
}

TEST(WheelFollower, PlacesItsBoneInWorldSpaceOrBelowItsParent) {
  Runtime runtime;
  Ref<Transform> track = GameObject::Create("Track")->GetTransform();
  Ref<Transform> bone = GameObject::Create("Rig")->Child("Bone")->GetTransform();
  bone->Parent()->SetPosition({0, 5, 0});
  track->SetPosition({1, 0, 0});
  // The rig stands at y = 5 to tell both cases apart. For a foreign track the bone gets the world
  // position (1, 0, 0) + (0, 1, 0) + (0, 0, 2); for its own parent, (0, 1, 0) + (0, 0, 2) becomes
  // its local position.
  WheelFollower wheel(bone, nullptr, {0, 0, 2});
  wheel.Place(track, {0, 1, 0});
  EXPECT_EQ(bone->Position(), Vector3(1, 1, 2));
  wheel.Place(bone->Parent(), {0, 1, 0});
  EXPECT_EQ(bone->LocalPosition(), Vector3(0, 1, 2));
  // Angles are absolute, so the second call ends at 45 and not at 75.
  wheel.Rotate(30);
  wheel.Rotate(45);
  EXPECT_NEAR(Quaternion::Angle(bone->LocalRotation(), Quaternion::Identity), 45, 0.1f);
}
