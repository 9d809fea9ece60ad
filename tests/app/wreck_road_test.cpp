/*
 * Follows a destroyed vehicle on the client: the hull gives way to burning debris, and the repair
 * brings it back with the camera behind it. The other tests exchange entities around a wreck and
 * let a wreck arrive that the client has not seen whole. Changes are made on the practice server,
 * and the checks read the client's components and scene after some game time has run.
 */
#include <gtest/gtest.h>

#include "app/battle_run.h"
#include "battle/vehicle/body/vehicle_body.h"
#include "battle/vehicle/vehicle_state.h"
#include "framework/system.h"
#include "fx/vehicle_model/debris.h"
#include "fx/vehicle_model/materials/vehicle_renderers.h"
#include "model/options/game_settings.h"
#include "model/vehicle/model_objects.h"
#include "model/vehicle/model_parts.h"
#include "platform/graphics/camera.h"
#include "platform/graphics/particles.h"
#include "practice/practice_player.h"

using namespace game;

static bool IsSeen(const std::string& name) {
  // Finds the copy of a prefab by name. If there is none, the empty reference makes the result
  // false; a copy without live particles is not seen either.
  const Ref<GameObject> effect = GameObject::Find(name + " (copy)");
  const Ref<ParticleSystem> particles = effect ? effect->GetComponent<ParticleSystem>() : Ref<ParticleSystem>();
  return particles && particles->ParticleCount() > 0;
}

TEST(WreckRoad, DestroyedHullBurnsUntilItIsRepaired) {
  test::PracticeMachine machine;
  test::GameRun run{machine};
  const IEntity& vehicle = test::EnterBattle(run);
  // These references are read again after the repair, so the test relies on the entity keeping
  // both components throughout.
  const Renderer& hull = *vehicle.GetComponentOf<PartRendererComponent>().Renderer;
  const DebrisBurst& debris = vehicle.GetComponentOf<DebrisBurst>();
  // Ends the test at once on a lower level, where the checks on the debris would mean nothing.
  ASSERT_GE(GameSettings::Instance.Get()->QualityLevelIndex, 2) << "lower quality levels have no debris";
  EXPECT_TRUE(hull.Enabled);
  EXPECT_FALSE(debris.Clone->ActiveSelf());

  ServerClient& server = machine.Server.Player().Client;
  // Lowers the health so that the bots need less time to destroy the vehicle.
  server.Change<HealthComponent>(server.Get(vehicle.Id()), [](auto& health) { health.Value = 200; });
  bool isBurning = false, hasSplinters = false;
  ASSERT_TRUE(run.Until([&] { return vehicle.HasComponentOf<DestroyedComponent>(); }, 180 * 60))
      << "the bots have to destroy the vehicle";
  // Watches for 20 * 0.05 = 1 s and remembers what it has seen, because fire and splinters need
  // not be visible in the same step.
  for (int i = 0; i < 20; ++i) {
    run.Run(0.05f);
    isBurning |= IsSeen("WreckFire");
    hasSplinters |= IsSeen("HullSplinters");
  }
  EXPECT_TRUE(isBurning);
  EXPECT_TRUE(hasSplinters);
  EXPECT_FALSE(hull.Enabled) << "the debris replaces the hull";
  EXPECT_TRUE(debris.Clone->ActiveInHierarchy());
  for (const Ref<Transform>& piece : debris.Clone->GetTransform()->Children()) {
    EXPECT_GT(piece->Position().Y, -0.5f) << "the debris does not fall through the ground";
  }
  ASSERT_TRUE(run.Until([&] { return !vehicle.HasComponentOf<DestroyedComponent>(); }));
  // One short step only: the camera has to jump to the new place rather than travel there.
  run.Run(0.05f);
  const Transform &eye = *Camera::Main()->GetTransform(),
                  &body = *vehicle.GetComponentOf<RigidbodyComponent>().Rigidbody->GetTransform();
  EXPECT_LT(Vector3::Distance(eye.Position(), body.Position()), 15) << "the camera is behind the new vehicle at once";
  // The remainder brings the difference into -180 to 180, so angles on both sides of zero compare
  // well: 359 and 1 differ by 358, which becomes -2 and passes.
  EXPECT_LT(std::fabs(std::remainder(eye.EulerAngles().Y - body.EulerAngles().Y, 360.0f)), 10);
  // The hull and the debris get 2 s to change back; only the camera is checked at once.
  run.Run(2);
  EXPECT_TRUE(hull.Enabled);
  EXPECT_FALSE(debris.Clone->ActiveSelf());
}

TEST(WreckRoad, WreckCanGetAnotherGunAndMap) {
  test::PracticeMachine machine;
  test::GameRun run{machine};
  const IEntity& vehicle = test::EnterBattle(run);
  ServerClient& server = machine.Server.Player().Client;
  const auto exchange = [&](EntityId id) {
    // Copies the name and the components first, because both are needed after the entity has been
    // unshared.
    const std::string name(server.Get(id).Name());
    const auto components = server.Get(id).Components();
    server.Unshare(id);
    run.Run(0.3f);
    server.Share(id, components, name);
    run.Run(1);
  };
  server.Change<HealthComponent>(server.Get(vehicle.Id()), [](auto& health) { health.Value = 1; });
  ASSERT_TRUE(run.Until([&] { return vehicle.HasComponentOf<DestroyedComponent>(); }, 180 * 60));
  // Exchanges the gun at +100 and then the entity at -199, while the wreck itself stays.
  for (EntityId id : {vehicle.Id() + 100, vehicle.Id() - 199}) {
    exchange(id);
    EXPECT_FALSE(run.Shown("Weapon/Gauge")) << "a wreck cannot shoot";
  }
  // Neither exchange may bring the vehicle back to life, and the camera must still be near the
  // wreck.
  EXPECT_TRUE(vehicle.HasComponentOf<DestroyedComponent>());
  EXPECT_LT(Vector3::Distance(Camera::Main()->GetTransform()->Position(),
                              vehicle.GetComponentOf<RigidbodyComponent>().Rigidbody->Position()),
            20);
}

TEST(WreckRoad, LatePlayerSeesAWreckInPieces) {
  test::PracticeMachine machine;
  test::GameRun run{machine};
  const EntityId other = test::EnterBattle(run).Id() + 5;
  ServerClient& server = machine.Server.Player().Client;
  auto vehicle = server.Get(other).Components(), gun = server.Get(other + 100).Components();
  server.Unshare(other + 100);
  server.Unshare(other);
  run.Run(0.3f);
  // Added before sharing, so the client gets the vehicle as a wreck from the start and sees no
  // moment of destruction.
  vehicle.push_back(std::make_shared<DestroyedComponent>());
  server.Share(other, vehicle, "vehicle");
  server.Share(other + 100, gun, "weapon");
  // Waits for the paint as well as the entity, because the renderer and the debris are read next.
  ASSERT_TRUE(run.Until([&] {
    return EntityLookup::HasEntity(other) && EntityLookup::GetEntityById(other).HasComponentOf<PartPainted>();
  }));
  run.Run(0.5f);
  const IEntity& wreck = EntityLookup::GetEntityById(other);
  EXPECT_FALSE(wreck.GetComponentOf<PartRendererComponent>().Renderer->Enabled);
  EXPECT_TRUE(wreck.GetComponentOf<DebrisBurst>().Clone->ActiveInHierarchy());
}
