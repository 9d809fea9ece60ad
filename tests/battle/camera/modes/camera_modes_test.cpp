#include "battle/camera/modes/camera_modes.h"

#include "battle/camera/camera_world.h"
#include "battle/camera/modes/camera_bookmarks.h"
#include "battle/camera/modes/follow_zoom.h"
#include "battle/camera/modes/free_camera.h"
#include "battle/camera/modes/orbit_camera.h"
#include "battle/camera/modes/spectator_camera.h"
#include "battle/vehicle/vehicle_state.h"
#include "battle/world/player.h"
#include "model/groups.h"
#include "platform/machine/application.h"
#include "platform/machine/files.h"

using namespace game;
using test::CameraWorld;
using test::ExpectNear;
using test::StandIn;

namespace {

class CameraModesTest : public testing::Test {
 protected:
  CameraModesTest() { target.Watch(); }

  CameraPose& Pose() { return world.Of<CameraTargetPose>().Pose; }
  void Tap(std::vector<KeyCode> keys) {
    // A frame runs after each key, so the keys go down one by one and come up in the same order. A
    // modifier that is listed first is therefore released while the other key is still down.
    for (KeyCode key : keys) Press(key), world.Frame();
    for (KeyCode key : keys) Release(key), world.Frame();
  }
  /// Flies to the end; the camera may nowhere jump.
  template <class Mode>
  void Fly(float frame = 0.01f) {
    ASSERT_TRUE(world.IsIn<TransitionMarker>());
    Vector3 position = Pose().Position;
    float length = Vector3::Distance(position, world.Of<CameraTransitionState>().P3), time = 0;
    // Gives up after 1 s, so a flight that doesn't end fails the checks below instead of hanging
    // the test. The frame that ends the flight leaves by the break, and neither its step nor its
    // time is counted.
    for (; world.IsIn<TransitionMarker>() && time < 1; time += frame) {
      world.Frame(frame);
      if (!world.IsIn<TransitionMarker>()) break;
      // The limit grows with the length of the flight and of the frame. A flight of 10 units with
      // frames of 0.01 s may move (30 + 4) * 0.01 / 0.55, about 0.62 units, in one frame.
      EXPECT_LT(Vector3::Distance(Pose().Position, position), (3 * length + 4) * frame / 0.55f);
      position = Pose().Position;
    }
    EXPECT_TRUE(world.IsIn<Mode>());
    EXPECT_NEAR(time, 0.5f, 0.11f);  // it brakes from the first frame after the middle on: a little early
  }

  CameraWorld world;
  Transform& camera = world.AddCamera();
  StandIn target{world}, other{world, {30, 0, 0}};
};

}  // namespace

TEST_F(CameraModesTest, FlightsBeginAndEndAtTheirPoses) {
  world.Run(0.5f);
  CameraPose behind = Pose();
  const CameraPose aside{{25, 6, 10}, Quaternion::Euler(20, 350, 0)};
  for (float frame : {0.005f, 0.05f}) {
    CameraCommand command{.Kind = CameraCommand::Kinds::Pose, .Pose = aside};
    CameraTransitionState::Begin(world.Camera(), command);
    // Beginning a flight may not move the pose by itself, and a first frame of 1 ms may hardly do
    // so.
    EXPECT_EQ(Pose(), behind);
    world.Frame(0.001f);
    ExpectNear(Pose().Position, behind.Position, 0.01f);
    Fly<FreeModeMarker>(frame);
    ExpectNear(Pose().Position, aside.Position, 0.01f);
    EXPECT_LT(Quaternion::Angle(Pose().Rotation, aside.Rotation), 0.1f);
    world.Run(3);
    ExpectNear(camera.Position(), aside.Position, 0.02f);

    // Without a command the flight leads back to following the watched vehicle.
    CameraTransitionState::Begin(world.Camera(), std::nullopt);
    Fly<FollowModeMarker>(frame);
    world.Run(5);
    ExpectNear(camera.Position(), behind.Position, 0.15f);
    EXPECT_LT(Quaternion::Angle(camera.Rotation(), behind.Rotation), 1.5f);
    // Following settles only within the tolerance of the first pose, so the second pass has to
    // start from the pose reached here.
    behind = Pose();
  }
}

