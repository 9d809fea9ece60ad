/*
 * Turns field values into bytes and back: numbers, texts, dates, enumerations, optional values and
 * collections. `RegisterValueCodecs` installs the codecs of fixed types, while
 * `CreateContainerCodec` builds one for a particular `FieldKind`. Optional and collection codecs
 * look up the codecs of their contents in `Init`, which must run before they encode or decode, and
 * then call them through untyped pointers, so nested containers work by recursion. Encoding and
 * decoding must use `Bits` and `Stream` in the same order, because these codecs write no type
 * information.
 */
#include "net/protocol/value_codecs.h"

#include <cxxabi.h>

#include "net/protocol/protocol.h"

namespace game {

// The prefix bits 0, 10 and 11 select 7, 14 or 22 bits for the value. 5 becomes 05, 300 (0x12C)
// becomes 81 2C, and 70000 (0x11170) becomes C1 11 70.
void VarInt::Write(MemoryCodecStream& stream, std::int64_t value) {
  if (value < 0 || value > Max) throw IndexError(FormatText("cannot write the count {0}: it is out of range", value));
  BigEndianWriter writer = stream.Writer();
  if (value < 0x80) {
    writer.Write(static_cast<std::uint8_t>(value));
  } else if (value < 0x4000) {
    writer.Write(static_cast<std::uint16_t>(0x8000 | value));
  } else {
    writer.Write(static_cast<std::uint8_t>(0xC0 | value >> 16));
    writer.Write(static_cast<std::uint16_t>(value));
  }
}

// Tests the prefix from the shortest form to the longest. For 81 2C, bit 0x40 is clear, so the
// result is 1 << 8 | 0x2C = 300. The result cannot exceed `Max`, because 6 + 16 bits are the most
// it can hold.
std::int32_t VarInt::Read(BigEndianReader reader) {
  std::int32_t first = reader.Read<std::uint8_t>();
  if (first < 0x80) return first;
  if ((first & 0x40) == 0) return (first & 0x3F) << 8 | reader.Read<std::uint8_t>();
  return (first & 0x3F) << 16 | reader.Read<std::uint16_t>();
}

void FloatCodec::Encode(ProtocolBuffer& buffer, const float& value) {
  if (!std::isfinite(value)) {
    ++EncodedNonFinite.Get();
    // The position is taken before the write, so it is where the number starts in the stream.
    LastNonFiniteEncode.Get() = FormatText("{0} at byte {1}", value, buffer.Stream.Position());
  }
  buffer.Writer().Write(value);
}

float FloatCodec::Decode(ProtocolBuffer& buffer) {
  auto value = buffer.Reader().Read<float>();
  if (!std::isfinite(value)) ++DecodedNonFinite.Get();
  return value;
}

namespace {

template <class T>
class NumberCodec final : public ICodec {
 public:
  // The type behind `value` is not checked: the caller must pass a pointer to a `T`, which follows
  // from looking up the codec by the field's kind.
  void Encode(ProtocolBuffer& buffer, const void* value) override {
    buffer.Writer().Write(*static_cast<const T*>(value));
  }
  void DecodeInto(ProtocolBuffer& buffer, void* value) override { *static_cast<T*>(value) = buffer.Reader().Read<T>(); }
};

class CharCodec final : public ValueCodec<char16_t> {
 public:
  void Encode(ProtocolBuffer& buffer, const char16_t& value) override { buffer.Writer().WriteChar(value); }
  char16_t Decode(ProtocolBuffer& buffer) override { return buffer.Reader().ReadChar(); }
};

/// Sends texts as UTF-8. Invalid bytes become U+FFFD.
class StringCodec final : public ValueCodec<std::string> {
 public:
  void Encode(ProtocolBuffer& buffer, const std::string& text) override {
    // Cleaning comes before the size is written, because it can change the length: one invalid
    // byte becomes the three bytes of U+FFFD.
    const std::string clean = Clean(text);
    VarInt::Write(buffer.Stream, static_cast<std::int64_t>(clean.size()));
    buffer.Stream.Write(clean.data(), clean.size());
  }
  std::string Decode(ProtocolBuffer& buffer) override {
    const auto told = static_cast<std::size_t>(VarInt::Read(buffer.Reader()));
    const std::size_t size = std::min(told, buffer.Stream.Left());  // an incomplete text is shortened
    return Clean({reinterpret_cast<const char*>(buffer.Stream.Take(size)), size});
  }

