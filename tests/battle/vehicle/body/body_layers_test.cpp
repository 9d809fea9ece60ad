/*
 * Follows the collision layers of a wreck while its destroyed and ghost states begin and end in
 * different orders. Being destroyed comes first: as long as it lasts, a change of the ghost state
 * shows no effect. After the repair, the ghost state decides whether the vehicle is solid.
 */
#include <gtest/gtest.h>

#include "battle/vehicle/body/part_layers.h"
#include "battle/vehicle/vehicle_state.h"
#include "support/battle_world.h"

using namespace game;
using test::BattleVehicle;
using test::BattleWorld;

TEST(BodyLayers, AWreckIsSolidAgainOnlyAfterItsRepairAndItsGhostState) {
  constexpr PartLayers passed{2, 2, 15, 2, false}, ghost{20, 24, 15, 17, false}, solid{20, 18, 15, 17, true};
  BattleWorld world;
  world.LevelGround();
  BattleVehicle seenDying = world.Add({});
  seenDying.Vehicle->AddComponentOf<DestroyedComponent>();
  // This one arrives destroyed, so its layers must be right without the change having been seen.
  BattleVehicle seenLater = world.Add({.Position = {20, 0, 0}, .IsEnabled = false, .Extras = [](IEntity& vehicle) {
                                         vehicle.AddComponentOf<DestroyedComponent>();
                                       }});
  for (const BattleVehicle& wreck : {seenDying, seenLater}) {
    EXPECT_EQ(LayersOf(wreck), passed);
    wreck.Vehicle->AddComponentOf<GhostComponent>();
    wreck.Vehicle->RemoveComponentOf<GhostComponent>();
    EXPECT_EQ(LayersOf(wreck), passed) << "its ghost ends while it lies there";

    // The ghost state now begins before the repair and outlasts it, so it must be remembered while
    // it has no effect.
    wreck.Vehicle->AddComponentOf<GhostComponent>();
    EXPECT_EQ(LayersOf(wreck), passed);
    wreck.Vehicle->RemoveComponentOf<DestroyedComponent>();
    EXPECT_EQ(LayersOf(wreck), ghost) << "it was one already when it was repaired";
    wreck.Vehicle->RemoveComponentOf<GhostComponent>();
    EXPECT_EQ(LayersOf(wreck), solid);
    wreck.Vehicle->AddComponentOf<DestroyedComponent>();
    wreck.Vehicle->RemoveComponentOf<DestroyedComponent>();
    EXPECT_EQ(LayersOf(wreck), solid) << "repaired without a ghost";
  }
}
