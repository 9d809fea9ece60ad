#pragma once

#include "net/protocol/bit_buffer.h"

namespace game {

/// The received bytes are not a block, so the connection cannot continue.
struct InvalidBlockException : Error {
  using Error::Error;
};

/// The data that codecs write and read: flags as bits, everything else as bytes.
struct ProtocolBuffer {
  static constexpr int MaxDepth = 64;  // of nested objects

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

/// Counts the depth while a nested object is read.
class NestedRead {
 public:
  explicit NestedRead(ProtocolBuffer& buffer);  // throws InvalidBlockException if the depth exceeds `MaxDepth`
  ~NestedRead() { --buffer.Depth; }
  NestedRead(const NestedRead&) = delete;

 private:
  ProtocolBuffer& buffer;
};

/// Reuses buffers. A rented buffer is empty, and returns to the pool when its pointer is destroyed.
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

/// The format of blocks: FF 00, the number of bits and the number of bytes (32 bits each), the bits, the bytes.
struct BlockFraming {
  static constexpr int HeaderBytes = 10;
  static constexpr int MaxBytes = 8 << 20;  // larger blocks are refused when their header arrives

  static void Write(const ProtocolBuffer& source, MemoryCodecStream& target);
  /// Returns false, without changing `source`, while the block is incomplete. `target` must be empty.
  static bool TryRead(MemoryCodecStream& source, ProtocolBuffer& target);
};

}  // namespace game
