/*
 * Checks that the visible model follows the physics body and turret without jerks. The filter test
 * works on numbers alone; the others move a vehicle in a battle world and compare the simulated
 * object with the one that is shown. Both sides of smoothing are covered: corrections must be
 * spread over frames, but the shown gun must not trail its real aim, and a new spawn point must be
 * shown at once.
 */
#include "battle/vehicle/sync/visual_smoothing.h"

#include <gtest/gtest.h>

#include "battle/vehicle/sync/movement.h"
#include "battle/vehicle/turret/muzzle_points.h"
#include "battle/vehicle/turret/turret.h"
#include "battle/vehicle/vehicle_state.h"
#include "model/vehicle/model_objects.h"
#include "platform/machine/testing.h"
#include "support/battle_world.h"

using namespace game;
using test::BattleVehicle;
using test::BattleWorld;

TEST(PositionFilter, MovesTheEstimateByItsGain) {
  PositionFilter filter({10, 0, 0});
  EXPECT_NEAR(filter.Gain(), 2.1f / 22.1f, 1e-6f);
  filter.Update({20, 0, 0}, 2);
  // Two units of time are two steps with the same gain. Each leaves 20 / 22.1 of the distance, so
  // about 0.819 of it remains and the estimate goes from 10 to about 11.81.
  EXPECT_NEAR(filter.Estimate.X, 10 + 10 * (1 - std::pow(20 / 22.1f, 2.0f)), 1e-4f);

  filter.Init({});
  filter.Update({1, 1, 1}, 3.03f);
  // Only whole units are worked off: 3.03 gives three steps and keeps 0.03 for the next update.
  EXPECT_NEAR(filter.ElapsedUnits, 0.03f, 1e-5f);
  for (int i = 0; i < 100; ++i) filter.Update({1, 1, 1}, 1);
  // With repeated updates the gain settles at a fixed value, so the filter does not stop reacting
  // after a long time.
  EXPECT_NEAR(filter.Gain(), 0.27f, 0.005f);
  // A broken covariance would spread into the estimate. The update must restore the initial
  // covariance and leave the estimate at 1, not move it towards 9.
  filter.Covariance = std::numeric_limits<float>::quiet_NaN();
  filter.Update({9, 9, 9}, 1);
  EXPECT_NEAR(filter.Estimate.X, 1, 1e-4f) << "the measurement is ignored";
  EXPECT_EQ(filter.Covariance, PositionFilter::InitialCovariance);
}

TEST(VisualSmoothing, TheModelMovesSmoothlyWhenTheBodyJumps) {
  BattleWorld world;
  world.LevelGround();
  BattleVehicle vehicle = world.Add({});
  Transform& seen = *vehicle.Vehicle->GetComponentOf<SceneObjectComponent>().GameObject->GetTransform();
  EXPECT_EQ(seen.Position(), vehicle.Position());
  vehicle.Body().SetPosition({1, 0, 0});
  world.Frame();
  // One frame must cover some of the 1 m jump but less than a tenth of it. The rest follows within
  // 1.5 s.
  EXPECT_GT(seen.Position().X, 0.001f);
  EXPECT_LT(seen.Position().X, 0.1f);
  world.Run(1.5f);
  EXPECT_NEAR(seen.Position().X, 1, 0.01f);

  Transform& turret = *vehicle.Turret()->GetTransform();
  Transform& model = *vehicle.Vehicle->GetComponentOf<AttachedPartComponent>().Part->GetTransform();
  model.SetLocalEulerAngles({0, 10, 0});
  // 350 is the same as -10, so the short way from 10 leads down through 0. The long way would
  // raise the angle above 10.
  turret.SetLocalEulerAngles({0, 350, 0});
  world.Frame();  // the turret turns back, because only its object was turned; the model follows the short way
  EXPECT_LT(std::remainder(model.LocalEulerAngles().Y, 360.0f), 10);
  EXPECT_GT(std::remainder(model.LocalEulerAngles().Y, 360.0f), 8);
}

