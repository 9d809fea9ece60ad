/*
 * Moves a hull by hand over level ground and reads the segments it leaves in the left and right
 * ribbons. The fixture gives a bare entity the components that the marks use; each Move then
 * shifts the hull, sets a matching velocity and runs one frame. Connections turns the left ribbon
 * into text, oldest segment first, with a bar where a mark begins and a dash where it goes on. The
 * last test instead drives a complete vehicle with a key press.
 */
#include "fx/tracks/track_marks.h"

#include <algorithm>

#include "battle/vehicle/body/combined_parts.h"
#include "battle/vehicle/body/vehicle_body.h"
#include "battle/vehicle/driving/chassis.h"
#include "battle/vehicle/sync/movement.h"
#include "battle/vehicle/vehicle_state.h"
#include "fx/effect_world.h"
#include "fx/tracks/track_mark_mesh.h"
#include "model/options/game_settings.h"
#include "model/vehicle/model_parts.h"
#include "platform/graphics/shader.h"
#include "platform/machine/testing.h"

using namespace game;
using test::BattleVehicle;
using test::EffectWorld;

namespace {

/// A hull that the tests move directly. It has the standard settings: a probe every 8 cm.
class TrackMarksTest : public testing::Test {
 protected:
  TrackMarksTest() {
    world.LevelGround();
    world.AddMap();
    // Keeps the camera near the hull, since marks stop beyond a set distance from it.
    Camera::Main()->GetTransform()->SetPosition({0, 5, 0});
    hull = GameObject::Create("Hull", [&](GameObject& object) {
      settings = object.AddComponent<TrackMarkSettings>();
      settings->Material = New<Material>(Shader::Find(
          Shader::Define({.Name = "Marks", .Properties = {{"_Color", PropertyKind::Color, Color(1, 1, 1, 0.5f)}}})));
      names = object.AddComponent<TrackBoneNames>();
      for (float z : {1.0f, 0.0f, -1.0f}) {
        object.Child("TrackBoneLeft")->GetTransform()->SetLocalPosition({-1, 0.5f, z});
        object.Child("TrackBoneRight")->GetTransform()->SetLocalPosition({1, 0.5f, z});
      }
    });
    vehicle = &world.Engine().CreateEntity("Vehicle");
    vehicle->AddComponentOf<CombinedPartsComponent>(
        [](auto& parts) { parts.Root = GameObject::Create("Vehicle parts"); });
    vehicle->AddComponentOf<RigidbodyComponent>([&](auto& component) {
      // The body is separate from the hull: it supplies the velocity, while the bones under the
      // hull give the places. Without gravity it keeps the velocity that a test sets.
      body = GameObject::Create("Body")->AddComponent<Rigidbody>();
      body->UseGravity = false;
      component.Rigidbody = body;
    });
    vehicle->AddComponentOf<ChassisConfigComponent>([](auto& chassis) { chassis.MaxRayLength = 1.3f; });
    vehicle->AddComponent(settings);
    vehicle->AddComponent(names);
    vehicle->AddComponentOf<PartsShownMarker>();
    world.Run(0.5f);  // until the vehicle stands still
  }

  void Move(const Vector3& way) {
    // Turns the way of one frame into a speed at 60 frames a second, so 0.41 units become 24.6 a
    // second. Speed and shift thus tell the same story.
    body->SetVelocity(way * 60);
    hull->GetTransform()->SetPosition(hull->GetTransform()->Position() + way);
    world.Frame();
  }
  const TrackMarkRibbon& Ribbon(int side = 0) const {
    return vehicle->GetComponentOf<TrackMarkMesh>().Ribbons[static_cast<std::size_t>(side)];
  }
  /// Returns the connections, from the oldest segment to the newest.
  std::string Connections() const {
    std::string text;
    // Age 1 is the newest segment and Count the oldest, so counting down gives the order in which
    // they were made.
    for (int age = Ribbon().Count; age > 0; --age) text += Ribbon().OfAge(age).Connected ? "-" : "|";
    return text;
  }

  EffectWorld world;
  Ref<GameObject> hull;
  Ref<TrackMarkSettings> settings;
  Ref<TrackBoneNames> names;
  Ref<Rigidbody> body;
  IEntity* vehicle;
};

}  // namespace

