/*
 * Edits a fixed-size bit sequence and converts it to and from a compact byte form. Bits are
 * appended at the length and read at a separate read position, while a third mark, the end of all
 * bits ever written, tells Clear how much to wipe. The compact form does not carry the exact bit
 * count, so a reader can get extra bits at the end.
 */
#include "net/protocol/bit_buffer.h"

namespace game {

void BitBuffer::ThrowNoBitsLeft() const {
  throw EndOfStreamException(FormatText("cannot read a bit: all {0} bits were already read", length));
}

bool BitBuffer::PopBit() {
  Check(length - 1, length);
  return Get(--length);
}

bool BitBuffer::GetBit(int index) const {
  Check(index, Capacity);
  return Get(index);
}

void BitBuffer::SetBit(int index, bool bit) {
  Check(index, Capacity);
  Put(index, bit);
}

// Moves only the end. Bits that were never written show up as 0, but bits cut off earlier come
// back when the length grows again.
void BitBuffer::SetLength(int value) {
  Check(value, Capacity + 1);
  length = value;
}

void BitBuffer::AppendBits(std::span<const std::uint8_t> data, int bitCount) {
  // All limits are checked before the first bit is stored, so a failed call leaves the buffer
  // unchanged.
  if (bitCount < 0 || bitCount > Capacity - length || static_cast<std::size_t>(BytesForBits(bitCount)) > data.size()) {
    ThrowIndexError(bitCount, static_cast<std::size_t>(Capacity - length));
  }
  for (int i = 0; i < bitCount; ++i) Put(length++, data[i >> 3] & (0x80 >> (i & 7)));
}

void BitBuffer::Clear() {
  // Wipes up to the last bit written, not up to the length, since PopBit, SetBit and SetLength can
  // leave set bits beyond the length.
  std::memset(bytes.data(), 0, static_cast<std::size_t>(BytesForBits(used)));
  readPosition = length = used = 0;
}

void BitBuffer::Reset(std::span<const std::uint8_t> data, int bitCount) {
  Clear();
  AppendBits(data, bitCount);
}

std::string BitBuffer::ToText() const {
  std::string text = FormatText("{0} bits ", length);
  for (int i = 0; i < length; ++i) {
    if (i == readPosition) text += '|';
    text += Get(i) ? '1' : '0';
  }
  return text;
}

namespace {

constexpr int SmallBits = 5, LargestSmall = 29, LargestMedium = 504, LargestLarge = 33554424;

}  // namespace

void BitBuffer::WriteCompact(const BitBuffer& bits, MemoryCodecStream& stream) {
  int count = bits.length, size = BytesForBits(count);
  auto data = bits.Data();
  BigEndianWriter writer = stream.Writer();
  if (count <= LargestSmall) {  // 5 bits in the first byte, 8 in each other byte
    // For example, 7 bits need (7 - 5 + 7) / 8 = 1 more byte, and the reader gets 13 bits. At most
    // 3 more bytes are needed, so the highest bit of the first byte stays 0 and marks this short
    // form.
    int more = count <= SmallBits ? 0 : (count - SmallBits + 7) / 8;
    writer.Write(static_cast<std::uint8_t>(more << 5 | data[0] >> 3));
    for (int i = 0; i < more; ++i) writer.Write(static_cast<std::uint8_t>(data[i] << 5 | data[i + 1] >> 3));
    return;
  }
  static_assert(Capacity <= LargestLarge);
  if (count <= LargestMedium) {
    // 504 bits are 63 bytes, the largest size that fits in the low six bits; 505 bits need 64
    // bytes and take the three-byte header.
    writer.Write(static_cast<std::uint8_t>(0x80 + size));
  } else {
    writer.Write(static_cast<std::uint8_t>(0xC0 + (size >> 16)));
    writer.Write(static_cast<std::uint16_t>(size));
  }
  writer.WriteBytes(data.first(static_cast<std::size_t>(size)));
}

void BitBuffer::ReadCompact(MemoryCodecStream& stream, BitBuffer& target) {
  BigEndianReader reader = stream.Reader();
  int first = reader.Read<std::uint8_t>();
  target.Clear();
  if (first & 0x80) {
    int size = first & 0x3F;
    if (first & 0x40) size = size << 16 | reader.Read<std::uint16_t>();
    // The header can announce more bytes than the buffer holds, so the size is checked before any
    // of them are taken.
    if (size > Capacity / 8) ThrowIndexError(size, Capacity / 8);
    target.AppendBits({stream.Take(static_cast<std::size_t>(size)), static_cast<std::size_t>(size)}, size * 8);
    return;
  }
  auto append = [&](unsigned value, int count) {
    while (count-- > 0) target.WriteBit(value >> count & 1);
  };
  append(first & 0x1F, SmallBits);
  for (int more = first >> 5 & 3; more > 0; --more) append(reader.Read<std::uint8_t>(), 8);
}

}  // namespace game
