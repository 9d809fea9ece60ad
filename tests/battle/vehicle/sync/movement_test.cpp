/*
 * Checks when a vehicle's movement is sent, and how received movement is applied to it. A system
 * registered in the test world collects the send events of the player's vehicle in a static list,
 * which the tests empty with Take before the span they want to measure. For the other direction,
 * tests schedule received events on a vehicle and read its body, chassis and turret straight
 * afterwards, without running a frame. The last test needs no world: it passes shared data through
 * the protocol codecs and compares the result.
 */
#include "battle/vehicle/sync/movement.h"

#include <gtest/gtest.h>

#include "battle/vehicle/body/vehicle_body.h"
#include "battle/vehicle/body/vehicle_colliders.h"
#include "battle/vehicle/driving/chassis.h"
#include "battle/vehicle/turret/turret.h"
#include "battle/vehicle/vehicle_state.h"
#include "framework/system.h"
#include "net/movement/movement_codecs.h"
#include "net/protocol/protocol.h"
#include "platform/machine/testing.h"
#include "support/battle_world.h"

using namespace game;
using test::BattleVehicle;
using test::BattleWorld;

namespace {

constexpr float NaN = std::numeric_limits<float>::quiet_NaN();

// The node asks for DriveInputComponent, so send events of vehicles without it are not recorded.
struct PacketSystem : EntityLookup {
  struct OwnNode : Node {
    Has<DriveInputComponent> Driver;
  };
  PacketSystem() { On<&PacketSystem::Keep>(); }
  void Keep(MovementSendEvent& event, OwnNode&) { Packets.push_back(event.Packet); }
  // Tests register the system by type and hold no instance, so the list is static. It outlives a
  // test, and packets left by an earlier one stay until they are taken.
  static inline std::vector<MovementPacket> Packets;
};

class MovementTest : public testing::Test {
 protected:
  MovementTest() { world.LevelGround(); }
  // Returns the packets gathered so far and leaves an empty list, so two calls never report the
  // same packet.
  static std::vector<MovementPacket> Take() { return std::exchange(PacketSystem::Packets, {}); }
  static Vector3 Centre(const BattleVehicle& vehicle) {
    return vehicle.Vehicle->GetComponentOf<BodyCollidersComponent>().BoundsCentre();
  }

  BattleWorld world{[](IEngineService& engine) { engine.RegisterSystem<PacketSystem>(); }};
};

}  // namespace

TEST_F(MovementTest, AVehicleAtRestIsSentEveryTwoSeconds) {
  BattleVehicle vehicle = world.Add({.IsOwn = true});
  world.Run(3);
  // Drops the packets from appearing and settling, which do not follow the resting rhythm. The
  // next 10 s then hold 10 / 2 = 5.
  Take();
  world.Run(10);
  auto packets = Take();
  EXPECT_EQ(packets.size(), 5u);
  EXPECT_TRUE(packets[0].State && packets[0].TurretAngle);
  // The sent position is 0.8 above the vehicle's own origin, which rests on the ground.
  EXPECT_NEAR((packets[0].State->Position - Vector3(0, 0.8f, 0)).Magnitude(), 0, 0.01f);

  world.Run(0.5f);
  Take();
  // A changed revision must cause one packet within 0.1 s, well before the next regular one is
  // due.
  vehicle.Vehicle->GetComponentOf<MovementRevisionComponent>().Revision = 7;
  world.Run(0.1f);
  EXPECT_EQ(Take().size(), 1u) << "the server asked for it";
}

TEST_F(MovementTest, PassingOtherVehiclesSendsNoMorePackets) {
  // Repeats the same drive from a given start and counts its packets. It deletes the vehicle and
  // its weapon, so the next drive has one own vehicle again and nothing from the last one in its
  // way.
  const auto packetsOfADrive = [&](const Vector3& start) {
    BattleVehicle own = world.Add({.Position = start, .IsOwn = true});
    world.Run(3);
    Take();
    Press(KeyCode::W);
    world.Run(8);
    Release(KeyCode::W);
    world.Engine().DeleteEntity(*own.Weapon);
    world.Engine().DeleteEntity(*own.Vehicle);
    return Take().size();
  };
  // Fourteen vehicles stand in a row at x = 5. The drive at x = -60 is far from them, while the
  // one at x = 0 passes them closely; the counts must match exactly.
  for (float z = -80; z < 60; z += 10) world.Add({.Position = {5, 0, z}});
  const std::size_t alone = packetsOfADrive({-60, 0, -90});
  EXPECT_LT(alone, 30u);
  EXPECT_EQ(packetsOfADrive({0, 0, -90}), alone);
}