TEST_F(CameraModesTest, ALaterCommandRedirectsTheFlight) {
  world.Run(0.5f);
  other.Watch();
  EXPECT_EQ(world.Of<CameraTransitionState>().Command->Target, other.Turret);
  // Stops partway through a flight of about 0.5 s, so the next command has to take over from a
  // point on the way.
  world.Run(0.2f);
  const Vector3 place(-10, 8, 0);
  CameraTransitionState::Begin(world.Camera(), CameraCommand{.Kind = CameraCommand::Kinds::Pose, .Pose = {place, {}}});
  Fly<FreeModeMarker>();
  ExpectNear(Pose().Position, place, 0.01f);
}

TEST_F(CameraModesTest, AnotherVehicleIsWatchedInTheSameMode) {
  world.Run(0.5f);
  other.Watch();
  Fly<FollowModeMarker>();
  world.Run(5);
  ExpectNear(camera.Position(), {30, 2.866f, -6.674f}, 0.15f);

  CameraModes::Enter<OrbitModeMarker>(world.Camera());
  world.Of<OrbitCameraState>().Rotation = Quaternion::Euler(30, 90, 0);
  world.Run(0.5f);
  target.Watch();
  Fly<OrbitModeMarker>();
  // The turn chosen at the first vehicle is kept for the next one, so the flight must end at the
  // same angles around the new turret.
  CameraPose end = CameraOrbitMath::OrbitPose(*target.Turret->GetTransform(), 10, Quaternion::Euler(30, 90, 0));
  ExpectNear(Pose().Position, end.Position, 0.01f);
}

TEST_F(CameraModesTest, OrbitsByMouse) {
  CameraModes::Enter<OrbitModeMarker>(world.Camera());
  OrbitCameraState& orbit = world.Of<OrbitCameraState>();
  orbit.Rotation = Quaternion::Euler(0, 350, 0);
  SetAxis("MouseX", 1);
  SetAxis("MouseY", -1);
  SetAxis("MouseWheel", -1);
  world.Frame(0.1f);
  // In 0.1 s the mouse turns the view by 24 degrees sideways, from 350 across 360 to 14, and by 12
  // degrees downwards.
  ExpectNear(orbit.Rotation.EulerAngles(), {12, 14, 0}, 0.01f);
  EXPECT_NEAR(orbit.Distance, 30, 0.001f);
  // Long enough to reach the limits: the tilt stops at 80 degrees and the distance at 50. Turning
  // the wheel the other way ends at 5.
  world.Run(1);
  ExpectNear(orbit.Rotation.EulerAngles(), {80, orbit.Rotation.EulerAngles().Y, 0}, 0.05f);
  EXPECT_EQ(orbit.Distance, 50);
  SetAxis("MouseWheel", 1);
  world.Run(0.1f);
  EXPECT_EQ(orbit.Distance, 5);
}

TEST_F(CameraModesTest, OrbitsBelowCeilingsAndBeforeWalls) {
  // 2 m behind the point that was found, and lifted by 2 m near the target.
  ExpectNear(CameraOrbitMath::ResolveObstruction({}, {0, 0, -10}, 50), {0, (1 - 12 / 50.0f) * 2, -12}, 0.001f);
  // The near side of this wall is at z = -6, which replaces the wanted -10. Two metres behind it
  // gives -8, with a lift of (1 - 8 / 50) * 2 = 1.68.
  world.Ground({0, 0, -6.5f}, {20, 4, 1});
  ExpectNear(CameraOrbitMath::ResolveObstruction({}, {0, 0, -10}, 50), {0, (1 - 8 / 50.0f) * 2, -8}, 0.001f);
  // The ceiling brings the height down from 4 to 3, 2 m below it. The lift of 1.52 is added
  // afterwards and ends at 4.52, still under the ceiling.
  world.Ground({0, 6, 12}, {4, 2, 4});  // its lower side at y = 5
  ExpectNear(CameraOrbitMath::ResolveObstruction({0, 4, 0}, {0, 4, 10}, 50), {0, 3 + (1 - 12 / 50.0f) * 2, 12}, 0.001f);
}

