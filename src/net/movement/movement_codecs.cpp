/*
 * Translates movement states and packets to and from a compact binary form. BitPacking is the base
 * and stores a float as a number of whole steps in a fixed count of bits. MovementStateCodec packs
 * four vectors with it; MovementPacketCodec adds control axes, an optional turret angle and a
 * time, and passes an optional state to the codec that Init has looked up. The data holds no names
 * or lengths, so Encode and Decode must agree on order, widths and steps. Init must run before a
 * packet with a state is handled.
 */
#include "net/movement/movement_codecs.h"

#include "framework/needs/log.h"
#include "net/protocol/protocol.h"

namespace game {
namespace {

ILog& Logger() { return Log::LoggerOf<BitPacking>(); }

/// Reverses the order of the bits. Packed numbers start with their highest bit, but a byte counts its bits from the
/// lowest.
std::uint32_t Reversed(std::uint32_t value, int count) {
  // Swaps neighbouring bits, then pairs, then the halves of each byte; the byte swap completes the
  // reversal. The final shift moves the result down and drops bits above `count`: with 3 bits, 110
  // becomes 011. A count of 0 would shift by 32, which is undefined, so callers check it first.
  value = (value >> 1 & 0x55555555) | (value & 0x55555555) << 1;
  value = (value >> 2 & 0x33333333) | (value & 0x33333333) << 2;
  value = (value >> 4 & 0x0F0F0F0F) | (value & 0x0F0F0F0F) << 4;
  return __builtin_bswap32(value) >> (32 - count);
}

void WarnBelow(float value, std::int32_t half, float step) {
  Logger().Warn(FormatText("{0} is too small to be sent; the minimum is {1}", value, static_cast<float>(-half) * step));
}
void WarnAbove(float value, std::int32_t half, float step) {
  // Zero takes one of the upper codes, so the maximum is one step short of `half`: for 17 bits and
  // a step of 0.01, the range is -655.36 to 655.35.
  Logger().Warn(
      FormatText("{0} is too large to be sent; the maximum is {1}", value, static_cast<float>(half - 1) * step));
}

// ReadVector must take the components in the same order.
void WriteVector(BitPacking& bits, const Vector3& value, int count, float step) {
  bits.WriteQuantized(value.X, count, step);
  bits.WriteQuantized(value.Y, count, step);
  bits.WriteQuantized(value.Z, count, step);
}

Vector3 ReadVector(BitPacking& bits, int count, float step) {
  Vector3 value;
  value.X = bits.ReadQuantized(count, step);
  value.Y = bits.ReadQuantized(count, step);
  value.Z = bits.ReadQuantized(count, step);
  return value;
}

}  // namespace

// Keeps the shifts defined and the access within Bytes. Both callers check before they move the
// cursor, so a refused call changes nothing.
static void CheckRoom(int count, int left) {
  if (count < 1 || count > 32) throw ArgumentRangeError(FormatText("a number cannot have {0} bits", count));
  if (count > left) throw ArgumentRangeError(FormatText("{0} bits needed, but only {1} left", count, left));
}

void BitPacking::WriteBits(int count, std::uint32_t value) {
  CheckRoom(count, Length() - Cursor);
  // 64 bits have room for 32 bits moved up by 7. With the cursor at 6, the 3 bits 101 become
  // 0x140: byte 0 gets 0x40 and byte 1 gets 0x01.
  std::uint64_t rest = static_cast<std::uint64_t>(Reversed(value, count)) << (Cursor & 7);
  // Stops when no set bits are left. Zero bits are not written, and OR keeps what is there, hence
  // the need for zeroed bytes.
  for (int place = Cursor >> 3; rest != 0; ++place, rest >>= 8) Bytes[place] |= static_cast<std::uint8_t>(rest);
  Cursor += count;
}

std::uint32_t BitPacking::ReadBits(int count) {
  CheckRoom(count, Length() - Cursor);
  // Up to five bytes are joined with the last one on top. In the example of WriteBits, 0x40 and
  // 0x01 give 0x140 again, and the shift by 6 leaves 101.
  const int first = Cursor >> 3, last = (Cursor + count - 1) >> 3;
  std::uint64_t raw = 0;
  for (int place = last; place >= first; --place) raw = raw << 8 | Bytes[place];
  raw >>= Cursor & 7;
  Cursor += count;
  // The mask is built in 64 bits, because a 32-bit shift by a count of 32 would be undefined.
  return Reversed(static_cast<std::uint32_t>(raw & ((1ull << count) - 1)), count);
}

void BitPacking::WriteQuantized(float value, int count, float step) {
  const std::int32_t half = 1 << (count - 1), steps = TruncToInt32(value / step);
  // Adding `half` makes the code unsigned, and the mask lets large values wrap. With 16 bits and a
  // step of 360 / 65536, 90 is 16384 steps and code 49152. 270 is 49152 steps, wraps to code 16384
  // and is read as -90, which is the same angle.
  std::uint32_t code = (static_cast<std::uint32_t>(steps) + static_cast<std::uint32_t>(half)) & ((1u << count) - 1);
  if (steps < -half) {
    WarnBelow(value, half, step);
    code = 0;
  } else if (steps >= 2 * half) {
    WarnAbove(value, half, step);
    // This code is read back as 0 steps. In the example above, it is sent from 360 on.
    code = static_cast<std::uint32_t>(half);
  }
  WriteBits(count, code);
}

float BitPacking::ReadQuantized(int count, float step) {
  const auto raw = static_cast<std::int32_t>(ReadBits(count));
  // Undoes the offset: code 49152 of 16 bits is 16384 steps. Since the writer cuts off fractions,
  // the result can be almost one step closer to zero than the original.
  float value = static_cast<float>(raw - (1 << (count - 1))) * step;
  if (std::isfinite(value)) return value;
  Logger().Error(FormatText("Received the invalid movement value {0}; using 0 instead", value));
  return 0;
}

std::int32_t BitPacking::QuantizeIndex(float value, std::int32_t half, float step) {
  const std::int32_t steps = TruncToInt32(value / step);
  if (steps < -half) return WarnBelow(value, half, step), 0;
  if (steps - half >= half) return WarnAbove(value, half, step), half;
  return steps - half;
}

void MovementStateCodec::Encode(ProtocolBuffer& buffer, const MovementState& state) {
  std::array<std::uint8_t, StateBytes> packed{};
  BitPacking bits{packed};
  const Quaternion& turn = state.Orientation;
  // A quaternion and its negative describe the same rotation, so the signs can be flipped
  // together. An X of exactly 1 wraps to -1 when packed, which is again the same rotation because
  // W is 0 then.
  const float sign = turn.W >= 0 ? 1 : -1;
  WriteVector(bits, state.Position, PositionBits, PositionStep);
  WriteVector(bits, {turn.X * sign, turn.Y * sign, turn.Z * sign}, OrientationBits, OrientationStep);
  WriteVector(bits, state.Velocity, VelocityBits, VelocityStep);
  WriteVector(bits, state.AngularVelocity, AngularVelocityBits, AngularVelocityStep);
  buffer.Stream.Write(packed.data(), packed.size());
}
// 3 * (17 + 13 + 13 + 13) = 168 bits fill the 21 bytes exactly. A changed width needs a matching
// StateBytes.
static_assert(3 * (MovementStateCodec::PositionBits + MovementStateCodec::OrientationBits +
                   MovementStateCodec::VelocityBits + MovementStateCodec::AngularVelocityBits) ==
              8 * MovementStateCodec::StateBytes);

MovementState MovementStateCodec::Decode(ProtocolBuffer& buffer) {
  std::array<std::uint8_t, StateBytes> packed;
  std::memcpy(packed.data(), buffer.Stream.Take(StateBytes), StateBytes);
  BitPacking bits{packed};
  MovementState state;
  state.Position = ReadVector(bits, PositionBits, PositionStep);
  const Vector3 turn = ReadVector(bits, OrientationBits, OrientationStep);
  // W follows from the unit length: X = 0.6 with Y = Z = 0 gives 0.8. If the squares add up to
  // more than 1, the root is NaN and W becomes 0.
  const float w = std::sqrt(1 - (turn.X * turn.X + turn.Y * turn.Y + turn.Z * turn.Z));
  state.Orientation = Quaternion(turn.X, turn.Y, turn.Z, std::isnan(w) ? 0 : w);
  state.Velocity = ReadVector(bits, VelocityBits, VelocityStep);
  state.AngularVelocity = ReadVector(bits, AngularVelocityBits, AngularVelocityStep);
  return state;
}

// The codec belongs to the protocol; this is just a pointer to it.
void MovementPacketCodec::Init(IProtocol& protocol) { StateCodec = &protocol.GetCodec<MovementState>(); }

void MovementPacketCodec::Encode(ProtocolBuffer& buffer, const MovementPacket& packet) {
  const bool isCompact = packet.CanUseControlByte();
  // Decode needs these three flags first, because they decide which fields follow.
  buffer.Bits.WriteBit(packet.State.has_value());
  buffer.Bits.WriteBit(packet.TurretAngle.has_value());
  buffer.Bits.WriteBit(isCompact);
  BigEndianWriter writer = buffer.Writer();
  // One control byte takes the place of three floats, which saves 11 bytes.
  if (isCompact) {
    MovementControl control;
    control.SetMoveAxis(static_cast<std::int32_t>(packet.MoveAxis));
    control.SetTurnAxis(static_cast<std::int32_t>(packet.TurnAxis));
    control.SetTurretAxis(static_cast<std::int32_t>(packet.TurretAxis));
    writer.Write(control.Bits());
  } else {
    writer.Write(packet.MoveAxis);
    writer.Write(packet.TurnAxis);
    writer.Write(packet.TurretAxis);
  }
  if (packet.State) StateCodec->Encode(buffer, &*packet.State);
  if (packet.TurretAngle) {
    std::array<std::uint8_t, AngleBytes> packed{};
    BitPacking{packed}.WriteQuantized(*packet.TurretAngle, AngleBits, AngleStep);
    buffer.Stream.Write(packed.data(), packed.size());
  }
  writer.Write(packet.TimeMs);
}

MovementPacket MovementPacketCodec::Decode(ProtocolBuffer& buffer) {
  MovementPacket packet;
  // The declarations are evaluated from left to right, so the flags are read in the order in which
  // Encode writes them.
  const bool hasState = buffer.Bits.ReadBit(), hasAngle = buffer.Bits.ReadBit(), isCompact = buffer.Bits.ReadBit();
  BigEndianReader reader = buffer.Reader();
  if (isCompact) {
    MovementControl control(reader.Read<std::uint8_t>());
    packet.MoveAxis = static_cast<float>(control.MoveAxis());
    packet.TurnAxis = static_cast<float>(control.TurnAxis());
    packet.TurretAxis = static_cast<float>(control.TurretAxis());
  } else {
    packet.MoveAxis = reader.Read<float>();
    packet.TurnAxis = reader.Read<float>();
    packet.TurretAxis = reader.Read<float>();
  }
  // Creates an empty state inside the packet, which the codec then fills in place.
  if (hasState) StateCodec->DecodeInto(buffer, &packet.State.emplace());
  if (hasAngle) {
    std::array<std::uint8_t, AngleBytes> packed;
    std::memcpy(packed.data(), buffer.Stream.Take(AngleBytes), AngleBytes);
    packet.TurretAngle = BitPacking{packed}.ReadQuantized(AngleBits, AngleStep);
  }
  packet.TimeMs = reader.Read<std::int32_t>();
  return packet;
}

}  // namespace game
