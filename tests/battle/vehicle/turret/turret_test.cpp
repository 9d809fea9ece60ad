/*
 * Turns the player's turret by keys and mouse in a small simulated battle, and checks its angle,
 * speed and world direction after chosen numbers of frames. A recording system listens inside the
 * engine and keeps what it saw in static fields, so a test can read it without the system object.
 * The fixture empties the axis log once the vehicle exists, so a test sees just the changes that
 * it causes. Keys and mouse axes keep their value until a test resets them, and several tests
 * depend on that.
 */
#include "battle/vehicle/turret/turret.h"

#include <gtest/gtest.h>

#include "battle/vehicle/sync/movement.h"
#include "battle/vehicle/turret/turret_rotation.h"
#include "battle/vehicle/vehicle_state.h"
#include "battle/weapons/targeting/current_target.h"
#include "model/vehicle/model_objects.h"
#include "platform/graphics/camera.h"
#include "platform/machine/testing.h"
#include "support/battle_world.h"

using namespace game;
using test::BattleVehicle;
using test::BattleWorld;

namespace {

struct AxisSystem : EntityLookup {
  struct TurretNode : Node {
    Has<TurretState> Turret;
  };
  struct GunNode : Node {
    Has<SceneObjectComponent> Gun;
    Has<TurretState> Turret;
  };
  AxisSystem() {
    On<&AxisSystem::Note>();
    On<&AxisSystem::Keep>();
    On<&AxisSystem::Shoot>();
    Sent.clear();
  }
  void Note(TurretControlChangedEvent&, TurretNode& weapon) { Axes.push_back(weapon.Turret->EffectiveAxis); }
  // Rewraps the outgoing packet as a received event, so that a test can schedule it on another
  // vehicle in place of a network.
  void Keep(MovementSendEvent& event, Node&) { Sent.emplace_back().Packet = event.Packet; }
  // Samples the world yaw during the frame event, not after the frame, so a direction that is
  // corrected too late for a shot shows up here.
  void Shoot(FrameEvent&, GunNode& weapon) { ShotYaw = weapon.Gun->GameObject->GetTransform()->EulerAngles().Y; }
  static inline float ShotYaw = 0;  // direction of the gun for systems that fire in this frame
  static inline std::vector<float> Axes;
  static inline std::vector<MovementReceivedEvent> Sent;
};

class TurretTest : public testing::Test {
 protected:
  TurretTest() {
    world.LevelGround();
    vehicle = world.Add({.IsOwn = true});
    GameObject::Create("Camera", [](GameObject& camera) {
      camera.Tag = "MainCamera";
      camera.AddComponent<Camera>();
    });
    AxisSystem::Axes.clear();
  }
  TurretState& State() { return vehicle.Weapon->GetComponentOf<TurretState>(); }
  float Yaw() { return vehicle.Turret()->GetTransform()->LocalEulerAngles().Y; }
  float WorldYaw() { return vehicle.Turret()->GetTransform()->EulerAngles().Y; }

  BattleWorld world{[](IEngineService& engine) { engine.RegisterSystem<AxisSystem>(); }};
  BattleVehicle vehicle;
};

}  // namespace

TEST_F(TurretTest, TurnsWithTheKeysAndBackToTheCentre) {
  Press(KeyCode::X);
  world.Run(2);
  // The turret accelerates for 0.6 s at 200 degrees/s², and turns by 36 degrees. Then it turns at 120 degrees/s.
  EXPECT_NEAR(State().Angle, 36 + 120 * 1.4f, 3);
  EXPECT_FLOAT_EQ(Yaw(), State().Angle);
  EXPECT_EQ(State().AngularSpeed, 120);
  Release(KeyCode::X);
  Press(KeyCode::Z);
  world.Frame();
  world.Frame();
  // Two frames at 200 degrees/s² add about 2 * 200 / 60 = 6.7 degrees/s. Any larger value means
  // that speed from the old direction was carried over.
  EXPECT_LT(State().AngularSpeed, 8) << "a reversal starts from standing";
  Release(KeyCode::Z);
  world.Run(0.5f);
  // X is released and Z pressed between the same two frames, so the axis goes from 1 to -1 without
  // a 0 in between.
  EXPECT_EQ(AxisSystem::Axes, (std::vector<float>{1, -1, 0}));

  Press(KeyCode::C);
  world.Run(0.2f);
  EXPECT_TRUE(State().AutoCentre);
  world.Run(2.5f);
  EXPECT_EQ(State().Angle, 0);
  EXPECT_FALSE(State().AutoCentre);
}

