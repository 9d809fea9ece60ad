#include "battle/camera/modes/follow_camera.h"

#include <gtest/gtest.h>

#include "battle/camera/camera_world.h"
#include "battle/camera/frame_smoothing.h"
#include "battle/camera/modes/follow_zoom.h"
#include "battle/camera/modes/spectator_camera.h"
#include "battle/vehicle/sync/movement.h"
#include "battle/vehicle/turret/turret.h"
#include "battle/vehicle/vehicle_state.h"
#include "model/vehicle/model_objects.h"

using namespace game;
using test::BattleVehicle;
using test::CameraWorld;
using test::ExpectNear;
using test::StandIn;

namespace {

// The world is declared before the camera because members are initialised in that order, and
// AddCamera needs a finished world.
class FollowCameraTest : public testing::Test {
 protected:
  CameraWorld world;
  Transform& camera = world.AddCamera();
};

}  // namespace

TEST(FollowZoomCurve, ReturnsHeightAndDistanceForEachZoom) {
  struct Case {
    float Zoom, Offset, Height, Back, Degrees, Distance;
  };
  // Height and Back are the two short sides of a right triangle, and Angle and Distance follow
  // from them. For 2.666 and 6.674 the distance is sqrt(7.11 + 44.54) = 7.186 and the angle is
  // atan(2.666 / 6.674) = 21.78 degrees. Zoom and offset work together: zoom 0 with offset 1 gives
  // the same place as zoom 0.05 with offset 0.5.
  for (const Case& c : {Case{0, 0, 1.45f, 5.45f, 14.90f, 5.640f}, Case{0.05f, 0.5f, 2.666f, 6.674f, 21.78f, 7.186f},
                        Case{0.5f, 0.5f, 15.969f, 12.731f, 51.44f, 20.423f}, Case{7, 1, 31.05f, 7.6f, 76.25f, 31.967f},
                        Case{0, 1, 2.666f, 6.674f, 21.78f, 7.186f}}) {
    FollowZoomCurve curve;
    curve.SetZoom(c.Zoom);
    curve.SetOffsetNormalized(c.Offset);
    EXPECT_NEAR(curve.Height(), c.Height, 0.001f);
    EXPECT_NEAR(curve.Back(), c.Back, 0.001f);
    EXPECT_NEAR(curve.Angle() * Mathf::Rad2Deg, c.Degrees, 0.01f);
    EXPECT_NEAR(curve.Distance(), c.Distance, 0.001f);
    EXPECT_EQ(curve.OffsetNormalized(), c.Offset);
    // Reset puts only the zoom back to 0.05 and keeps the offset.
    curve.Reset();
    EXPECT_EQ(curve.Zoom(), 0.05f);
    EXPECT_EQ(curve.OffsetNormalized(), c.Offset);
  }
}

TEST_F(FollowCameraTest, StaysBehindItsTargetAndZoomsOut) {
  StandIn target(world);
  target.Watch();
  ExpectNear(camera.Position(), {0, 2.866f, -6.674f}, 0.002f);
  // The pitch is 10 degrees less than the angle of the curve: 21.78 - 10 = 11.78.
  ExpectNear(camera.EulerAngles(), {11.78f, 0, 0}, 0.01f);

  Press(KeyCode::Q);
  // 100 frames of 0.01 s hold the key for one second, which adds 0.5 to the zoom: 0.05 + 0.5 =
  // 0.55.
  for (int i = 0; i < 100; ++i) world.Frame(0.01f);
  Release(KeyCode::Q);
  world.Run(6);
  EXPECT_NEAR(world.Of<FollowZoomComponent>().Curve.Zoom(), 0.55f, 1e-4f);
  ExpectNear(camera.Position(), {0, 17.675f, -12.797f}, 0.03f);  // the camera stops a little before its target position
  EXPECT_NEAR(camera.EulerAngles().X, 42.9f, 0.1f);
}

