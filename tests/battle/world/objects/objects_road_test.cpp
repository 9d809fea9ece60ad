/*
 * Plays two objects through a whole game run against a practice server: a module whose light goes
 * when the module does, and a barrel that explodes once when the vehicle drives into it. The test
 * shares entities on the server's side, lets the game run for a while, and then looks at the scene
 * or at the events that reached the server.
 */
#include <gtest/gtest.h>

#include "app/battle_run.h"
#include "battle/vehicle/body/vehicle_body.h"
#include "battle/weapons/firing/weapon_charge.h"
#include "battle/weapons/hits/area_hit.h"
#include "battle/weapons/weapon_settings.h"
#include "battle/world/objects/ground_point.h"
#include "battle/world/objects/keyed_spawning.h"
#include "battle/world/objects/ready_light.h"
#include "framework/make.h"
#include "model/groups.h"
#include "model/vehicle/slot_state.h"

using namespace game;

TEST(ObjectsRoad, VehicleLosesTheLightOfAModuleAndItsBarrelExplodesOnce) {
  constexpr EntityId module = 5001, barrel = 5002;
  int explosions = 0;
  test::PracticeMachine machine;
  test::GameRun run(machine);
  const IEntity& vehicle = test::EnterBattle(run);
  ServerClient& server = machine.Server.Player().Client;
  // The capture copies the old handler before the new one replaces it, and every event is passed
  // on to it, so the server goes on working. A splash counts only if its first target is the
  // barrel.
  server.OnEvent = [&, inner = server.OnEvent](EcsEvent& event, const std::vector<EntityPointer>& targets) {
    explosions += dynamic_cast<SplashResultEvent*>(&event) && targets[0]->Id() == barrel;
    inner(event, targets);
  };
  const auto group = std::make_shared<VehicleGroupComponent>(vehicle.Id());
  server.Share(module, {group, Make<SlotIndexComponent>(), Make<ChargePool>([](auto& pool) { pool.Max = 1; }),
                        Make<ModuleChargeCost>([](auto& cost) { cost.Cost = 0.5f; })});
  run.Run(0.5f);
  // This handle turns false when its object is destroyed, so the same handle shows that the light
  // was there and that it went.
  const Ref<GameObject> light = EntityLookup::GetEntityById(module).GetComponentOf<MountedObjectComponent>().Instance;
  EXPECT_TRUE(light);
  server.Unshare(module);
  run.Run(0.1f);
  EXPECT_FALSE(light);

  // The barrel stands 8 units along z from the body and has a radius of 1, so the vehicle has to
  // drive to reach it.
  const Vector3 place = vehicle.GetComponentOf<RigidbodyComponent>().Rigidbody->Position() + Vector3(0, 0, 8);
  server.Share(barrel, {group, Make<PrefabKeyComponent>([](auto& look) { look.Key = PrefabKeys::Beacon; }),
                        Make<ObjectPositionComponent>([&](auto& stands) { stands.Position = place; }),
                        Make<ObjectRadiusComponent>([](auto& area) { area.Radius = 1; }),
                        Make<FixedSurfaceComponent>([&](auto& fire) { fire.Surface = {place, Vector3::Up}; }),
                        Make<AreaRadius>([](auto& fire) { fire.Radius = 7; })});
  run.Run(0.5f);
  platform::Press(KeyCode::W);
  EXPECT_TRUE(run.Until([&] { return explosions > 0; }, 300));
  // Leaves time for a second explosion, which would make the count 2.
  run.Run(0.5f);
  EXPECT_EQ(explosions, 1);
}