TEST_F(CameraModesTest, FliesByHand) {
  CameraModes::Enter<FreeModeMarker>(world.Camera());
  FreeCameraSettings& settings = world.Of<FreeCameraSettings>();
  EXPECT_EQ(settings.Pose, Pose());
  // Starts from the same pose each time and holds the keys for one second whatever the frame
  // length, such as 50 frames of 0.02 s. The tiny frame at the end takes in the released keys with
  // hardly any movement.
  auto fly = [&](std::vector<KeyCode> keys, float frame) {
    settings.Pose = {{0, 50, 0}, Quaternion::Euler(30, 0, 0)};
    for (KeyCode key : keys) Press(key);
    for (int i = 0; i < std::lround(1 / frame); ++i) world.Frame(frame);
    for (KeyCode key : keys) Release(key);
    world.Frame(0.0001f);
    return settings.Pose;
  };
  const Vector3 ahead = Quaternion::Euler(30, 0, 0) * Vector3::Forward;
  ExpectNear(fly({KeyCode::W}, 0.02f).Position, Vector3(0, 50, 0) + ahead * 13, 0.01f);
  // Two directions at once are normalised, so a diagonal flight covers the same 13 units as a
  // straight one.
  ExpectNear(fly({KeyCode::W, KeyCode::D}, 0.02f).Position,
             Vector3(0, 50, 0) + (ahead + Vector3::Right).Normalized() * 13, 0.01f);
  ExpectNear(fly({KeyCode::W, KeyCode::LeftShift, KeyCode::LeftControl}, 0.02f).Position,
             Vector3(0, 50, 0) + ahead * 26, 0.01f);
  // Forward now ignores the tilt of 30 degrees: the height stays at 50 and the full 13 units go
  // along z.
  settings.LevelMove = true;
  ExpectNear(fly({KeyCode::W}, 0.02f).Position, {0, 50, 13}, 0.01f);
  for (float frame : {0.05f, 0.002f}) {  // also when a frame turns it by less than a seventh of a degree
    ExpectNear(fly({KeyCode::RightArrow, KeyCode::LeftControl}, frame).Rotation.EulerAngles(), {30, 35, 0}, 0.1f);
  }
  EXPECT_NEAR(fly({KeyCode::DownArrow}, 0.02f).Rotation.EulerAngles().X, 86, 0.1f);
}

TEST_F(CameraModesTest, SlidesAlongWallsAndKeepsOffTheGround) {
  // The wall's face is at z = 2, so the camera may come no closer than z = 0, while its sideways
  // movement to x = 1 is kept.
  world.Ground({0, 10, 3}, {20, 10, 2});  // a wall 2 m ahead
  ExpectNear(FreeCamera::ResolveMove({0, 10, 0}, {1, 10, 1}), {1, 10, 0}, 1e-4f);
  // The top of this block is at y = 0. A move down to 1 is held at 2, and one down to 3 goes
  // through unchanged.
  world.Ground({50, -1, 0}, {10, 2, 10});
  ExpectNear(FreeCamera::ResolveMove({50, 5, 0}, {50, 1, 0}), {50, 2, 0}, 1e-4f);
  ExpectNear(FreeCamera::ResolveMove({50, 5, 0}, {50, 3, 0}), {50, 3, 0}, 1e-4f);
}

TEST_F(CameraModesTest, BookmarksBringTheViewBack) {
  world.Of<FollowZoomComponent>().Curve.SetZoom(0.4f);
  Tap({KeyCode::RightControl, KeyCode::Keypad3});  // the modifier is let go first
  Tap({KeyCode::Keypad4});                         // has nothing to show
  EXPECT_TRUE(world.IsIn<FollowModeMarker>());
  EXPECT_EQ(world.Of<CameraBookmarks>().Slots.size(), 1u);

  other.Watch();
  Fly<FollowModeMarker>();
  CameraModes::Enter<FreeModeMarker>(world.Camera());
  world.Run(1);
  Vector3 free = camera.Position();
  Tap({KeyCode::RightControl, KeyCode::Keypad5});
  world.Of<FollowZoomComponent>().Curve.SetZoom(0);

  Tap({KeyCode::Keypad3});
  EXPECT_TRUE(target.Entity.HasComponentOf<CameraTargetMarker>());
  EXPECT_FALSE(world.Of<CameraTransitionState>().UsePrimarySettings);
  world.Run(1);
  EXPECT_TRUE(world.IsIn<FollowModeMarker>());
  EXPECT_NEAR(world.Of<FollowZoomComponent>().Curve.Zoom(), 0.4f, 1e-5f);

  Tap({KeyCode::Keypad5});
  world.Run(3);
  EXPECT_TRUE(world.IsIn<FreeModeMarker>());
  ExpectNear(camera.Position(), free, 0.02f);

  world.Engine().DeleteEntity(target.Entity);
  Tap({KeyCode::Keypad3});  // has left the battle
  EXPECT_TRUE(world.IsIn<FreeModeMarker>());
}