 private:
  static std::string Clean(std::string_view text) {
    // Pure ASCII is valid UTF-8 as it stands, so it is copied without decoding each character.
    if (std::all_of(text.begin(), text.end(), [](char c) { return c >= 0; })) return std::string(text);
    std::string clean;
    while (!text.empty()) clean += ToText(NextCharacter(text));
    return clean;
  }
};

class DateTimeCodec final : public ValueCodec<DateTime> {
  static constexpr std::int64_t Epoch = 621355968000000000, TicksPerMs = 10000;  // `Epoch` is the start of 1970

 public:
  void Encode(ProtocolBuffer& buffer, const DateTime& value) override {
    // The division drops fractions of a millisecond: `Epoch` + 15000 ticks is sent as 1 and comes
    // back as `Epoch` + 10000.
    buffer.Writer().Write((value.Ticks - Epoch) / TicksPerMs);
  }
  DateTime Decode(ProtocolBuffer& buffer) override {
    auto ms = buffer.Reader().Read<std::int64_t>();
    // Clamping keeps the multiplication and addition from overflowing. The lowest accepted value
    // gives exactly 0 ticks, so a decoded date is never negative.
    return {std::clamp(ms, -Epoch / TicksPerMs, (INT64_MAX - Epoch) / TicksPerMs) * TicksPerMs + Epoch};
  }
};

/// Sends an enumeration as one byte. The constructor checks the range: a byte can be 255, but not 256 or -1.
class EnumCodec final : public ICodec {
 public:
  explicit EnumCodec(const FieldKind& kind) {
    std::int64_t value = 0;
    // Only an enumeration stored as an unsigned byte passes, which `Encode` and `DecodeInto` rely
    // on when they access the value as `std::uint8_t`.
    if (!kind.ReadText(&value, "255") || kind.ReadText(&value, "256") || kind.ReadText(&value, "-1")) {
      throw UnsupportedEnumException(FindClass(kind.Type).Name);
    }
  }
  void Encode(ProtocolBuffer& buffer, const void* value) override {
    buffer.Writer().Write(*static_cast<const std::uint8_t*>(value));
  }
  void DecodeInto(ProtocolBuffer& buffer, void* value) override {
    *static_cast<std::uint8_t*>(value) = buffer.Reader().Read<std::uint8_t>();
  }
};

/// Writes one bit, which is 1 if the value is empty, and then the value.
class OptionalCodec final : public ICodec {
 public:
  explicit OptionalCodec(const FieldKind& kind) : kind(kind) {}
  void Init(IProtocol& protocol) override { inner = &protocol.GetCodec(*kind.Element); }

  void Encode(ProtocolBuffer& buffer, const void* value) override {
    const void* present = nullptr;
    // The callback does not run for an empty value, so `present` stays null. The cast is needed
    // because `Each` also serves callers that change elements; nothing is changed here.
    kind.Each(const_cast<void*>(value), [&](void*, void* element) { present = element; });
    buffer.Bits.WriteBit(!present);
    if (present) inner->Encode(buffer, present);
  }
  void DecodeInto(ProtocolBuffer& buffer, void* value) override {
    // Clears first, so that an old value does not survive when the bit says that the new one is
    // empty.
    kind.Clear(value);
    if (!buffer.Bits.ReadBit()) kind.Add(value, [&](void*, void* element) { inner->DecodeInto(buffer, element); });
  }

 private:
  const FieldKind& kind;
  ICodec* inner = nullptr;
};

/// Sends lists, sets and dictionaries: the number of elements, then each element. Keys precede their values.
class CollectionCodec final : public ICodec {
 public:
  explicit CollectionCodec(const FieldKind& kind) : kind(kind) {}
  void Init(IProtocol& protocol) override {
    // `keys` stays null for lists and sets, and the other methods use that to tell them from
    // dictionaries.
    if (kind.Key) keys = &protocol.GetCodec(*kind.Key);
    elements = &protocol.GetCodec(*kind.Element);
  }

