/*
 * Sends movement states and packets through their codecs and checks the exact bytes as well as the
 * values read back. Travelled encodes into the shared buffer, rewinds it and decodes from it, so a
 * test can look at the bytes of the last value afterwards. The remaining tests use the bit packing
 * directly and check the limits within which two states count as near.
 */
#include "net/movement/movement_codecs.h"

#include <cmath>

#include "net/protocol/protocol.h"
#include "net/protocol/wire.h"

using namespace game;

namespace {

class Movement : public testing::Test {
 protected:
  Movement() {
    protocol.RegisterCodec<MovementState>(std::make_unique<MovementStateCodec>());
    protocol.RegisterCodec<MovementPacket>(std::make_unique<MovementPacketCodec>());
  }
  template <class T>
  T Travelled(const T& value) {
    buffer.Clear();
    protocol.GetCodec<T>().Encode(buffer, &value);
    buffer.Rewind();
    T read{};
    protocol.GetCodec<T>().DecodeInto(buffer, &read);
    // A codec must read exactly as much as it wrote, or the next value in the stream would start
    // at the wrong byte.
    EXPECT_EQ(buffer.Stream.Left(), 0u);
    return read;
  }
  float TravelledX(float x) {
    MovementState state;
    state.Position.X = x;
    return Travelled(state).Position.X;
  }
  float TravelledAngle(float degrees) {
    MovementPacket packet;
    packet.TurretAngle = degrees;
    return *Travelled(packet).TurretAngle;
  }

  Protocol protocol;
  ProtocolBuffer buffer;
};

}  // namespace

TEST_F(Movement, StateIsPackedInto21Bytes) {
  MovementState state;
  state.Orientation = {0, 0, 0, -1};
  state.Position = {-655.36f, 0, 0.01f};
  // Traced through the bytes: the first number takes bits 0 to 16, so the top bit of 65536 is bit
  // 17 and gives 02 in the third byte. The top bit of 65537 is bit 34 and gives 04 in the fifth,
  // and its lowest is bit 50, the 04 within 0C.
  auto read = Travelled(state);
  // 17 bits of 0, then 65536 and 65537. Numbers start with their highest bit, and fill each byte from its lowest bit.
  EXPECT_EQ(Hex(buffer).substr(0, 20), "00 00 02 00 04 00 0C");
  EXPECT_EQ(buffer.Stream.Length(), 21u);
  EXPECT_EQ(read.Orientation.W, 1);
  EXPECT_EQ(read.Position.Z, 0.01f);

  state.Orientation = {0.5f, -0.5f, 0.5f, -0.5f};
  state.Velocity = {1.25f, -40.96f, 40.95f};
  state.AngularVelocity = {-20.48f, 20.475f, 0.005f};
  read = Travelled(state);
  EXPECT_EQ(read.Orientation.X, -0.5f);  // the same rotation, with a positive W
  EXPECT_EQ(read.Orientation.W, 0.5f);
  EXPECT_TRUE(MovementState::NearlyEquals(state, read));
  EXPECT_NEAR(read.Velocity.Y, -40.96f, 1e-5f);
  EXPECT_NEAR(read.AngularVelocity.Y, 20.475f, 0.0051f);

  // The squares of X and Y add up to 1.62, which leaves nothing for W. It must come back as 0 and
  // not as NaN.
  state.Orientation = {0.9f, 0.9f, 0, 0};
  EXPECT_EQ(Travelled(state).Orientation.W, 0);
}

TEST_F(Movement, ValuesOutOfRangeAreWrappedOrLimited) {
  // In steps of 0.01 from -655.36 this is number 131072, or 2^17, which does not fit into 17 bits
  // and becomes 0. In the same way 1310.72 is number 196608, which leaves 65536, the number of 0.
  // Values below the range are not wrapped but raised to its start.
  EXPECT_EQ(TravelledX(655.36f), -655.36f);  // wraps around
  EXPECT_EQ(TravelledX(1310.72f), 0);
  EXPECT_EQ(TravelledX(-655.38f), -655.36f);
  EXPECT_EQ(TravelledX(NAN), -655.36f);
  EXPECT_EQ(TravelledX(1e30f), -655.36f);
  EXPECT_NEAR(TravelledAngle(359.99f), -0.011f, 0.001f);
  EXPECT_EQ(TravelledAngle(180), -180);
  EXPECT_EQ(TravelledAngle(360), 0);
  EXPECT_EQ(BitPacking::QuantizeIndex(-1, 100, 0.005f), 0);
  EXPECT_EQ(BitPacking::QuantizeIndex(0.25f, 100, 0.01f), -75);
  EXPECT_EQ(BitPacking::QuantizeIndex(2, 100, 0.01f), 100);
}