TEST(VisualSmoothing, TheVisibleGunPointsWhereItAimsWhileTheHullTurns) {
  BattleWorld world;
  world.LevelGround();
  const BattleVehicle vehicle = world.Add({.IsOwn = true});
  const Transform& model = *vehicle.Vehicle->GetComponentOf<AttachedPartComponent>().Part->GetTransform();
  const MuzzlePoints& muzzles = vehicle.Weapon->GetComponentOf<MuzzlePoints>();
  for (const bool isAiming : {false, true}) {  // first the gun turns with the hull, then it keeps its aim
    world.Options().GetComponentOf<MouseAimSettingsComponent>().MouseAimActive = isAiming;
    Press(KeyCode::D);
    for (int frame = 0; frame < 90; ++frame) {
      world.Frame();
      EXPECT_LT(Vector3::Angle(model.Forward(), vehicle.Turret()->GetTransform()->Forward()), 2) << frame;
      // Brings the shown muzzle into the model's space. It must lie where the real muzzle lies in
      // its own parent, or shots would seem to start beside the barrel.
      const Vector3 local = model.InverseTransformPoint(muzzles.CurrentSeen()->Position());
      EXPECT_LT(Vector3::Distance(local, muzzles.Current()->LocalPosition()), 0.05f);
    }
    Release(KeyCode::D);
    // Lets the hull stop turning before the next mode is tried.
    world.Run(1);
  }
}

TEST(VisualSmoothing, GunsOfOtherPlayersTurnSmoothlyBetweenMessages) {
  BattleWorld world;
  world.LevelGround();
  const BattleVehicle other = world.Add({});
  const Transform& model = *other.Vehicle->GetComponentOf<AttachedPartComponent>().Part->GetTransform();
  float lastStep = 0;
  for (int frame = 0; frame < 240; ++frame) {
    if (frame % 8 == 0) {  // the other player turns on the spot and aims at the same point
      MovementReceivedEvent event;
      event.Packet.TurnAxis = 1;
      event.Packet.TurretAxis = -1;
      // The turret angle is relative to the hull, so the negative hull heading keeps the aim fixed
      // in the world: at a heading of 30 the gun is sent as -30.
      event.Packet.TurretAngle = -other.Body().GetTransform()->EulerAngles().Y;
      world.Engine().ScheduleEvent(event, *other.Vehicle);
    }
    const Vector3 before = model.Forward();
    world.Frame();
    const float step = Vector3::SignedAngle(before, model.Forward(), Vector3::Up);
    // The first 120 frames let the turn reach a steady rate. After that, a message every eighth
    // frame must not show as a change between neighbouring steps.
    if (frame > 120) EXPECT_LT(std::fabs(step - lastStep), 0.8f) << frame;
    lastStep = step;
  }
}

TEST(VisualSmoothing, AVehicleThatAppearsAgainAimsStraightAhead) {
  BattleWorld world;
  world.LevelGround();
  const BattleVehicle vehicle = world.Add({.IsOwn = true});
  const Transform &gun = *vehicle.Turret()->GetTransform(),
                  &seen = *vehicle.Vehicle->GetComponentOf<AttachedPartComponent>().Part->GetTransform();
  world.Options().GetComponentOf<MouseAimSettingsComponent>().MouseAimActive = true;
  vehicle.Weapon->GetComponentOf<TurretState>().PendingAimOffset = 100;
  world.Run(2);
  // Makes sure that the gun has really turned away, as otherwise the checks after the new spawn
  // would prove little.
  ASSERT_GT(gun.EulerAngles().Y, 90);
  vehicle.Vehicle->RemoveComponentOf<SpawnMovementComponent>();
  // No turret angle is set here, so the gun has to point along the new hull heading of 135.
  vehicle.Vehicle->AddComponentOf<SpawnMovementComponent>([](auto& spawn) {
    spawn.State.Position = {50, 0.8f, 0};
    spawn.State.Orientation = Quaternion::Euler(0, 135, 0);
  });
  for (int frame = 0; frame < 30; ++frame) {
    world.Frame();
    EXPECT_NEAR(gun.EulerAngles().Y, 135, 0.2f) << frame;
    // Checked from the first frame on, because smoothing from the old aim would show the gun
    // sweeping round.
    EXPECT_NEAR(seen.EulerAngles().Y, 135, 0.2f) << frame;
  }
}
