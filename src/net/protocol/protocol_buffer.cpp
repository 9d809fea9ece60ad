/*
 * Holds the data of one block while it is written or read, turns it into framed bytes and back,
 * and recycles the buffers. Codecs fill `Bits` and `Stream` side by side; `BlockFraming::Write`
 * joins the two behind a header, and `TryRead` splits them again. `RentBuffer` and `ReturnBuffer`
 * pass ownership between the pool and the caller through a deleter that points to the pool, so the
 * pool must outlive its rented buffers.
 */
#include "net/protocol/protocol_buffer.h"

namespace game {

void ProtocolBuffer::Clear() {
  Bits.Clear();
  Stream.Clear();
  Depth = 0;
}

std::string ProtocolBuffer::ToText() const { return HexDump() + "\n" + Bits.ToText() + "\n"; }

std::string ProtocolBuffer::HexDump() const {
  constexpr std::size_t Row = 16;
  auto content = Stream.Content();
  std::string text;
  for (std::size_t start = 0; start < content.size(); start += Row) {
    auto row = content.subspan(start, std::min(Row, content.size() - start));
    std::string characters;
    for (std::uint8_t byte : row) {
      constexpr char Digits[] = "0123456789ABCDEF";
      text += {Digits[byte >> 4], Digits[byte & 15], ' '};
      characters += byte > ' ' && byte < 0x7F ? static_cast<char>(byte) : '.';
    }
    // Pads a short last row so that its text column lines up: 5 bytes leave 11 missing, which
    // gives 33 spaces.
    text += std::string(3 * (Row - row.size()), ' ') + ' ' + characters + '\n';
  }
  return text;
}

NestedRead::NestedRead(ProtocolBuffer& buffer) : buffer(buffer) {
  // The check precedes the increment: if it throws, the destructor does not run, so the depth must
  // still be unchanged.
  if (buffer.Depth >= ProtocolBuffer::MaxDepth) throw InvalidBlockException("objects are nested too deeply");
  ++buffer.Depth;
}

BufferPools::Rented BufferPools::RentBuffer() {
  if (free.empty()) return Rented(new ProtocolBuffer, {this});
  Rented buffer(free.back().release(), {this});
  free.pop_back();
  return buffer;
}

void BufferPools::ReturnBuffer(ProtocolBuffer* buffer) {
  constexpr std::size_t Kept = 64;
  // Takes ownership first, so that the buffer is deleted on return if 64 others are already
  // waiting.
  std::unique_ptr<ProtocolBuffer> owned(buffer);
  owned->Clear();
  if (free.size() < Kept) free.push_back(std::move(owned));
}

void BlockFraming::Write(const ProtocolBuffer& source, MemoryCodecStream& target) {
  if (source.Stream.Length() > MaxBytes) {
    throw InvalidBlockException(FormatText("a block of {0} bytes is too large", source.Stream.Length()));
  }
  BigEndianWriter writer = target.Writer();
  writer.Write<std::uint8_t>(0xFF);
  writer.Write<std::uint8_t>(0x00);
  writer.Write(static_cast<std::int32_t>(source.Bits.Length()));
  writer.Write(static_cast<std::int32_t>(source.Stream.Length()));
  writer.WriteBytes(source.Bits.Data().first(static_cast<std::size_t>(BitBuffer::BytesForBits(source.Bits.Length()))));
  writer.WriteBytes(source.Stream.Content());
}

bool BlockFraming::TryRead(MemoryCodecStream& source, ProtocolBuffer& target) {
  const std::size_t start = source.Position(), left = source.Left();
  if (left < HeaderBytes) return false;
  BigEndianReader reader = source.Reader();
  if (reader.Read<std::uint8_t>() != 0xFF || reader.Read<std::uint8_t>() != 0x00) {
    throw InvalidBlockException("the received bytes are not the start of a block");
  }
  const auto bitCount = reader.Read<std::int32_t>(), byteCount = reader.Read<std::int32_t>();
  if (bitCount < 0 || bitCount > BitBuffer::Capacity || byteCount < 0 || byteCount > MaxBytes) {
    throw InvalidBlockException(FormatText("a block cannot have {0} bits and {1} bytes", bitCount, byteCount));
  }
  const auto bitBytes = static_cast<std::size_t>(BitBuffer::BytesForBits(bitCount));
  const auto bytes = static_cast<std::size_t>(byteCount);
  // `left` still includes the header: 12 bits and 20 bytes need 10 + 2 + 20 = 32 bytes. Until they
  // have arrived, the position goes back, so that the next call reads the header again.
  if (left < HeaderBytes + bitBytes + bytes) {
    source.SetPosition(start);
    return false;
  }
  target.Bits.AppendBits({source.Take(bitBytes), bitBytes}, bitCount);
  target.Stream.Write(source.Take(bytes), bytes);
  target.Stream.Rewind();
  return true;
}

}  // namespace game
