/*
 * Manages a growing byte buffer and converts single UTF-16 units to and from UTF-8. Readers and
 * writers hold only a pointer to the stream and so share its one position: what was just written
 * can be read only after the position is moved back.
 */
#include "net/protocol/byte_stream.h"

namespace game {

void MemoryCodecStream::SetPosition(std::size_t value) {
  if (value > length) ThrowIndexError(static_cast<std::ptrdiff_t>(value), length);
  position = value;
}

void MemoryCodecStream::SetLength(std::size_t value) {
  if (value > bytes.size()) Grow(value);
  // Clearing or shortening keeps the old bytes in memory, so the added part must be zeroed even
  // when nothing grows.
  if (value > length) std::memset(bytes.data() + length, 0, value - length);
  length = value;
  position = std::min(position, length);
}

std::size_t MemoryCodecStream::Read(void* data, std::size_t count) {
  count = std::min(count, Left());
  if (count > 0) std::memcpy(data, Take(count), count);
  return count;
}

void MemoryCodecStream::DropRead() {
  if (position == 0) return;
  // The two ranges can overlap, which memcpy does not allow.
  std::memmove(bytes.data(), bytes.data() + position, Left());
  length -= position;
  position = 0;
}

// At least doubling the size keeps a long run of small writes from copying the content each time.
void MemoryCodecStream::Grow(std::size_t size) { bytes.resize(std::max(size, 2 * bytes.size())); }

void MemoryCodecStream::ThrowEndOfStream(std::size_t wanted) const {
  throw EndOfStreamException(FormatText("{0} bytes needed, but only {1} left", wanted, Left()));
}

void BigEndianWriter::WriteChar(char16_t unit) {
  if (unit >= 0xD800 && unit < 0xE000) throw ArgumentError("half of a surrogate pair cannot be written as UTF-8");
  if (unit < 0x80) {
    Write(static_cast<std::uint8_t>(unit));
  } else if (unit < 0x800) {
    // For example, 0xE9 becomes 0xC3 0xA9: its upper bits, 3, go into the first byte and its lower
    // six, 0x29, into the second.
    Write(static_cast<std::uint8_t>(0xC0 | unit >> 6));
    Write(static_cast<std::uint8_t>(0x80 | (unit & 0x3F)));
  } else {
    Write(static_cast<std::uint8_t>(0xE0 | unit >> 12));
    Write(static_cast<std::uint8_t>(0x80 | (unit >> 6 & 0x3F)));
    Write(static_cast<std::uint8_t>(0x80 | (unit & 0x3F)));
  }
}

char16_t BigEndianReader::ReadChar() {
  constexpr char16_t Unknown = 0xFFFD;
  unsigned first = Read<std::uint8_t>();
  // The leading bits of the first byte tell how many bytes follow; -1 marks a byte that cannot
  // start a character.
  int more = first < 0x80 ? 0 : first >> 5 == 6 ? 1 : first >> 4 == 14 ? 2 : first >> 3 == 30 ? 3 : -1;
  if (more < 0) return Unknown;
  unsigned value = more == 0 ? first : first & (0x3F >> more);
  for (int i = 0; i < more; ++i) value = value << 6 | (Read<std::uint8_t>() & 0x3F);
  // A value above 0xFFFF does not fit in one char16_t. Its bytes are consumed all the same, so the
  // next read starts behind them.
  return value > 0xFFFF || (value >= 0xD800 && value < 0xE000) ? Unknown : static_cast<char16_t>(value);
}

}  // namespace game
