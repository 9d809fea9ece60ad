#pragma once

#include "net/movement/movement_packet.h"
#include "net/protocol/codec.h"

namespace game {

/// Numbers of any width, packed without gaps. Bit p is bit p % 8 of byte p / 8, counted from the lowest; a number
/// starts with its most significant bit.
struct BitPacking {
  std::span<std::uint8_t> Bytes;  // cleared before writing
  int Cursor = 0;

  int Length() const { return static_cast<int>(Bytes.size()) * 8; }
  void WriteBits(int count, std::uint32_t value);  // ArgumentRangeError beyond 32 bits or the end
  std::uint32_t ReadBits(int count);
  void WriteQuantized(float value, int count, float step);  // warns when the value does not fit
  float ReadQuantized(int count, float step);

  /// The step that stands for the value, counted from zero, with the same limits as WriteQuantized.
  static std::int32_t QuantizeIndex(float value, std::int32_t half, float step);
};

/// 21 bytes. The sign of the orientation is chosen so that its w need not travel.
class MovementStateCodec : public ValueCodec<MovementState> {
 public:
  static constexpr int StateBytes = 21;
  static constexpr int PositionBits = 17, OrientationBits = 13, VelocityBits = 13, AngularVelocityBits = 13;
  static constexpr float PositionStep = 0.01f, VelocityStep = 0.01f, AngularVelocityStep = 0.005f;
  static constexpr float OrientationStep = 2.0f / (1 << OrientationBits);

  using ValueCodec::Encode;
  void Encode(ProtocolBuffer& buffer, const MovementState& state) override;
  MovementState Decode(ProtocolBuffer& buffer) override;
};

/// 5 to 40 bytes.
class MovementPacketCodec : public ValueCodec<MovementPacket> {
 public:
  static constexpr int AngleBytes = 2, AngleBits = 8 * AngleBytes;
  static constexpr float AngleStep = 360.0f / (1 << AngleBits);

  ICodec* StateCodec = nullptr;

  using ValueCodec::Encode;
  void Init(IProtocol& protocol) override;
  void Encode(ProtocolBuffer& buffer, const MovementPacket& packet) override;
  MovementPacket Decode(ProtocolBuffer& buffer) override;
};

}  // namespace game
