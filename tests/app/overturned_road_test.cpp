/*
 * Turns the user's vehicle over in a running battle and sets it upright again, and requires the
 * TiltedSince component on the vehicle and the "Tilted" request in the message presenter to come
 * and go together.
 */
#include <gtest/gtest.h>

#include "app/battle_run.h"
#include "battle/hud/messages/message_presenter.h"
#include "battle/vehicle/body/vehicle_body.h"
#include "battle/vehicle/driving/upright_check.h"

namespace game {
namespace {

TEST(OverturnedRoad, WarningStaysWhileTheVehicleIsOverturned) {
  test::PracticeMachine machine;
  test::GameRun run{machine};
  IEntity& vehicle = test::EnterBattle(run);
  const Ref<HudMessagePresenter> message = Object::FindObjectsOfType<HudMessagePresenter>().at(0);
  const auto turn = [&](float angle) {
    Rigidbody& body = *vehicle.GetComponentOf<RigidbodyComponent>().Rigidbody;
    const Quaternion pose = Quaternion::Euler(0, 0, angle);
    // 20 steps of 0.05 hold the pose for one second of game time. Rotation and spin are set before
    // each step, because the physics would otherwise move the body on.
    for (int step = 0; step < 20; ++step) {  // keeps the vehicle in this position
      body.SetRotation(pose);
      body.SetAngularVelocity(Vector3::Zero);
      run.Run(0.05f);
    }
  };
  turn(120);
  ASSERT_TRUE(vehicle.HasComponentOf<TiltedSince>());
  EXPECT_TRUE(message->Requests.contains("Tilted"));
  turn(0);
  ASSERT_FALSE(vehicle.HasComponentOf<TiltedSince>());
  EXPECT_FALSE(message->Requests.contains("Tilted"));
}

}  // namespace
}  // namespace game
