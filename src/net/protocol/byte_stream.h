#pragma once

#include <bit>
#include <cstring>

#include "framework/framework.h"

namespace game {

struct EndOfStreamException : IoError {
  using IoError::IoError;
};

class BigEndianReader;
class BigEndianWriter;

/// Stores bytes in memory, with a position for reading and writing. Writing enlarges it; clearing keeps the memory.
class MemoryCodecStream {
 public:
  std::size_t Length() const { return length; }
  std::size_t Position() const { return position; }
  std::size_t Left() const { return length - position; }
  void SetPosition(std::size_t value);  // must be within the length
  void SetLength(std::size_t value);    // new bytes are 0
  const std::uint8_t* Buffer() const { return bytes.data(); }
  std::span<const std::uint8_t> Content() const { return {bytes.data(), length}; }

  void Write(const void* data, std::size_t count) {
    if (count > 0) std::memcpy(Reserve(count), data, count);
  }
  void WriteByte(std::uint8_t value) { *Reserve(1) = value; }
  std::uint8_t* Reserve(std::size_t count) {  // returns memory that the caller fills at once
    if (position + count > bytes.size()) Grow(position + count);
    std::uint8_t* place = bytes.data() + position;
    position += count;
    if (position > length) length = position;
    return place;
  }
  std::size_t Read(void* data, std::size_t count);  // returns how many bytes were read
  const std::uint8_t* Take(std::size_t count) {     // valid until the next write
    if (count > Left()) ThrowEndOfStream(count);
    position += count;
    return bytes.data() + position - count;
  }

  void Rewind() { position = 0; }
  void Clear() { position = length = 0; }
  void DropRead();  // removes all bytes before the position

  BigEndianReader Reader();
  BigEndianWriter Writer();

 private:
  void Grow(std::size_t size);
  [[noreturn]] void ThrowEndOfStream(std::size_t wanted) const;

  std::vector<std::uint8_t> bytes;  // the size is the capacity
  std::size_t length = 0, position = 0;
};

namespace bytes {
template <std::size_t Size>
using Unsigned = std::conditional_t<
    Size == 1, std::uint8_t,
    std::conditional_t<Size == 2, std::uint16_t, std::conditional_t<Size == 4, std::uint32_t, std::uint64_t>>>;
template <class T>
T Swapped(T value) {  // converts between this computer's byte order and big-endian
  if constexpr (sizeof(T) == 1 || std::endian::native == std::endian::big) return value;
  if constexpr (sizeof(T) == 2) return __builtin_bswap16(value);
  if constexpr (sizeof(T) == 4) return __builtin_bswap32(value);
  if constexpr (sizeof(T) == 8) return __builtin_bswap64(value);
}
}  // namespace bytes

/// Writes numbers with their highest byte first. A bool is one byte, 0 or 1.
class BigEndianWriter {
 public:
  explicit BigEndianWriter(MemoryCodecStream& stream) : stream(&stream) {}
  template <class T>
    requires std::is_arithmetic_v<T>
  void Write(T value) {
    auto bits = bytes::Swapped(std::bit_cast<bytes::Unsigned<sizeof(T)>>(value));
    std::memcpy(stream->Reserve(sizeof bits), &bits, sizeof bits);
  }
  void WriteBytes(std::span<const std::uint8_t> data) { stream->Write(data.data(), data.size()); }
  void WriteChar(char16_t unit);  // as UTF-8; throws ArgumentError for half of a surrogate pair

 private:
  MemoryCodecStream* stream;
};

class BigEndianReader {
 public:
  explicit BigEndianReader(MemoryCodecStream& stream) : stream(&stream) {}
  template <class T>
    requires std::is_arithmetic_v<T>
  T Read() {  // throws EndOfStreamException
    bytes::Unsigned<sizeof(T)> bits;
    std::memcpy(&bits, stream->Take(sizeof bits), sizeof bits);
    if constexpr (std::is_same_v<T, bool>)
      return bits != 0;
    else
      return std::bit_cast<T>(bytes::Swapped(bits));
  }
  char16_t ReadChar();

 private:
  MemoryCodecStream* stream;
};

inline BigEndianReader MemoryCodecStream::Reader() { return BigEndianReader(*this); }
inline BigEndianWriter MemoryCodecStream::Writer() { return BigEndianWriter(*this); }

}  // namespace game