TEST_F(TurretTest, ReturnsToTheCentreFromEveryAngle) {
  world.Options().GetComponentOf<MouseAimSettingsComponent>().MouseAimActive = true;
  // The starts run from 1.7 to 336.3 degrees. In 2.1 s the turret turns by at most 36 + 120 * 1.5
  // = 216 degrees, so the largest starts pass only if it takes the shorter way up through 360. The
  // result must be exactly 0, not just near it.
  for (float angle = 1.7f; angle < 360; angle += 23.9f) {
    State().Angle = angle;
    Press(KeyCode::V);
    world.Run(0.1f);
    Release(KeyCode::V);
    world.Run(2);
    EXPECT_EQ(State().Angle, 0) << "from " << angle;
    EXPECT_FALSE(State().AutoCentre) << "else it never follows the mouse again, from " << angle;
  }
}

TEST_F(TurretTest, FollowsTheMouseAndKeepsItsDirectionWhileTheHullTurns) {
  auto& mouse = world.Options().GetComponentOf<MouseAimSettingsComponent>();
  mouse.Sensitivity = 0.3f;
  SetAxis("MouseX", 1);  // 60 degrees * 0.3 / 1080 px * 60 frames/s: 1 degree in each frame
  for (int frame = 0; frame < 31; ++frame) world.Frame();
  SetAxis("MouseX", 0);
  world.Run(2);
  EXPECT_TRUE(mouse.MouseAimActive);
  EXPECT_NEAR(State().Angle, 30, 1.1f);

  const float direction = WorldYaw();
  // Checks every short frame, not only the end, because a lag of one frame would already spoil a
  // shot. The remainder makes 359.8 and 0.1 differ by 0.3 instead of 359.7. The key stays down on
  // return, so D still turns the hull during the loop below, where only W and S are released.
  auto drive = [&](KeyCode key, float seconds) {
    Press(key);
    for (float time = 0; time < seconds; time += 1 / 144.0f) {
      world.Frame(1 / 144.0f);
      ASSERT_NEAR(std::remainder(WorldYaw() - direction, 360.0f), 0, 0.5f) << time;
      ASSERT_NEAR(std::remainder(AxisSystem::ShotYaw - direction, 360.0f), 0, 0.5f) << time;
    }
  };
  drive(KeyCode::D, 2);
  EXPECT_GT(vehicle.Body().GetTransform()->EulerAngles().Y, 120);
  for (int i = 0; i < 3; ++i) {  // the vehicle pitches, and the gun is tilted sideways
    drive(KeyCode::W, 0.5f);
    Release(KeyCode::W);
    drive(KeyCode::S, 0.5f);
    Release(KeyCode::S);
  }
}

TEST_F(TurretTest, AMouseMovementTurnsItEquallyFarAtEveryFrameRate) {
  world.Options().GetComponentOf<MouseAimSettingsComponent>().Sensitivity = 0.75f;  // the middle of the slider
  for (float frame : {1 / 30.0f, 1 / 60.0f, 1 / 240.0f}) {
    const float before = State().Angle;
    for (int part = 1; part <= 4; ++part) {
      MovePointerBy({5, 0});
      world.Frame(frame);
    }
    world.Run(1);
    // Four moves of 5 px make 20 px, which is 0.125 degrees per pixel at each frame length. The
    // second of waiting lets the turret catch up, since at 240 frames/s the four moves last only
    // 1/60 s.
    EXPECT_NEAR(State().Angle - before, 2.5f, 0.01f) << frame;
  }
}

TEST_F(TurretTest, TheMouseAimsAccordingToTheOptions) {
  const auto turn = [&] {
    const float before = State().Angle;
    SetAxis("MouseX", 1);
    world.Run(0.5f);
    SetAxis("MouseX", 0);
    // Waits with the axis at zero until the turret has settled, so that no rest of this movement
    // is counted in the next case.
    world.Run(1);
    return State().Angle - before;
  };
  world.Options().GetComponentOf<MouseAimSettingsComponent>().MouseAimEnabled = false;
  EXPECT_EQ(turn(), 0);
  world.Options().GetComponentOf<MouseAimSettingsComponent>().MouseAimEnabled = true;
  EXPECT_GT(turn(), 10);
  world.Options().AddComponentOf<MouseAimByKeyComponent>();
  EXPECT_EQ(turn(), 0);
  PressMouse(1);
  EXPECT_GT(turn(), 10) << "while the right button is held";
}

