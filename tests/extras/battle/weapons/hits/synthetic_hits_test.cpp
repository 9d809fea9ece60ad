/*
 * Checks that a trap gives a splash result when an enemy touches it, and none for a vehicle of its
 * own side. A touch is one event attached to both the trap and the vehicle, so that its handler
 * can compare the two.
 */
#include "extras/battle/weapons/hits/synthetic_hits.h"

#include "battle/vehicle/vehicle_state.h"
#include "battle/weapons/firing/module_activation.h"
#include "battle/weapons/hits/area_hit.h"
#include "battle/weapons/weapon_test.h"
#include "model/groups.h"
#include "model/vehicle/model_objects.h"

using namespace game;
using test::BattleVehicle;

using SyntheticHitsTest = WeaponTest<SplashResultEvent>;

TEST_F(SyntheticHitsTest, TrapsExplodeOnlyWhenAnEnemyTouchesThem) {
  const BattleVehicle own = world.Add({.IsOwn = true}), enemy = world.Add({.Position = {0, 0, 20}, .Side = 2});
  IEntity& trap = world.Engine().CreateEntity("Trap");
  trap.AddComponentOf<TargetMarkerComponent>();
  // The enemy above is on side 2, so the trap is hostile to it.
  trap.JoinGroup<TeamGroupComponent>(1);
  Give<HostileHitMarker>(&trap, [](auto&) {});
  Give<SceneObjectComponent>(&trap, [](auto& model) { model.GameObject = GameObject::Create("Trap"); });
  Give<AreaRadius>(&trap, [](auto& area) { area.Radius = 15; });
  auto touch = [&](const BattleVehicle& other) {
    ActivationPairSignal signal;
    world.Engine().NewEvent(signal).Attach(trap).Attach(other.Vehicle).Schedule();
    // This is the total so far, as nothing clears the list between touches. The own vehicle must
    // therefore go first to show its 0.
    return Heard<SplashResultEvent>::Events.size();
  };
  EXPECT_EQ(touch(own), 0u);
  EXPECT_EQ(touch(enemy), 1u);
}