TEST_F(FollowCameraTest, TheMouseZooms) {
  StandIn target(world);
  target.Watch();
  FollowZoomCurve& curve = world.Of<FollowZoomComponent>().Curve;
  SetAxis("MouseWheel", 1);
  world.Frame();
  EXPECT_NEAR(curve.Zoom(), 0.05f + 0.032f, 1e-5f);
  // The wheel still reads 1, so the inverted step takes away the 0.032 that the frame before
  // added.
  world.Options().AddComponentOf<CameraControlSettings>().InvertWheel = true;
  world.Frame();
  EXPECT_NEAR(curve.Zoom(), 0.05f, 1e-5f);
  SetAxis("MouseWheel", 0);
  world.Of<FollowCameraInput>().OffsetInput = 1;
  world.Frame();
  EXPECT_NEAR(curve.OffsetNormalized(), 0.5f + 1 / 30.0f, 1e-5f);
  // The first frame uses up the offset input. If it stayed set, this frame would add another 1/30.
  world.Frame();
  EXPECT_NEAR(curve.OffsetNormalized(), 0.5f + 1 / 30.0f, 1e-5f) << "counts once";
}

TEST_F(FollowCameraTest, LooksWhereTheMouseAims) {
  world.LevelGround();
  BattleVehicle tank = world.Add({.IsOwn = true});
  TurretState& turret = tank.Weapon->GetComponentOf<TurretState>();
  PressMouse(2);  // this button holds the turret in place
  SetAxis("MouseX", 0.5f);
  world.Run(0.3f);
  SetAxis("MouseX", 0);
  world.Run(2);
  // While the button is held, the mouse changes only this pending offset and the turret stays at
  // 0. The camera follows the offset, so it already looks where the turret will point later.
  const float aim = turret.PendingAimOffset;
  EXPECT_GT(aim, 20);
  EXPECT_EQ(turret.Angle, 0);
  EXPECT_NEAR(camera.EulerAngles().Y, aim, 1.1f);
  ReleaseMouse(2);
  world.Run(4);
  EXPECT_NEAR(turret.Angle, aim, 0.01f);
  // The turret has now turned to the aim, but the direction aimed at is the same, so the camera
  // must not have turned with it. The tolerance leaves room for the dead zone of one degree.
  EXPECT_NEAR(camera.EulerAngles().Y, aim, 1.1f);
}

TEST_F(FollowCameraTest, KeepsTheVehicleInViewWhileAimingAndDrivingSideways) {
  world.LevelGround();
  BattleVehicle tank = world.Add({.IsOwn = true});
  const Transform& gun = *tank.Turret()->GetTransform();
  float late = 0;
  for (int i = 0; i < 120; ++i) {
    SetAxis("MouseX", 0.25f);
    world.Frame();
    const float wanted = gun.EulerAngles().Y + tank.Weapon->GetComponentOf<TurretState>().PendingAimOffset;
    // The remainder brings the difference into the range from -180 to 180. A wanted yaw of 359 and
    // a camera yaw of 1 give 358, which becomes -2, so passing north does not count as a large
    // error.
    late = std::max(late, std::fabs(std::remainder(wanted - camera.EulerAngles().Y, 360.0f)));
  }
  SetAxis("MouseX", 0);
  EXPECT_GT(gun.EulerAngles().Y, 45);
  EXPECT_LT(late, 9);
  const float distance = Vector3::Distance(camera.Position(), gun.Position());
  Press(KeyCode::W);
  world.Run(4);
  // In the camera's own space X is the distance to the side, so this keeps the gun within 1 m of
  // the middle, whatever the camera's direction.
  EXPECT_LT(std::fabs(camera.InverseTransformPoint(gun.Position()).X), 1)
      << "the gun must be near the centre of the picture";
  // Makes the gun's yaw and the pending offset add up to 180. With a gun yaw of 50 the offset
  // becomes 130, and the camera has to go round to the other side of the vehicle.
  tank.Weapon->GetComponentOf<TurretState>().PendingAimOffset = 180 - gun.EulerAngles().Y;
  world.Run(4);
  EXPECT_NEAR(Vector3::Distance(camera.Position(), gun.Position()), distance, 1) << "it drives towards the camera";
}