TEST_F(TurretTest, MouseMovementDoesNotCancelCentring) {
  Press(KeyCode::X);
  world.Run(1.5f);
  Release(KeyCode::X);
  EXPECT_GT(State().Angle, 90);
  Press(KeyCode::C);
  world.Frame();
  Release(KeyCode::C);
  world.Options().GetComponentOf<MouseAimSettingsComponent>().Sensitivity = 0.3f;
  SetAxis("MouseX", 1);  // 1 degree in one frame
  world.Frame();
  SetAxis("MouseX", 0);
  world.Run(5);
  // The turret starts from more than 90 degrees, so a cancelled centring would leave it far away.
  // The tolerance leaves room for the 1 degree from the mouse, on either side of zero.
  EXPECT_NEAR(std::remainder(State().Angle, 360.0f), 0, 1.5f);
}

TEST_F(TurretTest, SendsItsAngleWhenASlowMouseTurnsIt) {
  world.Options().GetComponentOf<MouseAimSettingsComponent>().Sensitivity = 0.3f;
  const BattleVehicle copy = world.Add({.Position = {20, 0, 0}});  // the vehicle as other clients see it
  for (int frame = 0; frame < 300; ++frame) {
    // First at 30 degrees/s, which is a third of the turret's speed, then a pause, then at full speed.
    SetAxis("MouseX", frame < 160 ? 0.5f : frame < 180 ? 0 : 5);
    world.Frame();
    for (MovementReceivedEvent& relayed : std::exchange(AxisSystem::Sent, {})) {
      // Drops the state of the body and leaves the rest of the packet, so the copy is not given
      // the pose of the sender 20 m away.
      relayed.Packet.State = {};
      copy.Vehicle->ScheduleEvent(relayed);
    }
    const float seen = copy.Weapon->GetComponentOf<TurretState>().Angle;
    // While the turret turns, the copy may lag by up to 10 degrees. Frame 179 is the last of the
    // 20 frames of pause, and by then the final angle must have arrived, even though the turret no
    // longer moves.
    EXPECT_LT(std::fabs(TurretMath::Wrap180(State().Angle - seen)), frame == 179 ? 0.6f : 10);
  }
  EXPECT_GT(State().Angle, 75);
}

TEST_F(TurretTest, AStabilisedTurretTurnsMoreSlowlyWhileItHasATarget) {
  vehicle.Weapon->AddComponentOf<StabiliserSettings>([](auto& hold) { hold.Strength = 1, hold.MinimumFactor = 0.2f; });
  vehicle.Weapon->AddComponentOf<CurrentTarget>();
  Press(KeyCode::X);
  world.Run(2);
  // With full strength the minimum factor alone sets the top speed: 120 * 0.2 = 24 degrees/s. The
  // key stays down, so the speed can climb back once the target is gone.
  EXPECT_NEAR(State().AngularSpeed, 120 * 0.2f, 0.01f);
  vehicle.Weapon->RemoveComponentOf<CurrentTarget>();
  world.Run(2);
  EXPECT_EQ(State().AngularSpeed, 120);
}

TEST_F(TurretTest, StillTurnsAfterInvalidNumbers) {
  const float bad = std::numeric_limits<float>::quiet_NaN();
  SetAxis("MouseX", 3);
  // A mouse movement in a frame of zero length would give infinity if it were divided by the frame
  // time.
  world.Frame(0);
  SetAxis("MouseX", 0);
  auto& config = vehicle.Weapon->GetComponentOf<TurretConfigComponent>();
  config.MaxSpeed = bad;
  config.Acceleration = -5;
  Press(KeyCode::X);
  world.Run(1);
  EXPECT_GT(State().Angle, 10);
  EXPECT_LT(State().Angle, 90);
  // The value just below zero is the subtle one: -0.00001f + 360 rounds to exactly 360 as a float,
  // which is outside the half-open range. A NaN result fails too, because both comparisons are
  // false for it.
  for (float angle : {bad, Mathf::Infinity, 1e20f, -0.00001f, 725.0f, -90.0f}) {
    float wrapped = TurretMath::Wrap360(angle);
    EXPECT_TRUE(wrapped >= 0 && wrapped < 360) << angle;
  }
  EXPECT_EQ(TurretMath::Wrap360(-90), 270);
  EXPECT_EQ(TurretMath::Wrap180(200), -160);
}

TEST_F(TurretTest, StopsWhenThePlayerLosesControlOfTheVehicle) {
  Press(KeyCode::X);
  world.Run(0.5f);
  vehicle.Vehicle->RemoveComponentOf<ControlEnabledComponent>();
  // No frame runs between the removal and this check, so the axis must drop to 0 during the
  // removal itself, although X is still held. The exact comparison below also rules out any
  // coasting.
  EXPECT_EQ(AxisSystem::Axes, (std::vector<float>{1, 0}));
  float angle = State().Angle;
  world.Run(0.5f);
  EXPECT_EQ(State().Angle, angle);
}