TEST_F(MovementTest, VehiclesWithTwoGunsAreSentAndReceived) {
  for (bool isOwn : {true, false}) {
    // The second vehicle stands 20 away because the first one is still in the world.
    BattleVehicle vehicle = world.Add({.Position = {isOwn ? 0.0f : 20.0f, 0, 0}, .IsOwn = isOwn});
    IEntity& second = world.AddGun(*vehicle.Vehicle);
    world.Run(3);
    if (isOwn) {
      EXPECT_GE(Take().size(), 1u);
      continue;
    }
    MovementReceivedEvent event;
    event.Packet.TurretAngle = 30;
    world.Engine().ScheduleEvent(event, *vehicle.Vehicle);
    // The event is addressed to the vehicle, and one angle must reach both of its guns.
    EXPECT_EQ(vehicle.Weapon->GetComponentOf<TurretState>().Angle, 30);
    EXPECT_EQ(second.GetComponentOf<TurretState>().Angle, 30);
  }
}

TEST_F(MovementTest, InputAndSuddenPushesAreSentImmediately) {
  BattleVehicle vehicle = world.Add({.IsOwn = true});
  // Stopping here leaves the regular packet out of the next 0.05 s, so the single packet must come
  // from the key press.
  world.Run(3.1f);
  Take();
  Press(KeyCode::W);
  world.Run(0.05f);
  auto packets = Take();
  ASSERT_EQ(packets.size(), 1u);
  EXPECT_EQ(packets[0].MoveAxis, 1);
  EXPECT_TRUE(packets[0].State);
  // Only the drive input changed, so the turret angle is left out of the packet.
  EXPECT_FALSE(packets[0].TurretAngle);

  world.Run(0.2f);
  Take();
  // Adding to the present velocity keeps the forward motion, so the upward kick is the one sudden
  // change.
  vehicle.Body().SetVelocity(vehicle.Body().Velocity() + Vector3(0, 3, 0));
  world.Run(0.05f);
  EXPECT_GE(Take().size(), 1u) << "kicked upwards";

  vehicle.Vehicle->RemoveComponentOf<ControlEnabledComponent>();
  // No frame has run since the component was removed, so the packet must be sent during the
  // removal.
  packets = Take();
  ASSERT_FALSE(packets.empty());
  // W is still held and stays visible as the raw axis, while the effective axis drops to 0 once
  // control is gone.
  EXPECT_EQ(vehicle.Vehicle->GetComponentOf<ChassisComponent>().MoveAxis, 1);
  world.Run(0.1f);
  EXPECT_EQ(vehicle.Vehicle->GetComponentOf<ChassisComponent>().EffectiveMoveAxis, 0);
}

TEST_F(MovementTest, AVehicleIsSentWhenAWallHidesItFromItsLastSentPlace) {
  BattleVehicle vehicle = world.Add({.IsOwn = true});
  // The wall covers x from 2.9 to 3.1, between the start and the place at 4.8, but leaves -4.8 in
  // sight.
  world.Ground({3, 2, 0}, {0.2f, 4, 1});
  world.Run(3.1f);
  auto packetsAfterSlipTo = [&](const Vector3& place) {
    Take();
    vehicle.Body().SetPosition(place);
    world.Run(0.1f);
    return Take().size();
  };
  EXPECT_EQ(packetsAfterSlipTo({-4.8f, 0, 0}), 0u) << "near enough, and in sight";
  // The slip to -4.8 sent nothing, so the last sent place is still the origin. This one is equally
  // far from it, and the wall alone makes the difference.
  EXPECT_GE(packetsAfterSlipTo({4.8f, 0, 0}), 1u);
  // This place has just been sent, so setting it again gives no reason for a packet.
  EXPECT_EQ(packetsAfterSlipTo({4.8f, 0, 0}), 0u);
}

