#pragma once

#include "net/protocol/codec.h"

namespace game {

/// Counts and lengths: 1 to 3 bytes, the first two bits tell how many.
struct VarInt {
  static constexpr std::int32_t Max = 0x3FFFFF;
  static void Write(MemoryCodecStream& stream, std::int64_t value);  // IndexError for what does not fit
  static std::int32_t Read(BigEndianReader reader);
};

/// Infinite numbers and NaN travel, and are counted.
class FloatCodec : public ValueCodec<float> {
 public:
  static inline PerRun<int> EncodedNonFinite, DecodedNonFinite;
  static inline PerRun<std::string> LastNonFiniteEncode;  // what was being written

  using ValueCodec::Encode;
  void Encode(ProtocolBuffer& buffer, const float& value) override;
  float Decode(ProtocolBuffer& buffer) override;
};

/// A moment in a message: UTC, in ticks as `WallClock` gives them. Milliseconds travel.
struct DateTime {
  std::int64_t Ticks = 0;
  bool operator==(const DateTime&) const = default;
};

/// Registers the codecs of numbers, truth values, characters, texts and dates.
void RegisterValueCodecs(IProtocol& protocol);

/// A codec for lists, sets, dictionaries, optional values and enumerations; none for other kinds.
std::unique_ptr<ICodec> CreateContainerCodec(const FieldKind& kind);

}  // namespace game

template <>
struct platform::KindFor<game::DateTime> : platform::PlainKind<game::DateTime> {};