TEST_F(Movement, WholeAxisValuesAreSentInOneByte) {
  MovementPacket packet;
  packet.MoveAxis = 1;
  packet.TurretAxis = -1;
  packet.TimeMs = 258;
  auto read = Travelled(packet);
  // The three bits say that there is no state, no angle, and that the axes are whole numbers
  // sharing one byte. The last four bytes are the time, 258 = 0x0102.
  EXPECT_EQ(Hex(buffer), "001 18 00 00 01 02");
  EXPECT_EQ(read.MoveAxis, 1);
  EXPECT_EQ(read.TurnAxis, 0);
  EXPECT_EQ(read.TurretAxis, -1);
  EXPECT_FALSE(read.State || read.TurretAngle);

  packet.MoveAxis = 0.5f;
  packet.TurretAngle = 90;
  read = Travelled(packet);
  // One axis of 0.5 is enough to send all three as floats of four bytes, and the third bit becomes
  // 0. The angle 90 lies three quarters of the way from -180 to 180, so its two highest bits are
  // set and fill the lowest bits of 03.
  EXPECT_EQ(Hex(buffer), "010 3F 00 00 00 00 00 00 00 BF 80 00 00 03 00 00 00 01 02");
  EXPECT_EQ(read.MoveAxis, 0.5f);
  EXPECT_EQ(read.TurretAngle, 90);

  packet.State.emplace();
  // NaN is not a whole number either, so the axes take 12 bytes again.
  packet.MoveAxis = NAN;
  EXPECT_TRUE(Travelled(packet).State);
  EXPECT_EQ(buffer.Stream.Length(), 12u + 21 + 2 + 4);
}

TEST_F(Movement, PacketMatchesTheExampleInTheDocumentation) {
  MovementPacket packet;
  packet.State.emplace();
  packet.State->Position = {1, 0.8f, -30};
  packet.State->Orientation = Quaternion::Identity;
  packet.State->Velocity = {0, 0, 6};
  packet.TurretAngle = 90;
  packet.MoveAxis = 1;
  packet.TimeMs = 258;
  EXPECT_TRUE(MovementState::NearlyEquals(*Travelled(packet).State, *packet.State));
  EXPECT_EQ(Hex(buffer), "111 08 01 4C 02 28 78 91 08 00 01 20 00 04 80 00 90 34 02 40 00 08 00 03 00 00 00 01 02");
}

TEST_F(Movement, NumbersOfAnyWidthAreReadBack) {
  std::array<std::uint8_t, 4> bytes{};
  // Both work on the same bytes, but each keeps its own position. The widths 3, 17 and 12 fill the
  // 32 bits exactly, so one more bit must throw.
  BitPacking writer{bytes}, reader{bytes};
  writer.WriteBits(3, 0b110);
  writer.WriteBits(17, 0x1ABCD);
  writer.WriteBits(12, 0x123);
  EXPECT_EQ(reader.ReadBits(3), 0b110u);
  EXPECT_EQ(reader.ReadBits(17), 0x1ABCDu);
  EXPECT_EQ(reader.ReadBits(12), 0x123u);
  EXPECT_THROW(reader.ReadBits(1), ArgumentRangeError);
  EXPECT_THROW(BitPacking{bytes}.ReadBits(33), ArgumentRangeError);
}

TEST(MovementState, StatesAreNearWithinTheirLimits) {
  MovementState a, b;
  a.Orientation = b.Orientation = Quaternion::Identity;
  EXPECT_TRUE(MovementState::NearlyEquals(a, b));
  b.Position.X = 0.31f;
  EXPECT_FALSE(MovementState::PositionsNear(a, b));
  // Each check starts again from equal states, so that only one difference can decide it.
  b = a;
  b.Orientation = Quaternion::AngleAxis(3.9f, Vector3::Up);
  EXPECT_TRUE(MovementState::OrientationsNear(a, b));
  b.Orientation = Quaternion::AngleAxis(4.1f, Vector3::Up);
  EXPECT_FALSE(MovementState::NearlyEquals(a, b));
  b = a;
  b.Velocity.Y = 0.5f;
  EXPECT_FALSE(MovementState::VelocitiesNear(a, b));
  b = a;
  b.AngularVelocity.Z = 0.18f;
  EXPECT_FALSE(MovementState::AngularVelocitiesNear(a, b));
}