TEST_F(MovementTest, ReceivedStatesAreInterpolatedUnlessTheyDifferTooMuch) {
  // The wall fills x from 22.75 to 23.25, between the start at 20 and the first two places.
  world.Ground({23, 2, 0}, {0.5f, 4, 20});
  struct Case {
    Vector3 Place;
    float Heading;
    float Share;  // of the way that the vehicle moves
  };
  // Behind the wall, 4.5 away is still blended but 6 away is taken over fully. In the open, 6 away
  // is blended too. Without much distance the heading decides: 59 degrees is blended, 61 is not.
  for (const Case& c : {Case{{24.5f, 0.8f, 0}, 0, 0.5f}, Case{{26, 0.8f, 0}, 0, 1}, Case{{14, 0.8f, 0}, 0, 0.5f},
                        Case{{22, 0.8f, 0}, 59, 0.5f}, Case{{22, 0.8f, 0}, 61, 1}}) {
    BattleVehicle vehicle = world.Add({.Position = {20, 0, 0}});
    Vector3 from = Centre(vehicle);
    MovementReceivedEvent event;
    event.Packet.State = {.Position = c.Place, .Orientation = Quaternion::Euler(0, c.Heading, 0)};
    event.Packet.MoveAxis = -1;
    event.Packet.TurretAngle = 400;
    world.Engine().ScheduleEvent(event, *vehicle.Vehicle);
    // Compares the way moved with the whole way to the received place. For the place at 14 the
    // body should go 3 of the 6 units; a heading of 59 should give 29.5.
    EXPECT_NEAR((Centre(vehicle) - from).Magnitude() / (c.Place - from).Magnitude(), c.Share, 0.001f) << c.Heading;
    EXPECT_NEAR(vehicle.Body().GetTransform()->EulerAngles().Y, c.Heading * c.Share, 0.01f);
    EXPECT_EQ(vehicle.Vehicle->GetComponentOf<ChassisComponent>().MoveAxis, -1);
    // The angle is wrapped into one turn: 400 - 360 = 40. It is taken over fully, even where the
    // body goes half the way.
    EXPECT_NEAR(vehicle.Weapon->GetComponentOf<TurretState>().Angle, 40, 0.001f);
    world.Engine().DeleteEntity(*vehicle.Weapon);
    world.Engine().DeleteEntity(*vehicle.Vehicle);
  }
}

TEST_F(MovementTest, InvalidPacketsDoNotMoveTheVehicle) {
  BattleVehicle vehicle = world.Add({});
  auto& chassis = vehicle.Vehicle->GetComponentOf<ChassisComponent>();
  auto& turret = vehicle.Weapon->GetComponentOf<TurretState>();
  Vector3 place = vehicle.Position();
  // Cases 0 to 3 spoil one part of the state, and 2 and 3 do so with finite but huge numbers.
  // Cases 4 and 5 carry no state, so the turret values and axes are tested alone.
  for (int bad = 0; bad < 6; ++bad) {
    MovementPartReceivedEvent event;
    event.State = {.Position = {5, 0.8f, 0}, .Orientation = Quaternion::Identity};
    if (bad == 0) event.State->Position.Y = NaN;
    if (bad == 1) event.State->Orientation.W = Mathf::Infinity;
    if (bad == 2) event.State->Position.X = 1e30f;
    if (bad == 3) event.State->Velocity.Y = 1e9f;
    if (bad > 3) event.State.reset();
    event.Axes = {NaN, 7};
    event.TurretAngle = bad == 4 ? Mathf::Infinity : NaN;
    event.TurretAxis = -Mathf::Infinity;
    world.Engine().ScheduleEvent(event, *vehicle.Vehicle);
    EXPECT_TRUE(vehicle.Position().Equals(place)) << bad;
    EXPECT_EQ(chassis.MoveAxis, 0);
    // Input is repaired part by part: the NaN move axis becomes 0, while the 7 is limited to 1.
    EXPECT_EQ(chassis.TurnAxis, 1);
    EXPECT_EQ(turret.Angle, 0);
    EXPECT_EQ(turret.InputAxis, 0);
  }
  chassis.MoveAxis = 1;
  // A NaN that had reached the body would make the speed comparison below false.
  world.Run(2);
  EXPECT_GT(vehicle.Speed(), 5);
}