TEST_F(TrackMarksTest, GrowWithTheDistance) {
  EXPECT_EQ(Ribbon().Count, 0) << "a vehicle that stands leaves none";
  // There are five probes of 8 cm in 0.41 m but only four segments, as the first probe just gives
  // a starting point. After 0.82 m, ten probes have made nine segments.
  Move({0, 0, 0.41f});
  EXPECT_EQ(Connections(), "|---");
  Move({0, 0, 0.41f});
  EXPECT_EQ(Connections(), "|--------");
  EXPECT_EQ(Ribbon(1).Count, 9);
  for (const Color& color : vehicle->GetComponentOf<TrackMarkMesh>().Mesh->Colors()) EXPECT_GE(color.A, 0);
  EXPECT_FLOAT_EQ(Ribbon().OfAge(1).Width, 0.4f);
  EXPECT_FLOAT_EQ(Ribbon().OfAge(1).EndPosition.X, -1);
}

TEST_F(TrackMarksTest, SlowVehiclesLeaveMarksToo) {
  // Each step of 5 cm is shorter than the 8 cm between probes, so the distance must add up over
  // several frames. The metre travelled leaves about 0.9 m of mark, since the way to the first
  // probe and the rest after the last one are missing.
  for (int i = 0; i < 20; ++i) Move({0, 0, 0.05f});
  EXPECT_EQ(std::ranges::count(Connections(), '|'), 1);
  EXPECT_NEAR(Ribbon().OfAge(1).EndPosition.Z - Ribbon().OfAge(Ribbon().Count).StartPosition.Z, 0.9f, 0.1f);
}

TEST_F(TrackMarksTest, ContinueBackwardsWithReversedTexture) {
  Move({0, 0, 0.41f});
  Move({0, 0, -0.41f});
  EXPECT_EQ(Connections(), "|--------");
  // Of the nine segments the four oldest come from the way forward, so age 6 is the newest of
  // those. Age 1 belongs to the way back, and the mark has no break between them.
  EXPECT_EQ(Ribbon().OfAge(6).UvCos, 1);
  EXPECT_EQ(Ribbon().OfAge(1).UvCos, 0);
}

TEST_F(TrackMarksTest, ContinueWhileTheVehicleSlidesSideways) {
  // The hull slides 1.64 m, room for about twenty probes, and more than 15 segments must come of
  // it. They are wider than the 0.4 of straight driving, because the track now moves across its
  // own direction.
  for (int i = 0; i < 4; ++i) Move({0.41f, 0, 0});
  EXPECT_EQ(std::ranges::count(Connections(), '|'), 1);
  EXPECT_GT(Ribbon().Count, 15);
  EXPECT_GT(Ribbon().OfAge(1).Width, 0.5f);
}

TEST_F(TrackMarksTest, StayOnTheGroundWhileTheVehicleJumps) {
  // Up and down the hull covers 1.2 m, but sideways only 4 * 0.02 = 0.08 m. Height must therefore
  // not count as distance.
  for (float height : {0.3f, -0.3f, 0.3f, -0.3f}) Move({0.02f, height, 0});
  EXPECT_EQ(Ribbon().Count, 0) << "a jump on the spot leaves none";
  for (float height : {0.3f, -0.3f, 0.3f, -0.3f}) Move({0.41f, height, 0});
  EXPECT_GT(Ribbon().Count, 10);
  // The end points lie on the ground at 0, whatever the height of the hull was in that frame.
  for (int age = 1; age <= Ribbon().Count; ++age) EXPECT_NEAR(Ribbon().OfAge(age).EndPosition.Y, 0, 0.001f);
}

