/*
 * Plays both ends of a connection in one world and compares the player's vehicle with its remote
 * copy. A system puts each packet that the player's vehicle sends into a static queue with its
 * time. Line takes out those that are old enough, passes them through the real codecs and
 * schedules them on the copy. Deliver has to run before each frame. The last test has no sender
 * and writes the packets of the other player itself.
 */
#include <gtest/gtest.h>

#include <deque>

#include "battle/vehicle/sync/movement.h"
#include "battle/vehicle/turret/turret.h"
#include "battle/vehicle/vehicle_state.h"
#include "framework/system.h"
#include "model/vehicle/model_objects.h"
#include "net/movement/movement_codecs.h"
#include "net/protocol/protocol.h"
#include "platform/machine/input.h"
#include "platform/machine/testing.h"
#include "support/battle_world.h"

using namespace game;
using test::BattleVehicle;
using test::BattleWorld;

namespace {

constexpr float Delay = 0.15f;
// Deliver adds this offset to received positions, and the tests subtract it again before they
// compare the two vehicles.
constexpr Vector3 Beside{40, 0, 0};  // the copy drives on a parallel road

struct OwnNode : Node {
  Has<DriveInputComponent> Driver;
};

/// Keeps what the player's vehicle sends.
struct OutboxSystem : EntityLookup {
  OutboxSystem() { On<&OutboxSystem::Keep>(); }
  void Keep(MovementSendEvent& event, OwnNode&) { Sent.push_back({Time::TimeSinceLevelLoad(), event.Packet}); }

  struct Letter {
    float Time;
    MovementPacket Packet;
  };
  // Static, because the world creates the system and Line has no instance to ask.
  static inline std::deque<Letter> Sent;
};

/// A connection to another client. Packets are delayed, and one in twenty is lost.
class Line {
 public:
  Line() {
    protocol.RegisterCodec<MovementState>(std::make_unique<MovementStateCodec>());
    protocol.RegisterCodec<MovementPacket>(std::make_unique<MovementPacketCodec>());
    // Removes what earlier tests left and what was sent while the vehicles settled, so a Line must
    // be made after that wait.
    OutboxSystem::Sent.clear();
  }
  void Deliver(IEngine& engine, BattleVehicle& copy) {
    auto& sent = OutboxSystem::Sent;
    // Packets are queued in the order of sending, so the loop can stop at the first one that is
    // younger than the delay.
    for (; !sent.empty() && sent.front().Time + Delay <= Time::TimeSinceLevelLoad(); sent.pop_front()) {
      // Drops packets 3, 23, 43 and so on. The continue still runs pop_front, so a lost packet
      // leaves the queue, and Count grows even when losses are off.
      if (++Count % 20 == 3 && LosesSome) continue;
      MovementReceivedEvent event;
      event.Packet = Travelled(sent.front().Packet);
      if (event.Packet.State) event.Packet.State->Position += Beside;
      engine.ScheduleEvent(event, *copy.Vehicle);
    }
  }
  int Count = 0;
  bool LosesSome = true;

 private:
  // Encoding and decoding gives the copy the rounded values and missing parts that a real receiver
  // would get.
  MovementPacket Travelled(const MovementPacket& packet) {
    ProtocolBuffer buffer;
    protocol.GetCodec<MovementPacket>().Encode(buffer, &packet);
    buffer.Rewind();
    MovementPacket read;
    protocol.GetCodec<MovementPacket>().DecodeInto(buffer, &read);
    return read;
  }
  Protocol protocol;
};

}  // namespace

