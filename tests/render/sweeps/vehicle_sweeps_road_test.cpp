/*
 * Follows sweeps and shadows through a whole practice battle, from a change on the server to the
 * materials and sounds of the client. The tests change entities on the server, let the game run
 * for a while so that the change arrives, and then read the client's components. Without that run
 * after a change, the client would still be in its old state.
 */
#include <gtest/gtest.h>

#include "app/battle_run.h"
#include "model/vehicle/model_parts.h"
#include "practice/practice_player.h"
#include "render/materials/material_events.h"
#include "render/shadows/projected_shadows.h"
#include "render/sweeps/vehicle_sweeps.h"

using namespace game;

TEST(VehicleRenderRoad, SweepRunsWhileTheServerRequestsItAndTheShadowFadesWithTheModel) {
  test::PracticeMachine machine;
  test::GameRun run{machine};
  IEntity& vehicle = test::EnterBattle(run);
  const Ref<Renderer> hull = vehicle.GetComponentOf<PartRendererComponent>().Renderer;
  // Reads the material anew each time, because the sweep may exchange the renderer's materials
  // while it runs.
  auto progress = [&] { return hull->Materials()[0]->GetFloat(MaterialSweep::ProgressId); };

  ServerClient& server = machine.Server.Player().Client;
  ServerEntity& served = server.Get(vehicle.Id());
  server.Remove<SweepWantedMarker>(served);  // of the vehicle's appearance
  run.Run(0.1f);
  server.Add(served, std::make_shared<SweepWantedMarker>());
  // Read before the game runs again, so this is still the shader without a sweep. It has to return
  // once the marker is gone.
  const Ref<Shader> before = hull->Materials()[0]->Shader();
  EXPECT_TRUE(run.Until([&] { return progress() > 0.5f; }, 200));
  EXPECT_TRUE(hull->Materials()[0]->GetTexture(MaterialSweep::TextureId)) << "the light that is seen";
  EXPECT_TRUE(vehicle.GetComponentOf<MarkedSweepKit>().Sound->IsPlaying());
  server.Remove(served, ClassOf<SweepWantedMarker>());
  run.Run(0.1f);
  EXPECT_FALSE(vehicle.GetComponentOf<MarkedSweepKit>().Sweep->Enabled());
  EXPECT_EQ(hull->Materials()[0]->Shader(), before);

  auto alpha = [&] { return vehicle.GetComponentOf<ShadowCasterSettings>().ShadowColor.A; };
  EXPECT_EQ(alpha(), 0.5f);
  // The model fades from 1 to 0 within one second. After half of it the shadow's 0.5 is halved to
  // 0.25, and the tolerance allows for the length of the frames.
  MaterialTransitionEvent leaves(1, 0, 1);
  vehicle.ScheduleEvent(leaves);
  run.Run(0.5f);
  EXPECT_NEAR(alpha(), 0.25f, 0.03f);
}

TEST(VehicleRenderRoad, SweepIsSeenOnANewVehicleAndHeardWithoutARemovedGun) {
  test::PracticeMachine machine;
  test::GameRun run{machine};
  const EntityId other = test::EnterBattle(run).Id() + 3;
  ServerClient& server = machine.Server.Player().Client;
  // Both component lists are copied before the entities are withdrawn, because they are needed to
  // share the same vehicle and weapon again.
  const auto components = server.Get(other).Components();
  const auto weapon = server.Get(other + 100).Components();
  server.Unshare(other);
  server.Unshare(other + 100);
  run.Run(0.2f);
  server.Share(other, components);
  server.Share(other + 100, weapon);
  run.Run(1.2f);
  // The weapon's id is the vehicle's plus 100. Both must show the sweep's shader after appearing
  // anew.
  for (EntityId part : {other, other + 100}) {
    const IEntity& entity = EntityLookup::GetEntityById(part);
    const auto material = entity.GetComponentOf<PartRendererComponent>().Renderer->Materials()[0];
    EXPECT_EQ(material->Shader()->Name(), "SweptVehicle") << "the sweep is heard, but not seen";
  }

  // The first id is free, so a second weapon is shared under it and then removed while the real
  // one remains. The second id is the real weapon, which is removed and shared again.
  for (EntityId removed : {other + 1100, other + 100}) {
    SCOPED_TRACE(removed);
    if (!server.Find(removed)) server.Share(removed, weapon);
    run.Run(0.5f);
    server.Unshare(removed);
    run.Run(0.5f);
    if (removed == other + 100) server.Share(removed, weapon);
    run.Run(0.5f);
    // A sweep starts when the marker is added, so the marker has to be taken away first. The
    // removed weapon must not silence the new sweep.
    server.Remove<SweepWantedMarker>(server.Get(other));
    server.Add(server.Get(other), std::make_shared<SweepWantedMarker>());
    run.Run(0.5f);
    // Fetched again in each round instead of being kept, since the kit's sound may have been
    // replaced or destroyed with a weapon.
    const Ref<AudioSource> sound = EntityLookup::GetEntityById(other).GetComponentOf<MarkedSweepKit>().Sound;
    EXPECT_TRUE(sound && sound->IsPlaying());
  }
}