TEST_F(TrackMarksTest, FollowEachTrackWhileTheVehicleTurnsOnTheSpot) {
  // Sixty steps of 3 degrees make half a turn. The hull stays in place while a point on a track
  // one unit from the middle travels about 3.1 units, so distance has to be measured at each
  // track. The small velocity points elsewhere in each frame and must not set the direction or the
  // width of the marks.
  for (int i = 0; i < 60; ++i) {
    hull->GetTransform()->Rotate({0, 3, 0});
    body->SetVelocity(Quaternion::Euler(0, 70.0f * i, 0) * Vector3(0.01f, 0, 0));  // the hull trembles
    world.Frame();
  }
  EXPECT_EQ(std::ranges::count(Connections(), '|'), 1);
  EXPECT_GT(Ribbon().Count, 15);
  for (int age = 1; age <= Ribbon().Count; ++age) EXPECT_NEAR(Ribbon().OfAge(age).Width, 0.4f, 0.01f);
}

TEST_F(TrackMarksTest, StayWhenTheVehicleIsDestroyedAndEndWhenItReturns) {
  Move({0, 0, 0.41f});
  const auto snap = [&] {
    world.Engine().ScheduleEventOfType<MovementSnappedEvent>(*vehicle);
    world.Run(0.4f);
  };
  // The same event is sent twice. While the vehicle is destroyed it leaves the four segments
  // alone; once the component is gone it empties the ribbon.
  vehicle->AddComponentOf<DestroyedComponent>();
  snap();
  EXPECT_EQ(Ribbon().Count, 4);
  vehicle->RemoveComponentOf<DestroyedComponent>();
  snap();
  EXPECT_EQ(Ribbon().Count, 0);
}

TEST_F(TrackMarksTest, EndInTheAirInSharpTurnsAndWhereTheGroundTilts) {
  const Quaternion slope = Quaternion::Euler(-20, 0, 0);
  // The offset puts the front edge of the box's upper face at (0, 0, 5): half its height of 2 and
  // half its length of 20 lie between there and the centre. The slope of 20 degrees begins at that
  // edge.
  world.Ground(Vector3(0, 0, 5) + slope * Vector3(0, -1, 10), {20, 2, 20}, {-20, 0, 0});
  const Vector3 way(0, 0, 0.41f);
  // Gives each part of the test the same beginning: the event empties the ribbons, and one move
  // leaves a fresh mark of four segments.
  auto restart = [&](const Vector3& place) {
    hull->GetTransform()->SetPose(place, Quaternion::Identity);
    world.Engine().ScheduleEventOfType<MovementSnappedEvent>(*vehicle);
    world.Frame();
    Move(way);
    ASSERT_EQ(Connections(), "|---");
  };

  restart({});
  // Ten units up is far beyond the ray length of 1.3, so the tracks lose the ground for a frame.
  Move({0, 10, 0});
  Move({0, -10, 0});
  Move(way);
  // The search skips the bar at the very start. Finding the next one at 4 means that a new mark
  // begins right after the four segments from restart.
  EXPECT_EQ(Connections().find('|', 1), 4u) << "in the air";

  restart({});
  hull->GetTransform()->SetRotation(Quaternion::Euler(0, 90, 0));
  Move({0.41f, 0, 0});
  Move({0.41f, 0, 0});
  EXPECT_EQ(Connections().find('|', 1), 4u) << "at a turn";

  restart({0, 0, 4.2f});
  // With the move in restart, five steps of 0.41 take the hull from z = 4.2 to 6.25, across the
  // edge at 5. The tilt must break the mark just once, which makes two beginnings.
  for (int i = 0; i < 4; ++i) Move(way);
  EXPECT_EQ(std::ranges::count(Connections(), '|'), 2) << "on a slope";
}

TEST_F(TrackMarksTest, StartAgainWhenTheVehicleIsNearTheCameraAgain) {
  settings->MaxCameraDistance = 50;
  Move({0, 0, 0.41f});
  const int before = Ribbon().Count;
  // One step takes the hull 100 units away, beyond the limit of 50, and the next brings it back to
  // 20.41. Neither may add a segment.
  Move({0, 0, 100});
  Move({0, 0, -80});
  EXPECT_EQ(Ribbon().Count, before);
  Move({0, 0, 0.41f});
  EXPECT_EQ(Connections(), "|---|---");
  // The four newest segments are short, so none of them spans the jump.
  for (int age = 1; age <= 4; ++age) {
    EXPECT_LT(Vector3::Distance(Ribbon().OfAge(age).StartPosition, Ribbon().OfAge(age).EndPosition), 0.2f);
  }
}