TEST_F(MovementTest, ANewSpawnPointMovesTheVehicleImmediately) {
  BattleVehicle vehicle = world.Add({.IsOwn = true});
  Press(KeyCode::W);
  world.Run(2);
  Take();
  // The spawn point takes effect when the component is added, so the old one has to go first.
  vehicle.Vehicle->RemoveComponentOf<SpawnMovementComponent>();
  vehicle.Vehicle->AddComponentOf<SpawnMovementComponent>([](SpawnMovementComponent& spawn) {
    spawn.State = {.Position = {50, 0.8f, 50}, .Orientation = Quaternion::Euler(0, 90, 0)};
    spawn.TurretAngle = 45;
  });
  EXPECT_NEAR((vehicle.Position() - Vector3(50, 0, 50)).Magnitude(), 0, 0.001f);
  EXPECT_EQ(vehicle.Body().Velocity(), Vector3::Zero);
  EXPECT_EQ(vehicle.Weapon->GetComponentOf<TurretState>().Angle, 45);
  world.Run(0.2f);
  const auto packets = Take();
  EXPECT_FALSE(packets.empty());
  for (const MovementPacket& packet : packets) {
    if (packet.State) {
      // W is still held, so the vehicle may drive on a little in 0.2 s. A packet with the old
      // place near the origin would be some 70 away.
      EXPECT_NEAR((packet.State->Position - Vector3(50, 0.8f, 50)).Magnitude(), 0, 2) << "the others see it jump back";
    }
  }
}

TEST_F(MovementTest, ASettingThatIsSharedAgainDoesNotMoveTheVehicleToItsSpawnPoint) {
  const BattleVehicle vehicle = world.Add({.IsOwn = true});
  vehicle.Body().SetPosition({0, 0.5f, 60});
  world.Run(1);
  // The shared pointer keeps the component alive between its removal and its return.
  const auto speed = vehicle.Vehicle->ShareComponentOf<SpeedConfigComponent>();
  vehicle.Vehicle->RemoveComponentOf<SpeedConfigComponent>();
  vehicle.Vehicle->AddComponent(speed);
  world.Run(1);
  // Setting up the movement again would put the vehicle back near z = 0.
  EXPECT_NEAR(vehicle.Position().Z, 60, 0.5f);
}

TEST(SharedVehicleData, IsTheSameAfterEncodingAndDecoding) {
  Protocol protocol;
  protocol.RegisterCodec<MovementState>(std::make_unique<MovementStateCodec>());
  // Encodes a copy and decodes it into a fresh object, so a field that the codec skips comes back
  // with its default and not with the sent value.
  auto travelled = [&]<class T>(const T& sent) {
    ProtocolBuffer buffer;
    ObjectPointer object = std::make_shared<T>(sent), read = std::make_shared<T>();
    protocol.GetCodec(ClassOf<T>()).Encode(buffer, &object);
    buffer.Rewind();
    protocol.GetCodec(ClassOf<T>()).DecodeInto(buffer, &read);
    return static_cast<T&>(*read);
  };
  SpawnMovementComponent spawn;
  spawn.State = {.Position = {-30, 1, 60}, .Orientation = Quaternion::Identity};
  spawn.Axes = {1, -1};
  spawn.TurretAngle = 45;
  SpawnMovementComponent arrived = travelled(spawn);
  // The position may lose a little precision on the way, hence the tolerance.
  EXPECT_NEAR((arrived.State.Position - spawn.State.Position).Magnitude(), 0, 0.01f);
  EXPECT_EQ(arrived.Axes.Turn, -1);
  EXPECT_EQ(arrived.TurretAngle, 45);

  MovementPartReceivedEvent part;
  part.Axes = DriveAxes{0, 1};
  MovementPartReceivedEvent arrivedPart = travelled(part);
  EXPECT_EQ(arrivedPart.Axes->Turn, 1);
  // Optional parts that were not set must arrive as absent, not as zeros that the receiver would
  // apply.
  EXPECT_FALSE(arrivedPart.State || arrivedPart.TurretAngle);

  ChassisConfigComponent chassis;
  chassis.InvertTurnInReverse = true;
  chassis.RaysPerTrack = 5;
  EXPECT_EQ(travelled(chassis).RaysPerTrack, 5);
  EXPECT_TRUE(travelled(chassis).InvertTurnInReverse);
}
