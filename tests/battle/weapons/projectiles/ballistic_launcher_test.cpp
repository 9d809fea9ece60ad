/*
 * Checks the pad that throws vehicles to a target: the velocity it calculates, which vehicles it
 * accepts, and the flight itself. The first test moves a vehicle by hand and calls the trigger
 * directly, so the limits can be tested exactly. The second leaves everything to the physics, from
 * driving onto the pad to landing.
 */
#include "battle/weapons/projectiles/ballistic_launcher.h"

#include "battle/vehicle/driving/launch_velocity.h"
#include "battle/vehicle/vehicle_state.h"
#include "battle/weapons/weapon_test.h"
#include "platform/machine/testing.h"

using namespace game;

using BallisticLauncherTest = WeaponTest<>;

TEST_F(BallisticLauncherTest, ThrowsVehiclesOntoItsTarget) {
  Ref<GameObject> pad = GameObject::Create("Pad", [](GameObject& object) {
    Ref<BoxCollider> box = object.AddComponent<BoxCollider>();
    box->Size = {8, 8, 8};
    box->IsTrigger = true;
    object.AddComponent<BallisticLauncher>()->Target = object.Child("Target")->GetTransform();
  });
  auto& launcher = *pad->GetComponent<BallisticLauncher>();
  launcher.Target->SetPosition({0, 3, 20});

  Physics::SetGravity({0, -9.81f, 0});
  // At 45 degrees both parts of the velocity are equal: the root of 9.81 * 20 / 2 is 9.905. The
  // target's height of 3 does not change this.
  EXPECT_NEAR(launcher.LaunchVelocityFor({0, 0, 0}, {0, 3, 20}).Y, 9.905f, 0.001f);
  EXPECT_NEAR(launcher.LaunchVelocityFor({0, 0, 0}, {0, 3, 20}).Z, 9.905f, 0.001f);
  // A target straight above has no horizontal distance, which gives no throw at all.
  EXPECT_EQ(launcher.LaunchVelocityFor({0, 0, 0}, {0, 3, 0}), Vector3::Zero);

  test::BattleVehicle tank = world.Add({.Position = {2.1f, 0, 0}, .IsEnabled = false});
  const Ref<Collider> part = tank.Body().GetGameObject()->GetComponentInChildren<Collider>(true);
  // Keeps the physics from moving the body away from the positions set below.
  tank.Body().IsKinematic = true;
  // The component stays on the vehicle after a launch, so the cases that are refused have to come
  // before the first success.
  auto launches = [&](float x) {
    tank.Body().SetPosition({x, 0, 0});
    launcher.OnTrigger(part);
    return tank.Vehicle->HasComponentOf<LaunchVelocity>();
  };
  EXPECT_FALSE(launches(2)) << "it cannot drive";
  tank.Vehicle->AddComponentOf<ControlEnabledComponent>();
  // The limit lies at x = 2 and includes it: 2.01 is refused, 2 is accepted.
  EXPECT_FALSE(launches(2.01f));
  EXPECT_TRUE(launches(2));

  auto& launch = tank.Vehicle->GetComponentOf<LaunchVelocity>();
  launch.MarkLanded();
  world.Run(0.5f);
  // The second launch uses the same component again, so its landed mark has to be reset.
  launcher.OnTrigger(part);
  EXPECT_FALSE(launch.Landed) << "the second flight is a new one";
  EXPECT_EQ(launch.SpeedLimitFactor(), 0);
}

TEST_F(BallisticLauncherTest, APadThrowsVehiclesThatDriveOntoIt) {
  GameObject::Create("Pad", [](GameObject& object) {
    object.Layer = 8;  // the layer of triggers, which vehicles can touch
    object.GetTransform()->SetPosition({0, 0, 12});
    Ref<BoxCollider> box = object.AddComponent<BoxCollider>();
    box->Size = {8, 8, 8};
    box->IsTrigger = true;
    auto launcher = object.AddComponent<BallisticLauncher>();
    launcher->Target = GameObject::Create("Target")->GetTransform();
    launcher->Target->SetPosition({0, 0, 40});
  });
  test::BattleVehicle tank = world.Add({.IsOwn = true});
  Press(KeyCode::W);
  float highest = 0, landing = 0;
  // Stops at the landing; if there is none in 360 frames, landing stays 0 and the last check
  // fails.
  for (int frame = 0; frame < 360 && landing == 0; ++frame) {
    world.Frame();
    highest = std::max(highest, tank.Position().Y);
    // The vehicle also starts near the ground, so a landing counts only after it has been higher
    // than 2 m.
    if (highest > 2 && tank.Position().Y < 0.1f) landing = tank.Position().Z;
  }
  // A height of 7.3 m belongs to a flight of about 29 m, from z = 11 on the pad, which reaches
  // from 8 to 16, to the target at 40.
  EXPECT_NEAR(highest, 7.3f, 1.5f);  // a quarter of the distance, as for a throw at 45 degrees
  EXPECT_NEAR(landing, 40, 4);
}
