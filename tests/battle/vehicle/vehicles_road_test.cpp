// Tests vehicles when the server takes them away, returns them, or exchanges the map.

#include <gtest/gtest.h>

#include "app/battle_run.h"
#include "battle/vehicle/body/combined_parts.h"
#include "battle/vehicle/body/vehicle_body.h"
#include "battle/vehicle/sync/movement.h"
#include "battle/vehicle/turret/turret_detach.h"
#include "framework/make.h"
#include "model/vehicle/model_objects.h"

using namespace game;

TEST(VehiclesRoad, LateTurretVelocityDoesNotDetachTheTurretOfALivingVehicle) {
  test::PracticeMachine machine;
  test::GameRun run(machine);
  const EntityId other = test::EnterBattle(run).Id() + 5;
  ServerClient& server = machine.Server.Player().Client;
  test::DriveElsewhere(run, server, other);
  // Sends the velocity from the server's entity, then looks the vehicle up on the client after 0.2
  // s. The first call shows that the event does detach the turret of a destroyed vehicle; without
  // it, the second result would prove nothing.
  const auto fly = [&] {
    server.Send(Make<TurretVelocityEvent>([](auto& flight) { flight.Velocity = {0, 3, 0}; }), {&server.Get(other)});
    run.Run(0.2f);
    return EntityLookup::GetEntityById(other).HasComponentOf<TurretDetachedComponent>();
  };
  server.Add(server.Get(other), Make<DestroyedComponent>());
  EXPECT_TRUE(fly());
  server.Remove<DestroyedComponent>(server.Get(other));
  EXPECT_FALSE(fly());
}

TEST(VehiclesRoad, KeptVehicleStaysUntilTheMapIsExchangedAndOthersSendTheirMovementOnTheNewMap) {
  std::map<EntityId, std::pair<int, int>> sent;  // states and angles of turrets
  test::PracticeMachine machine;
  test::GameRun run(machine);
  // The ids are offsets from the player's own vehicle, so they depend on the order in which the
  // practice machine creates its entities.
  const EntityId own = test::EnterBattle(run).Id(), kept = own + 5, map = own - 199;
  ServerClient& server = machine.Server.Player().Client;
  // The capture takes the old handler before the assignment replaces it. It must still be called,
  // or the server would no longer handle the events that are counted here.
  server.OnEvent = [&, inner = server.OnEvent](EcsEvent& event, const std::vector<EntityPointer>& targets) {
    if (auto* movement = dynamic_cast<MovementSendEvent*>(&event)) {
      auto& [states, angles] = sent[targets[0]->Id()];
      states += movement->Packet.State.has_value();
      angles += movement->Packet.TurretAngle.has_value();
    }
    inner(event, targets);
  };
  const Ref<Rigidbody> body = EntityLookup::GetEntityById(kept).GetComponentOf<RigidbodyComponent>().Rigidbody;
  // The vehicle has to be moving first. At 3 m/s it would cover 30 m in the 10 s below, so staying
  // within 0.5 m shows that it was stopped.
  ASSERT_TRUE(run.Until([&] { return body->Velocity().Magnitude() > 3; }));
  server.Add(server.Get(kept), Make<KeepPartsMarker>());
  run.Run(0.1f);
  const Vector3 place = body->Position();
  for (EntityId id : {kept + 100, kept}) server.Unshare(id);
  run.Run(10);
  ASSERT_TRUE(body);
  EXPECT_LT(Vector3::Distance(body->Position(), place), 0.5f);

  // Name and components are copied while the map is still shared, because they are needed to share
  // it again under the same id.
  const std::string name(server.Get(map).Name());
  const auto components = server.Get(map).Components();
  server.Unshare(map);
  run.Run(0.3f);
  EXPECT_FALSE(body);
  server.Share(map, components, name);
  run.Run(1);
  // Only what is sent from here on counts, so messages from the old map cannot satisfy the checks.
  // Eight seconds hold about four sends at one every two seconds, and three are enough. The loop
  // ends before the kept vehicle, which was taken away.
  sent.clear();
  run.Run(8);
  EXPECT_GE(sent[own].second, 3) << "a parked vehicle sends everything every two seconds";
  for (EntityId vehicle = own; vehicle < kept; ++vehicle) EXPECT_GE(sent[vehicle].first, 3) << vehicle;
}