  void Encode(ProtocolBuffer& buffer, const void* value) override {
    VarInt::Write(buffer.Stream, Count(value));
    kind.Each(const_cast<void*>(value), [&](void* key, void* element) {
      if (keys) keys->Encode(buffer, key);
      elements->Encode(buffer, element);
    });
  }
  void DecodeInto(ProtocolBuffer& buffer, void* value) override {
    // Counts this collection as one level until the method is left, also by an exception. Received
    // data therefore cannot drive the recursion deeper than `MaxDepth`.
    NestedRead nested(buffer);
    const std::int32_t count = VarInt::Read(buffer.Reader());
    // Must come before `Clear`, so that a false count is refused while the old content is still
    // intact.
    RequireContent(buffer, count);
    kind.Clear(value);
    for (std::int32_t i = 0; i < count; ++i) {
      try {
        kind.Add(value, [&](void* key, void* element) {
          if (keys) keys->DecodeInto(buffer, key);
          elements->DecodeInto(buffer, element);
        });
      } catch (const std::exception&) {
        // Adds the place to the error and keeps the cause. When collections are nested, each level
        // adds its own message, for example "cannot read element 3 of 5" for `i` = 2.
        throw ProtocolException(FormatText("cannot read element {0} of {1}", i + 1, count), std::current_exception());
      }
    }
    // Keys a, b, a leave two entries for a count of 3, which throws. Sets have no `keys`, so
    // repeated elements in them pass.
    if (keys && Count(value) != count) throw DuplicateKeyError("a received dictionary has the same key twice");
  }

 private:
  std::int64_t Count(const void* value) const {
    std::int64_t count = 0;
    kind.Each(const_cast<void*>(value), [&](void*, void*) { ++count; });
    return count;
  }
  /// Throws if the data is too short for the count, because each element takes at least one bit. Otherwise a false
  /// count could use up the memory.
  static void RequireContent(const ProtocolBuffer& buffer, std::int32_t count) {
    // Adds bytes and bits as a generous upper limit: 3 bytes and 10 unread bits admit up to 13
    // elements. An empty optional, for instance, takes a bit and no byte.
    auto left = buffer.Stream.Left() + static_cast<std::size_t>(buffer.Bits.Length() - buffer.Bits.ReadPosition());
    if (static_cast<std::size_t>(count) > left) {
      throw EndOfStreamException(
          FormatText("{0} elements do not fit into the {1} bytes and bits that are left", count, left));
    }
  }

  const FieldKind& kind;
  ICodec *keys = nullptr, *elements = nullptr;
};

}  // namespace

// Call this once per protocol, because registering a type again throws. `float` has its own codec
// to count NaN and infinite numbers; `double` is sent without counting.
void RegisterValueCodecs(IProtocol& protocol) {
  protocol.RegisterCodec<bool>(std::make_unique<NumberCodec<bool>>());
  protocol.RegisterCodec<std::int8_t>(std::make_unique<NumberCodec<std::int8_t>>());
  protocol.RegisterCodec<std::uint8_t>(std::make_unique<NumberCodec<std::uint8_t>>());
  protocol.RegisterCodec<std::int16_t>(std::make_unique<NumberCodec<std::int16_t>>());
  protocol.RegisterCodec<std::int32_t>(std::make_unique<NumberCodec<std::int32_t>>());
  protocol.RegisterCodec<std::int64_t>(std::make_unique<NumberCodec<std::int64_t>>());
  protocol.RegisterCodec<float>(std::make_unique<FloatCodec>());
  protocol.RegisterCodec<double>(std::make_unique<NumberCodec<double>>());
  protocol.RegisterCodec<char16_t>(std::make_unique<CharCodec>());
  protocol.RegisterCodec<std::string>(std::make_unique<StringCodec>());
  protocol.RegisterCodec<DateTime>(std::make_unique<DateTimeCodec>());
}

// Optional kinds must be tested first, because they have `Element` and `Add` as well and would
// otherwise be sent as collections. The optional and collection codecs keep a reference to `kind`,
// so it must outlive them.
std::unique_ptr<ICodec> CreateContainerCodec(const FieldKind& kind) {
  if (kind.IsOptional) return std::make_unique<OptionalCodec>(kind);
  if (kind.Element && kind.Add) return std::make_unique<CollectionCodec>(kind);
  if (dynamic_cast<const abi::__enum_type_info*>(&kind.Type)) return std::make_unique<EnumCodec>(kind);
  return nullptr;
}

}  // namespace game
