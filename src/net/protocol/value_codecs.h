#pragma once

#include "net/protocol/codec.h"

namespace game {

/// Writes counts and lengths in 1 to 3 bytes. The first two bits tell the number of bytes.
struct VarInt {
  static constexpr std::int32_t Max = 0x3FFFFF;
  static void Write(MemoryCodecStream& stream, std::int64_t value);  // throws IndexError if `value` is out of range
  static std::int32_t Read(BigEndianReader reader);
};

/// Sends infinite numbers and NaN, too, and counts them.
class FloatCodec : public ValueCodec<float> {
 public:
  static inline PerRun<int> EncodedNonFinite, DecodedNonFinite;
  static inline PerRun<std::string> LastNonFiniteEncode;  // value and position

  using ValueCodec::Encode;
  void Encode(ProtocolBuffer& buffer, const float& value) override;
  float Decode(ProtocolBuffer& buffer) override;
};

/// A date and time in UTC, in ticks of `WallClock`. Sent in milliseconds.
struct DateTime {
  std::int64_t Ticks = 0;
  bool operator==(const DateTime&) const = default;
};

/// Registers the codecs of numbers, bool, characters, texts and dates.
void RegisterValueCodecs(IProtocol& protocol);

/// Creates a codec for a list, set, dictionary, optional value or enumeration. Returns null for other kinds.
std::unique_ptr<ICodec> CreateContainerCodec(const FieldKind& kind);

}  // namespace game

template <>
struct platform::KindFor<game::DateTime> : platform::PlainKind<game::DateTime> {};