TEST_F(FollowCameraTest, MovesAsSmoothlyAsItsVehicle) {
  world.LevelGround();
  world.Ground({0, -0.2f, 40}, {8, 1, 8}, {0, 20, 0});  // a step of 0.3 m
  BattleVehicle tank = world.Add({.IsOwn = true});
  const float seconds = 1 / 60.0f;
  Vector3 position = camera.Position(), angles = camera.EulerAngles(), velocity;
  auto drive = [&](float time) {
    for (float t = 0; t < time; t += seconds) {
      world.Frame(seconds);
      Vector3 moved = camera.Position() - position, turn = camera.EulerAngles() - angles;
      position = camera.Position();
      angles = camera.EulerAngles();
      // 12 m/s forwards, and up to 12 m/s around a vehicle that turns at 90 degrees/s.
      EXPECT_LT(moved.Magnitude() / seconds, 12 + 12);
      // Both values are metres per frame, so this limits the change of speed between two frames.
      // At a steady 12 m/s each frame moves the camera by 0.2 m and the difference is about 0.
      EXPECT_LT((moved - velocity).Magnitude(), 0.06f) << "a jerk at " << position.ToText();
      // LerpAngle from 0 with a factor of 1 gives the shortest turn, so a step from 359 to 1
      // degree counts as 2 and not as -358.
      EXPECT_LT(std::fabs(Mathf::LerpAngle(0, turn.Y, 1)) / seconds, 130);
      EXPECT_LT(std::fabs(Mathf::LerpAngle(0, turn.X, 1)) / seconds, 20);
      velocity = moved;
      float distance = Vector3::Distance(position, tank.Position());
      EXPECT_GT(distance, 5);
      EXPECT_LT(distance, 16);
    }
  };
  Press(KeyCode::W);
  drive(5);
  Press(KeyCode::D);
  drive(4);
  Release(KeyCode::D);
  Release(KeyCode::W);
  drive(3);
}

TEST_F(FollowCameraTest, StaysInFrontOfWalls) {
  world.LevelGround();
  world.Ground({0, 10, -8}, {60, 20, 1});  // the front of the wall is at z = -7.5
  world.Add({.IsOwn = true});
  auto drive = [&](float seconds) {
    for (int i = 0; i < seconds * 60; ++i) {
      world.Frame();
      EXPECT_GT(camera.Position().Z, -7.5f) << i;
      EXPECT_GT(camera.Position().Y, 0);
    }
  };
  // The camera starts about 0.8 m in front of the wall. Driving backwards and then turning pushes
  // it against the wall, where it has to give way without going into the ground.
  drive(0.5f);
  Press(KeyCode::S);
  drive(3);
  Press(KeyCode::A);
  drive(3);
}

TEST_F(FollowCameraTest, MovesAroundPillarsNotThroughThem) {
  world.LevelGround();
  std::vector<Bounds> pillars;
  for (float angle : {0, 70, 130, 230}) {
    pillars.emplace_back(Quaternion::Euler(0, angle, 0) * Vector3(0, 10, 7), Vector3(2, 20, 2));
    world.Ground(pillars.back().Center, pillars.back().Size());
  }
  BattleVehicle tank = world.Add({.Heading = 50, .IsOwn = true});
  for (KeyCode turn : {KeyCode::D, KeyCode::A}) {
    Press(turn);
    for (int i = 0; i < 600; ++i) {
      world.Frame();
      for (const Bounds& pillar : pillars) {
        // These are the distances to the four side faces, measured inwards. All four are positive
        // only inside the pillar, so the smallest one tells how deep the camera is. At 0.8 m from
        // the centre along X, the nearest face is 1 - 0.8 = 0.2 m away, which is still allowed. Y
        // is left out because the pillars are much higher than the camera.
        Vector3 depth = pillar.Extents - (camera.Position() - pillar.Center);
        Vector3 other = pillar.Extents + (camera.Position() - pillar.Center);
        // The camera may only touch the edges of the pillars.
        EXPECT_LT(std::min({depth.X, depth.Z, other.X, other.Z}), 0.35f) << "in a pillar after frame " << i;
      }
      EXPECT_LT(Vector3::Distance(camera.Position(), tank.Position()), 13);
    }
    Release(turn);
  }
}

