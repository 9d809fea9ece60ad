#pragma once

#include "net/protocol/bit_buffer.h"

namespace game {

/// Bytes that are no block: the connection cannot go on.
struct InvalidBlockException : Error {
  using Error::Error;
};

/// What codecs write into and read from: flags as bits, everything else as bytes.
struct ProtocolBuffer {
  static constexpr int MaxDepth = 64;  // of objects inside objects

  BitBuffer Bits;
  MemoryCodecStream Stream;
  int Depth = 0;

  BigEndianReader Reader() { return Stream.Reader(); }
  BigEndianWriter Writer() { return Stream.Writer(); }
  void Clear();
  void Rewind() { Stream.Rewind(); }
  std::string ToText() const;
  std::string HexDump() const;
};

/// One object inside another, on the way in.
class NestedRead {
 public:
  explicit NestedRead(ProtocolBuffer& buffer);  // InvalidBlockException when it is too deep
  ~NestedRead() { --buffer.Depth; }
  NestedRead(const NestedRead&) = delete;

 private:
  ProtocolBuffer& buffer;
};

/// Buffers that are used again and again. A rented one is empty and comes back by itself.
class BufferPools {
 public:
  struct Return {
    BufferPools* Pool;
    void operator()(ProtocolBuffer* buffer) const { Pool->ReturnBuffer(buffer); }
  };
  using Rented = std::unique_ptr<ProtocolBuffer, Return>;

  Rented RentBuffer();

 private:
  void ReturnBuffer(ProtocolBuffer* buffer);
  std::vector<std::unique_ptr<ProtocolBuffer>> free;
};

/// Blocks on the wire: FF 00, the number of bits and the number of bytes (32 bits each), the bits, the bytes.
struct BlockFraming {
  static constexpr int HeaderBytes = 10;
  static constexpr int MaxBytes = 8 << 20;  // a larger block is refused before it is waited for

  static void Write(const ProtocolBuffer& source, MemoryCodecStream& target);
  /// False, with the source as it was, while the block is not complete. The target is an empty buffer.
  static bool TryRead(MemoryCodecStream& source, ProtocolBuffer& target);
};

}  // namespace game
