#pragma once

#include "net/movement/movement_packet.h"
#include "net/protocol/codec.h"

namespace game {

/// Packs numbers of any width without gaps. A number starts with its highest bit. Bit p of the data is bit p % 8 of
/// byte p / 8, counted from the lowest bit.
struct BitPacking {
  std::span<std::uint8_t> Bytes;  // must be zero before writing
  int Cursor = 0;

  int Length() const { return static_cast<int>(Bytes.size()) * 8; }
  void WriteBits(int count, std::uint32_t value);  // throws ArgumentRangeError for more than 32 bits or without room
  std::uint32_t ReadBits(int count);
  /// Writes the number of whole steps. Sends the minimum for smaller values. Values above the maximum wrap around; from
  /// twice the maximum on, they are sent as 0.
  void WriteQuantized(float value, int count, float step);
  float ReadQuantized(int count, float step);

  /// Returns the number of whole steps in the value, minus `half`. For values out of range, logs a warning and returns
  /// 0 (too small) or `half` (too large).
  static std::int32_t QuantizeIndex(float value, std::int32_t half, float step);
};

/// Writes 21 bytes. W of the orientation is not sent: the sign of the other values is chosen so that W is positive.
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

/// Writes 5 to 40 bytes, depending on the optional values.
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