TEST(FollowCameraFrames, LongAndShortFramesLeadToTheSamePlace) {
  auto ride = [](float frame) {
    CameraWorld world;
    world.LevelGround();
    Transform& camera = world.AddCamera();
    BattleVehicle tank = world.Add({.IsOwn = true});
    auto run = [&](float seconds) {
      // Stopping half a frame early keeps rounding errors in t from adding a frame. With frames of
      // 0.05 s, 2 s take exactly 40 frames.
      for (float t = 0; t < seconds - frame / 2; t += frame) world.Frame(frame);
    };
    Press(KeyCode::W);
    run(2);
    Press(KeyCode::D);
    run(1);
    Release(KeyCode::D);
    Release(KeyCode::W);
    run(6);
    // The vehicle's final place depends on the frame in which the keys are read. So only the place relative to the
    // vehicle is compared.
    return std::pair(tank.Body().GetTransform()->InverseTransformPoint(camera.Position()),
                     camera.EulerAngles() - tank.Body().GetTransform()->EulerAngles());
  };
  auto [shortPlace, shortAngles] = ride(0.005f);
  auto [longPlace, longAngles] = ride(0.05f);
  ExpectNear(longPlace, shortPlace, 0.4f);
  EXPECT_NEAR(Mathf::LerpAngle(0, longAngles.Y - shortAngles.Y, 1), 0, 2.1f);  // two dead zones of one degree each
}

TEST_F(FollowCameraTest, DoesNotMoveWhileTheGameIsPaused) {
  StandIn target(world);
  target.Watch();
  target.Body->GetTransform()->SetPosition({0, 0, 5});
  world.Of<FollowCameraInput>().YawOffset = 30;
  // This is too short for the camera to arrive, so it is still on its way when the pause begins. A
  // camera that had already settled would pass the check even if it ignored the pause.
  world.Run(0.2f);
  Vector3 before = camera.Position();
  Time::SetTimeScale(0);
  world.Frame();
  world.Frame();
  ExpectNear(camera.Position(), before, 1e-4f);
  Time::SetTimeScale(1);
  world.Run(3);
  // Behind a turret that seems to point 30 degrees to the right.
  ExpectNear(camera.Position(), Vector3(0, 2.866f, 5) - Quaternion::Euler(0, 30, 0) * Vector3(0, 0, 6.674f), 0.2f);
}

TEST_F(FollowCameraTest, FollowsAVehicleThatJumpsAndStaysWhenItIsDestroyed) {
  StandIn target(world);
  target.Watch();
  world.Run(0.5f);
  target.Body->GetTransform()->SetPosition({100, 0, 0});
  // The event is scheduled after the new position is set and tells the camera of the jump. The
  // camera must then travel there over several frames and not appear there at once.
  world.Engine().ScheduleEventOfType<MovementSnappedEvent>(target.Entity);
  world.Frame();
  EXPECT_GT(camera.Position().X, 1) << "it has set out";
  EXPECT_LT(camera.Position().X, 50);
  world.Run(2);
  ExpectNear(camera.Position(), {100, 2.866f, -6.674f}, 0.2f);

  // From here on the target has no body. The camera gets half a second to come to rest and must
  // then hold its place.
  Object::DestroyImmediate(target.Body);
  world.Run(0.5f);
  Vector3 place = camera.Position();
  world.Run(0.5f);
  ExpectNear(camera.Position(), place, 0.01f);
}

