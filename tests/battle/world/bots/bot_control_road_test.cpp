// Tests what the server and the other players learn about the bots that this client controls.

#include <gtest/gtest.h>

#include "app/battle_run.h"
#include "battle/vehicle/body/vehicle_body.h"
#include "battle/vehicle/driving/chassis.h"
#include "battle/vehicle/sync/movement.h"
#include "battle/weapons/firing/trigger_state.h"
#include "framework/make.h"

using namespace game;

TEST(BotControlRoad, OthersSeeABotDriveUntilTheServerMovesItToAnotherClient) {
  std::map<EntityId, MovementPacket> sent;
  test::PracticeMachine machine;
  test::GameRun run(machine);
  // Ids are computed here: the bots come right after the entity that EnterBattle returns, and
  // isFiring finds the gun of a bot 100 above it.
  const EntityId first = test::EnterBattle(run).Id() + 1;
  ServerClient& server = machine.Server.Player().Client;
  // The old handler is copied into inner before it is replaced, and is still called so that the
  // server goes on working. For each entity only its latest packet is kept.
  server.OnEvent = [&, inner = server.OnEvent](EcsEvent& event, const std::vector<EntityPointer>& targets) {
    if (auto* movement = dynamic_cast<MovementSendEvent*>(&event)) sent[targets[0]->Id()] = movement->Packet;
    inner(event, targets);
  };
  int wrong = 0;
  for (int frame = 0; frame < 600; ++frame) {
    run.Frame();
    for (const auto& [id, packet] : sent) {
      const auto& chassis = EntityLookup::GetEntityById(id).GetComponentOf<ChassisComponent>();
      wrong += packet.MoveAxis != chassis.EffectiveMoveAxis || packet.TurnAxis != chassis.EffectiveTurnAxis;
    }
  }
  EXPECT_EQ(sent.size(), 6u);
  EXPECT_EQ(wrong, 0) << "each change of the axes is sent at once";

  const auto isFiring = [](EntityId bot) {
    return EntityLookup::GetEntityById(bot + 100).HasComponentOf<TriggerFiringState>();
  };
  ASSERT_TRUE(run.Until([&] { return isFiring(first); }, 100 * 60)) << "the gun of this bot uses up a charge";
  // One bot loses its combat orders and the other its destination, and the same checks follow for
  // both: losing either one ends the control by this client.
  server.Remove<BotCombat>(server.Get(first));
  server.Remove<BotDestination>(server.Get(first + 1));
  run.Run(0.1f);
  EXPECT_FALSE(isFiring(first));
  // Emptied only after 0.1 s, so that packets sent during the handover do not count below.
  sent.clear();
  for (EntityId bot : {first, first + 1}) {
    const Vector3 place(static_cast<float>(bot - first) * 10, 0.8f, -70);
    // Twelve messages 0.25 s apart give the body 3 s to get to its place.
    for (int message = 0; message < 12; ++message) {
      server.Send(Make<MovementReceivedEvent>([&](auto& event) {
                    event.Packet.State = MovementState{.Position = place, .Orientation = Quaternion::Identity};
                  }),
                  {&server.Get(bot)});
      run.Run(0.25f);
    }
    const Vector3 seen =
        EntityLookup::GetEntityById(bot).GetComponentOf<RigidbodyComponent>().Rigidbody->WorldCenterOfMass();
    EXPECT_LT(Vector3::Distance(seen, place), 1) << "the bot is where the other client says";
    EXPECT_FALSE(sent.contains(bot));
  }
}