TEST(RemoteVehicle, FollowsTheOriginalVehicleWithoutJumps) {
  BattleWorld world([](IEngineService& engine) { engine.RegisterSystem<OutboxSystem>(); });
  world.LevelGround();
  BattleVehicle original = world.Add({.Position = {0, 0, -150}, .IsOwn = true});
  BattleVehicle copy = world.Add({.Position = Vector3(0, 0, -150) + Beside});
  // The scene object is what players see, so jumps are measured on it and not on the physics body.
  Transform& seen = *copy.Vehicle->GetComponentOf<SceneObjectComponent>().GameObject->GetTransform();
  world.Run(1);
  Line line;
  float lastSpeed = 0;
  auto drive = [&](float seconds) {
    for (int frame = 0; frame < 60 * seconds; ++frame) {
      Vector3 before = seen.Position();
      line.Deliver(world.Engine(), copy);
      world.Frame();
      float speed = Vector3(seen.Position() - before).Z * 60;
      // Compares neighbouring frames, so steady acceleration passes. At 60 frames a second, 1.2
      // m/s is a step 2 cm longer or shorter than the one before.
      EXPECT_NEAR(speed, lastSpeed, 1.2f) << line.Count << " packets";  // a jump of 10 cm in one frame would be 6 m/s
      lastSpeed = speed;
      float gap = (copy.Position() - Beside - original.Position()).Magnitude();
      // The copy may lag by the way driven during the delay, plus 1 m: at 12 m/s that is 12 * 0.15
      // + 1 = 2.8 m.
      EXPECT_LT(gap, std::max(original.Speed(), copy.Speed()) * Delay + 1);
    }
  };
  Press(KeyCode::W);
  drive(18);
  EXPECT_GT(original.Speed(), 11.5f);
  // Ensures that enough packets came through the line for at least one loss to have happened.
  EXPECT_GT(line.Count, 20);
  Release(KeyCode::W);
  drive(6);
  EXPECT_LT((copy.Position() - Beside - original.Position()).Magnitude(), 0.5f);
}

TEST(RemoteVehicle, ItsGunPointsWhereThePlayerAims) {
  BattleWorld world([](IEngineService& engine) { engine.RegisterSystem<OutboxSystem>(); });
  world.LevelGround();
  const BattleVehicle original = world.Add({.IsOwn = true});
  BattleVehicle copy = world.Add({.Position = Beside});
  world.Options().GetComponentOf<MouseAimSettingsComponent>().MouseAimActive = true;
  world.Run(1);
  Line line;
  // Losses are off here, so the error that remains comes from delay and smoothing.
  line.LosesSome = false;
  float worst = 0;
  for (int frame = 0; frame < 60 * 60; ++frame) {
    for (KeyCode key : {KeyCode::W, KeyCode::D, KeyCode::A}) {
      // Flips keys at random for a simulated minute, which mixes driving, turning and standing.
      if (Random::Range(0, 35) == 0) Input::GetKey(key) ? Release(key) : Press(key);
    }
    line.Deliver(world.Engine(), copy);
    world.Frame();
    const float seen = copy.Turret()->GetTransform()->LocalEulerAngles().Y;
    const float real = original.Turret()->GetTransform()->LocalEulerAngles().Y;
    // The remainder gives the short way round: 350 against 5 counts as 15 degrees, not 345.
    worst = std::max(worst, std::fabs(std::remainder(seen - real, 360.0f)));
  }
  EXPECT_LT(worst, 25);  // the turret turns by 18 degrees in 0.15 s
}

TEST(RemoteVehicle, DoesNotThrowUpAVehicleThatItHitsFromTheSide) {
  for (float speed : {4.0f, 8.0f, 12.0f}) {
    BattleWorld world;
    world.LevelGround();
    // Heading 90 turns its side towards the copy, which comes along Z.
    const BattleVehicle hit = world.Add({.Heading = 90, .IsOwn = true});
    const BattleVehicle copy = world.Add({.Position = {0.5f, 0, -12}});
    for (int frame = 0; frame < 60 * 5; ++frame) {
      if (frame % 12 == 0) {  // the other player keeps driving, and sees the hit vehicle farther away
        MovementReceivedEvent event;
        event.Packet.MoveAxis = 1;
        // The claimed place advances with the speed, from -12 to -8 after one second at 4 m/s.
        // Once the copy is held up, it stays at most 1 m ahead, so the packets keep pushing it
        // into the hit vehicle.
        const float way = std::min(-12 + speed * static_cast<float>(frame) / 60, copy.Position().Z + 1);
        event.Packet.State = MovementState{
            .Position = {0.5f, 0.8f, way}, .Velocity = {0, 0, speed}, .Orientation = Quaternion::Identity};
        world.Engine().ScheduleEvent(event, *copy.Vehicle);
      }
      world.Frame();
      EXPECT_LT(hit.Position().Y, 0.5f) << speed << " m/s, frame " << frame;
    }
  }
}
