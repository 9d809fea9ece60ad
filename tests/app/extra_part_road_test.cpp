/*
 * Checks that another vehicle gets its model parts back when its entities leave and return in
 * different orders. The tests act on the practice server, by removing a group component or by
 * unsharing an entity and sharing it again with its saved components, and then look at the
 * client's scene and entities. The client follows only as the run advances, so each change is
 * followed by Run or Until.
 */
#include <gtest/gtest.h>

#include "app/battle_run.h"
#include "battle/vehicle/body/combined_parts.h"
#include "framework/system.h"
#include "model/groups.h"
#include "model/vehicle/model_objects.h"
#include "practice/practice_player.h"

namespace game {
namespace {

TEST(ExtraPartRoad, ReturningVehicleHasItsExtraPart) {
  test::PracticeMachine machine;
  test::GameRun run{machine};
  // The vehicle after the player's own; its gun has the same id plus 100.
  const EntityId other = test::EnterBattle(run).Id() + 1;
  ServerClient& server = machine.Server.Player().Client;
  auto part = std::make_shared<ExtraPartComponent>();
  part->Name = "PracticeTurretModel";
  const auto group = std::make_shared<VehicleGroupComponent>(other);
  ServerEntity& entity = server.Share(987655, {part, group}, "part");
  // The model in the scene is a copy of the named prefab, hence the suffix.
  const auto isShown = [] { return !!GameObject::Find("PracticeTurretModel (copy)"); };
  ASSERT_TRUE(run.Until(isShown, 300));
  // The group is the part's link to the vehicle. Without it the model must vanish, although both
  // entities still exist.
  server.Remove<VehicleGroupComponent>(entity);
  run.Run(0.2f);
  EXPECT_FALSE(isShown());
  server.Add(entity, group);
  ASSERT_TRUE(run.Until(isShown, 300));

  // Copied before the entities are unshared, since they are needed to share them again. The part's
  // own entity stays on the server throughout.
  const auto vehicle = server.Get(other).Components(), gun = server.Get(other + 100).Components();
  server.Unshare(other + 100);
  server.Unshare(other);
  run.Run(0.2f);
  EXPECT_FALSE(isShown());
  server.Share(other, vehicle, "vehicle");
  server.Share(other + 100, gun, "weapon");
  EXPECT_TRUE(run.Until(isShown, 300));
}

TEST(ExtraPartRoad, VehicleCanReturnWhileItsGunStays) {
  test::PracticeMachine machine;
  test::GameRun run{machine};
  const EntityId other = test::EnterBattle(run).Id() + 1;
  run.Run(1);
  ServerClient& server = machine.Server.Player().Client;
  const auto isShown = [&] {
    // HasEntity is asked first because the vehicle is absent for part of the test.
    return EntityLookup::HasEntity(other) && EntityLookup::GetEntityById(other).HasComponentOf<PartsShownMarker>();
  };
  ASSERT_TRUE(isShown());
  // Holding the component allows a look at the turret's object even after the gun entity is gone.
  const auto turret = EntityLookup::GetEntityById(other + 100).ShareComponentOf<SceneObjectComponent>();
  const auto vehicle = server.Get(other).Components();
  server.Unshare(other);
  run.Run(0.5f);
  server.Share(other, vehicle, "vehicle");
  EXPECT_TRUE(run.Until(isShown, 300));
  ASSERT_TRUE(turret->GameObject);
  EXPECT_TRUE(turret->GameObject->ActiveInHierarchy());

  ServerEntity& gun = server.Get(other + 100);  // leaves its vehicle before the vehicle is removed
  const auto group = gun.ShareComponent(ClassOf<VehicleGroupComponent>());
  server.Remove<VehicleGroupComponent>(gun);
  run.Run(0.2f);
  server.Unshare(other);
  run.Run(0.5f);
  // The vehicle is back half a second before the gun joins its group, so it has to wait for the
  // gun and be completed later.
  server.Share(other, vehicle, "vehicle");
  run.Run(0.5f);
  server.Add(gun, group);
  EXPECT_TRUE(run.Until(isShown, 300));

  server.Unshare(other);
  server.Unshare(other + 100);
  run.Run(2);  // until the hint about keys has faded, too
  EXPECT_FALSE(turret->GameObject) << "no vehicle uses the turret any more";
}

}  // namespace
}  // namespace game