TEST(SpectatorCamera, PicksByName) {
  const std::vector<std::string> names{"B", "A", "C"};
  struct Case {
    const char* Current;
    int Step;
    std::size_t Next;
  };
  // The step follows the order of the names, but the result is an index into the unsorted list.
  // From A, step 1 leads to B at index 0, and step 0 goes backwards around to C at index 2.
  // Without a current name, 1 takes the first name and 0 the last.
  for (const Case& c : {Case{"A", 1, 0}, Case{"A", 0, 2}, Case{"C", 1, 1}, Case{nullptr, 1, 1}, Case{nullptr, 0, 2}}) {
    std::optional<std::string> current;
    if (c.Current) current = c.Current;
    EXPECT_EQ(SpectatorCamera::PickNext(names, current, c.Step), c.Next);
  }
}

TEST_F(CameraModesTest, SpectatorsWatchTheOthers) {
  auto name = [&](StandIn& vehicle, std::string text) {
    IEntity& player = world.Engine().CreateEntity("Player");
    player.AddOwnGroup<PlayerGroupComponent>();
    player.AddComponentOf<NameComponent>([&](auto& component) { component.Name = text; });
    vehicle.Entity.JoinGroup<PlayerGroupComponent>(player);
  };
  StandIn third(world, {0, 0, 30});
  // By name the order is Anna, Beth, Carl, which differs from the order of creation. From Beth the
  // next is therefore Carl, and after him Anna again.
  name(target, "Beth");
  name(other, "Carl");
  name(third, "Anna");
  auto watched = [](StandIn& vehicle) { return vehicle.Entity.HasComponentOf<CameraTargetMarker>(); };
  Tap({KeyCode::Period});
  EXPECT_TRUE(watched(other));
  PressMouse(0);
  world.Frame();
  ReleaseMouse(0);
  EXPECT_TRUE(watched(third)) << "begins again";
  Tap({KeyCode::Comma});
  EXPECT_TRUE(watched(other));
  world.Run(1);

  // The key goes round the modes: from follow to orbit, to free and back to follow.
  Tap({KeyCode::M});
  EXPECT_TRUE(world.IsIn<OrbitModeMarker>());
  Tap({KeyCode::M});
  EXPECT_TRUE(world.IsIn<FreeModeMarker>());
  // Button 0 switched to the next vehicle above; button 1 must change neither the vehicle nor the
  // mode.
  PressMouse(1);  // to look around
  world.Frame();
  ReleaseMouse(1);
  EXPECT_TRUE(world.IsIn<FreeModeMarker>() && watched(other));
  Tap({KeyCode::M});
  world.Run(1);
  EXPECT_TRUE(world.IsIn<FollowModeMarker>());

  Tap({KeyCode::F12});
  // Sets the counter back while the first picture stays on disk; the next one must still be stored
  // as Battle 2.
  world.Of<ScreenshotComponent>().Number = 1;  // the next start of the game
  Tap({KeyCode::F12});
  EXPECT_TRUE(File::Exists(Application::LocalDataPath() / "Battle 2.png"));

  // The component goes to a vehicle that isn't being watched, and the spectator keys must stop
  // working all the same.
  target.Entity.AddComponentOf<DriveInputComponent>();  // now the keys are his
  Tap({KeyCode::Period});
  EXPECT_TRUE(watched(other));
}
