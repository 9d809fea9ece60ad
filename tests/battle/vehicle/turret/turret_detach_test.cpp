/*
 * Destroys the player's vehicle and an enemy, follows the turret that flies off, and repairs both.
 * The player's turret detaches at once, while the enemy's waits for a velocity event. Removing
 * DestroyedComponent must undo the detachment.
 */
#include "battle/vehicle/turret/turret_detach.h"

#include <gtest/gtest.h>

#include "battle/vehicle/body/part_layers.h"
#include "battle/vehicle/vehicle_state.h"
#include "model/vehicle/model_objects.h"
#include "support/battle_world.h"

using namespace game;
using test::BattleVehicle;
using test::BattleWorld;

TEST(TurretDetach, ADestroyedVehicleLosesItsTurretUntilItIsRepaired) {
  BattleWorld world;
  world.LevelGround();
  BattleVehicle vehicle = world.Add({.IsOwn = true});
  BattleVehicle enemy = world.Add({.Position = {30, 0, 0}, .Side = 2});
  Ref<Behaviour> turret = vehicle.Vehicle->GetComponentOf<AttachedPartComponent>().Part;
  // Remembered before the turret flies off, so that the repair can be compared with the original
  // parent.
  Ref<Transform> mount = turret->GetTransform()->Parent();

  // The loop works on copies, but they refer to the same entities, so the changes show through
  // vehicle and enemy below.
  for (const BattleVehicle& dying : {vehicle, enemy}) {
    dying.Vehicle->RemoveComponentOf<ControlEnabledComponent>();
    dying.Vehicle->AddComponentOf<DestroyedComponent>();
  }
  EXPECT_EQ(LayersOf(vehicle), (PartLayers{2, 2, 15, 2, false}));
  // Read before a frame has run, so the upward push must come from adding DestroyedComponent
  // itself.
  EXPECT_GT(vehicle.Body().Velocity().Y, 0.9f);
  EXPECT_TRUE(vehicle.Vehicle->HasComponentOf<TurretDetachedComponent>());
  EXPECT_FALSE(enemy.Vehicle->HasComponentOf<TurretDetachedComponent>())
      << "the enemy's own game decides how this turret flies";
  float highest = 0;
  for (int frame = 0; frame < 120; ++frame) {
    world.Frame();
    highest = std::max(highest, turret->GetTransform()->Position().Y);
  }
  EXPECT_GT(highest, 1.9f);
  EXPECT_LT(highest, 4);
  EXPECT_GT(turret->GetTransform()->Position().Y, -0.05f) << "it lies on the ground";

  TurretVelocityEvent flight;
  flight.Velocity = {0, 3, 0};
  world.Engine().ScheduleEvent(flight, *enemy.Vehicle);
  EXPECT_TRUE(enemy.Vehicle->HasComponentOf<TurretDetachedComponent>());

  vehicle.Vehicle->RemoveComponentOf<DestroyedComponent>();
  EXPECT_EQ(turret->GetTransform()->Parent(), mount);
  // Returning to the mount is not enough: an offset left over from the flight would show the
  // turret beside its place.
  EXPECT_EQ(turret->GetTransform()->LocalPosition(), Vector3::Zero);
  EXPECT_FALSE(vehicle.Vehicle->HasComponentOf<TurretDetachedComponent>());
  enemy.Vehicle->RemoveComponentOf<DestroyedComponent>();
  EXPECT_EQ(LayersOf(enemy).Zone, 17) << "ghosts have to leave it again";
}