TEST_F(FollowCameraTest, StaysWithTheWreckWhenTheTurretFliesOff) {
  world.LevelGround();
  BattleVehicle tank = world.Add({.Position = {30, 0, -60}, .IsOwn = true});
  world.Run(2);
  const Vector3 view = camera.Position() - tank.Position();
  tank.Vehicle->RemoveComponentOf<ControlEnabledComponent>();
  tank.Vehicle->AddComponentOf<DestroyedComponent>();
  world.Run(4);
  // Only the distance is compared, as the camera may look at the wreck from another side.
  EXPECT_NEAR(Vector3::Distance(camera.Position(), tank.Position()), view.Magnitude(), 1);

  tank.Vehicle->RemoveComponentOf<DestroyedComponent>();
  EXPECT_EQ(tank.Vehicle->GetComponentOf<GameObjectComponent>().GameObject,
            tank.Vehicle->GetComponentOf<AttachedPartComponent>().Part->GetGameObject());
}

TEST(FollowCameraMath, TurnsWithADeadZone) {
  constexpr float degree = Mathf::Deg2Rad;
  FollowCameraState state;
  Vector3 angles(0, 0, 0.3f);
  auto towards = [](float yaw) { return Vector3(std::sin(yaw), 0, std::cos(yaw)); };
  FollowCameraMath::UpdateYaw(towards(0.5f * degree), angles, 0.1f, state, false);
  EXPECT_EQ(angles.Y, 0);
  // The first degree of the difference is the dead zone, so the speed comes from 41 - 1 = 40
  // degrees, times 9 per second, which is 360 degrees/s. In 0.1 s that turns the camera by 36
  // degrees.
  FollowCameraMath::UpdateYaw(towards(41 * degree), angles, 0.1f, state, true);
  EXPECT_NEAR(state.YawSpeed, 40 * 9 * degree, 1e-4f);
  EXPECT_NEAR(angles.Y, 36 * degree, 1e-4f);
  // Now 5 degrees are left. A whole second at (5 - 1) * 9 = 36 degrees/s would go far past the
  // target, so the step has to end on it.
  FollowCameraMath::UpdateYaw(towards(41 * degree), angles, 1, state, true);
  EXPECT_NEAR(angles.Y, 41 * degree, 1e-4f) << "never too far";
  // The angles are in radians but the rate is in degrees: 60 * 0.1 = 6 degrees, or 0.105, which
  // leaves 0.195. The long step after it must stop at exactly 0 and not roll to the other side.
  FollowCameraMath::ReturnRoll(angles, 60, 0.1f);
  EXPECT_NEAR(angles.Z, 0.195f, 0.001f);
  FollowCameraMath::ReturnRoll(angles, 60, 1);
  EXPECT_EQ(angles.Z, 0);
}

TEST(FollowCameraWalls, AWallDoesNotHoldTheCameraBackForever) {
  for (KeyCode turn : {KeyCode::A, KeyCode::D}) {
    CameraWorld world;
    Transform& camera = world.AddCamera();
    world.LevelGround();
    const BattleVehicle tank = world.Add({.IsOwn = true});
    world.Run(1);
    // The two angles mirror each other (360 - 110 = 250), so each wall stands on the side that
    // matches the turn.
    const float angle = turn == KeyCode::A ? 110.0f : 250.0f;
    world.Ground(Quaternion::Euler(0, angle, 0) * Vector3(0, 0, 5) + Vector3(0, 10, 0), {1, 20, 12}, {0, 70, 0});
    Press(turn);
    world.Run(1.48f);
    Release(turn);
    world.Run(4);
    const Vector3 way = tank.Position() - camera.Position();
    // Height is removed from the line of sight, because the camera looks down and only the heading
    // matters. It has to be behind the turret again, although the wall is still there.
    EXPECT_LT(Vector3::Angle({way.X, 0, way.Z}, tank.Turret()->GetTransform()->Forward()), 7);
  }
}
