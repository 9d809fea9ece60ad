/*
 * Checks when the player's own vehicle marks its place as occupied. A snap event makes it compare
 * the place with the other vehicles: one nearer than the minimum distance brings SpawnAreaBlocked,
 * a free place takes it away. The first test also calls IsFree directly to find the exact limits,
 * and the second counts the marks through a listener.
 */
#include "battle/world/spawn_area.h"

#include <gtest/gtest.h>

#include "battle/vehicle/sync/movement.h"
#include "battle/vehicle/vehicle_state.h"
#include "framework/entities/entity_internal.h"
#include "support/battle_world.h"

using namespace game;
using test::BattleVehicle;
using test::BattleWorld;

TEST(SpawnArea, AVehicleRequestsAnotherPlaceWhenItsOwnIsOccupied) {
  BattleWorld world;
  world.Ground({0, -1, 0}, {100, 2, 100});
  world.Engine().CreateEntity("Thing").AddComponentOf<SpawnAreaSettings>(
      [](auto& settings) { settings.MinimumDistance = 6; });
  BattleVehicle own = world.Add({.IsOwn = true});
  EXPECT_FALSE(own.Vehicle->HasComponentOf<SpawnAreaBlocked>());
  // The other vehicle is 5 away and the minimum is 6. It blocks the place although it is a ghost.
  BattleVehicle other = world.Add({.Position = {0, 0, 5}, .IsGhost = true});
  MovementSnappedEvent snapped;
  own.Vehicle->ScheduleEvent(snapped);
  EXPECT_TRUE(own.Vehicle->HasComponentOf<SpawnAreaBlocked>());
  world.Engine().DeleteEntity(*other.Weapon);
  world.Engine().DeleteEntity(*other.Vehicle);
  own.Vehicle->ScheduleEvent(snapped);
  EXPECT_FALSE(own.Vehicle->HasComponentOf<SpawnAreaBlocked>());

  SpawnAreaSettings settings;
  settings.MinimumDistance = 6;
  // Height does not count: the point at 15.9 is 5.9 away along the ground and too near, although
  // the straight line from a height of 3 is about 6.6.
  EXPECT_TRUE(SpawnArea::IsFree({10, 3, 10}, std::vector<Vector3>{{10, 0, 16}}, settings)) << "exactly far enough";
  EXPECT_FALSE(SpawnArea::IsFree({10, 3, 10}, std::vector<Vector3>{{10, 0, 15.9f}}, settings));
  // The list of vehicles is empty, so nothing is too near; the ground simply ends long before x =
  // 500.
  EXPECT_FALSE(SpawnArea::IsFree({500, 3, 0}, {}, settings)) << "no ground";
}

TEST(SpawnArea, EachOccupiedPlaceSendsARequestButNotForAWreck) {
  BattleWorld world;
  struct Server : IComponentListener {
    void OnComponentAdded(IEntity&, IComponent& added) override {
      // The listener hears of every added component, so the cast picks out the mark, and the
      // result adds 0 or 1.
      Requests += dynamic_cast<SpawnAreaBlocked*>(&added) != nullptr;
    }
    void OnComponentRemoving(IEntity&, IComponent&) override {}
    void OnComponentChanged(IEntity&, IComponent&) override {}
    int Requests = 0;
  } server;
  world.LevelGround();
  world.Engine().CreateEntity("Thing").AddComponentOf<SpawnAreaSettings>(
      [](auto& settings) { settings.MinimumDistance = 6; });
  BattleVehicle own = world.Add({.IsOwn = true});
  world.Add({.Position = {4, 0, 0}});
  Injected<IEngineService>()->AddComponentListener(server);
  MovementSnappedEvent snapped;
  // The place is still occupied at the second snap, and the count rises again: the mark has to be
  // added anew, not left in place.
  for (int requests : {1, 2}) {
    own.Vehicle->ScheduleEvent(snapped);
    EXPECT_EQ(server.Requests, requests);
  }
  own.Vehicle->AddComponentOf<DestroyedComponent>();
  // The listener is a local variable that is destroyed before the world, so the engine must let go
  // of it first.
  Injected<IEngineService>()->RemoveComponentListener(server);
  EXPECT_EQ(server.Requests, 2) << "it would carry the wreck away";
}
