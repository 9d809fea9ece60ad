// Tests how the fast vehicle of another player looks on the screen, with a real connection and 144 frames per second.

#include "app/battle_run.h"
#include "battle/vehicle/sync/movement.h"
#include "framework/make.h"
#include "framework/system.h"
#include "model/vehicle/model_objects.h"
#include "practice/practice_player.h"

using namespace game;

TEST(ReceivedVehicleRoad, VehicleOfAnotherPlayerMovesEvenly) {
  test::PracticeMachine machine;
  test::GameRun run(machine);
  const EntityId own = test::EnterBattle(run).Id(), other = own + 5;
  ServerClient& server = machine.Server.Player().Client;
  // With own = 10 this removes the guns 111 to 115 and the vehicles 11 to 14, so that only vehicle
  // 15 is left and nothing can push it or get in its way.
  for (EntityId vehicle = own + 1; vehicle <= other; ++vehicle) {
    server.Unshare(vehicle + 100);  // the gun of the vehicle
    if (vehicle != other) server.Unshare(vehicle);
  }
  test::DriveElsewhere(run, server, other);
  constexpr float rate = 144, speed = 11.85f;
  // Position and velocity agree on one straight line, so any unevenness comes from the receiving
  // game: after 2 seconds, Z is -70 + 23.7 = -46.3.
  const auto tell = [&](float seconds) {
    server.Send(Make<MovementReceivedEvent>([&](auto& event) {
                  event.Packet.State = MovementState{.Position = {-20, 0.8f, -70 + speed * seconds},
                                                     .Velocity = {0, 0, speed},
                                                     .Orientation = Quaternion::Identity};
                  event.Packet.MoveAxis = 1;
                }),
                {&server.Get(other)});
  };
  // Reads the model that is drawn, not the received state.
  const auto place = [&] {
    const auto& model = EntityLookup::GetEntityById(other).GetComponentOf<SceneObjectComponent>();
    return model.GameObject->GetTransform()->Position().Z;
  };
  run.Run(2);
  for (int picture = 0; picture < 6 * rate; ++picture) {
    const float time = static_cast<float>(picture) / rate, before = place();
    if (picture % 29 == 0) tell(time);  // five messages per second
    run.Frame(1 / rate);
    // An even step is 11.85 / 144, about 0.082, and less than half of it counts as a visible halt.
    // The first 2 seconds are left out, while the vehicle settles into the new movement.
    if (time > 2) EXPECT_GT(place() - before, 0.5f * speed / rate) << time;
  }
}