TEST_F(TrackMarksTest, LowQualityUpdatesLessOften) {
  GameSettings::Instance = std::make_shared<GameSettings>();
  GameSettings::Instance.Get()->QualityLevelIndex = 3;
  std::vector<int> counts;
  for (int i = 0; i < 6; ++i) {
    Move({0, 0, 0.1f});
    counts.push_back(Ribbon().Count);
  }
  int changes = 0;
  // Counts how often the number of segments changed between frames. A rise in the very first frame
  // has no earlier count to compare with, so it is added below.
  for (std::size_t i = 1; i < counts.size(); ++i) changes += counts[i] != counts[i - 1];
  EXPECT_EQ(changes + (counts[0] > 0), 2) << "in every third frame";
  // The way of 0.6 m has room for seven probes and so for about six segments.
  EXPECT_NEAR(counts.back(), 6, 2) << "but they get as long";
}

TEST_F(TrackMarksTest, FadeWithTheirVehicle) {
  vehicle->AddComponentOf<RendererFadeComponent>([](auto& fade) { fade.Value = 0.25f; });
  world.Frame();
  // The shader's default alpha of 0.5 times the fade of 0.25 gives 0.125.
  EXPECT_FLOAT_EQ(settings->Material->Color().A, 0.125f);
  // The event brings the full alpha back without a frame. The fade component is still there, so
  // the next frame applies it again.
  world.Engine().ScheduleEventOfType<MovementSnappedEvent>(*vehicle);
  EXPECT_FLOAT_EQ(settings->Material->Color().A, 0.5f)
      << "marks after a jump to another place are as transparent as before";
  world.Frame();
  EXPECT_FLOAT_EQ(settings->Material->Color().A, 0.125f);
  vehicle->RemoveComponentOf<RendererFadeComponent>();
  EXPECT_FLOAT_EQ(settings->Material->Color().A, 0.5f) << "it is back";
}

/// Tested for several headings of the vehicle.
class TrackMarksOfAVehicle : public testing::TestWithParam<float> {};

// The summed lengths can match the straight distance only while the vehicle does not curve and the
// ribbon still holds its first segment. The bounds on the way keep the drive long enough to
// measure and short enough to fit.
TEST_P(TrackMarksOfAVehicle, HaveTheLengthOfTheDistanceAndTheWidthOfTheTracks) {
  EffectWorld world;
  world.LevelGround();
  world.AddMap();
  BattleVehicle tank = world.Add({.Heading = GetParam(), .IsOwn = true});
  world.Run(0.5f);
  const Transform& hull = *tank.Vehicle->GetComponentOf<SceneObjectComponent>().GameObject->GetTransform();
  const Vector3 start = hull.Position();
  Press(KeyCode::W);
  world.Run(1.5f);
  const float way = Vector3::Distance(hull.Position(), start);
  EXPECT_GT(way, 5);
  EXPECT_LT(way, 11) << "more than that a mark does not keep";
  for (int side = 0; side < 2; ++side) {
    const TrackMarkRibbon& mark = tank.Vehicle->GetComponentOf<TrackMarkMesh>().Ribbons[static_cast<std::size_t>(side)];
    float length = 0;
    for (int age = 1; age <= mark.Count; ++age) {
      const TrackMarkSegment& segment = mark.OfAge(age);
      length += Vector3::Distance(segment.StartPosition, segment.EndPosition);
      EXPECT_NEAR(segment.Width, 0.6f, 0.01f);
      EXPECT_NEAR(segment.EndPosition.Y, 0, 0.001f);
      // Measured in the space of the hull, so the same 1.2 to either side holds for each heading.
      EXPECT_NEAR(hull.InverseTransformPoint(segment.EndPosition).X, side == 0 ? -1.2f : 1.2f, 0.1f);
    }
    EXPECT_NEAR(length, way, 0.3f);
  }
}
// At 200 degrees the vehicle drives along neither axis, which shows mistakes that a drive along x
// or z would hide.
INSTANTIATE_TEST_SUITE_P(Headings, TrackMarksOfAVehicle, testing::Values(0.0f, 90.0f, 200.0f));
