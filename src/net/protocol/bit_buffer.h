#pragma once

#include "net/protocol/byte_stream.h"

namespace game {

/// Stores up to 40,000 bits. The first bit is the highest bit of the first byte.
class BitBuffer {
 public:
  static constexpr int Capacity = 40000;

  BitBuffer() = default;
  BitBuffer(std::span<const std::uint8_t> data, int bitCount) { Reset(data, bitCount); }

  void WriteBit(bool bit) {
    Check(length, Capacity);
    Put(length++, bit);
  }
  bool ReadBit() {
    if (readPosition >= length) ThrowNoBitsLeft();
    return Get(readPosition++);
  }
  bool PopBit();  // removes the last bit
  bool GetBit(int index) const;
  void SetBit(int index, bool bit);  // does not change the length
  void AppendBits(const BitBuffer& other) { AppendBits(other.bytes, other.length); }
  void AppendBits(std::span<const std::uint8_t> data, int bitCount);

  int Length() const { return length; }
  void SetLength(int value);
  int ReadPosition() const { return readPosition; }
  void RewindRead() { readPosition = 0; }
  bool HasUnreadBits() const { return readPosition < length; }
  std::span<const std::uint8_t> Data() const { return bytes; }

  void Clear();
  void Reset(std::span<const std::uint8_t> data, int bitCount);
  std::string ToText() const;  // "3 bits 10|1"; the next bit to read follows the line

  /// Writes the bits without their exact number. Up to 29 bits are filled up to 5, 13, 21 or 29, and more bits to whole
  /// bytes.
  static void WriteCompact(const BitBuffer& bits, MemoryCodecStream& stream);
  static void ReadCompact(MemoryCodecStream& stream, BitBuffer& target);

  static constexpr int BytesForBits(int bits) { return (bits + 7) / 8; }

 private:
  [[noreturn]] void ThrowNoBitsLeft() const;
  static void Check(int index, int end) {
    if (index < 0 || index >= end) ThrowIndexError(index, static_cast<std::size_t>(end));
  }
  bool Get(int index) const { return bytes[index >> 3] & (0x80 >> (index & 7)); }
  void Put(int index, bool bit) {
    std::uint8_t mask = 0x80 >> (index & 7);
    std::uint8_t& byte = bytes[index >> 3];
    byte = bit ? byte | mask : byte & ~mask;
    if (index >= used) used = index + 1;
  }

  std::array<std::uint8_t, Capacity / 8> bytes{};
  int readPosition = 0, length = 0;
  int used = 0;  // bits from this index on were never written, and are 0
};

}  // namespace game
