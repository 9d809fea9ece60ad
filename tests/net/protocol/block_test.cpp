/*
 * Checks how a buffer of bits and bytes is framed as a block, and how the bit buffer behaves on
 * its own and in its compact form. A block is written to a stream and read back through TryRead,
 * which has three outcomes: a whole block, false while bytes are still to come, and an exception
 * for a header that can never become valid.
 */
#include "net/protocol/wire.h"

using namespace game;

namespace {

void Fill(ProtocolBuffer& buffer, std::string_view bits, std::initializer_list<std::uint8_t> bytes) {
  for (char bit : bits) buffer.Bits.WriteBit(bit == '1');
  for (std::uint8_t byte : bytes) buffer.Stream.WriteByte(byte);
}

}  // namespace

TEST(Block, BlockBeginsWithItsNumbersOfBitsAndBytes) {
  // After FF 00 come the number of bits and the number of bytes, each in four bytes with the
  // highest first. The bits follow, filled from the highest bit of a byte, so 101 becomes A0. The
  // second number leaves out the bytes that hold bits: nine bits take two bytes, yet it stays 0.
  for (auto [bits, bytes, wire] :
       std::initializer_list<std::tuple<std::string, std::vector<std::uint8_t>, std::string>>{
           {"", {}, "FF 00 00 00 00 00 00 00 00 00"},
           {"101", {0x2A}, "FF 00 00 00 00 03 00 00 00 01 A0 2A"},
           {"000000001", {}, "FF 00 00 00 00 09 00 00 00 00 00 80"}}) {
    ProtocolBuffer buffer;
    Fill(buffer, bits, {});
    buffer.Stream.Write(bytes.data(), bytes.size());
    MemoryCodecStream stream;
    BlockFraming::Write(buffer, stream);
    EXPECT_EQ(Hex(stream), wire);
  }
}

TEST(Block, BlockIsReadWhenItIsComplete) {
  MemoryCodecStream wire, arrived;
  ProtocolBuffer first, second, read;
  Fill(first, "1101", {1, 2, 3});
  Fill(second, "", {9});
  BlockFraming::Write(first, wire);
  const std::size_t end = wire.Length();
  BlockFraming::Write(second, wire);
  // Before each new byte, the block is tried with only the first i bytes. A failed try must not
  // move the position, since the next one starts from the beginning again.
  for (std::size_t i = 0; i < end; ++i) {
    EXPECT_FALSE(BlockFraming::TryRead(arrived, read)) << i;
    EXPECT_EQ(arrived.Position(), 0u);
    arrived.SetPosition(i);
    arrived.WriteByte(wire.Buffer()[i]);
    arrived.Rewind();
  }
  ASSERT_TRUE(BlockFraming::TryRead(arrived, read));
  // None of the failed tries may have left a part of the block in the buffer.
  EXPECT_EQ(Hex(read), Hex(first));

  wire.Rewind();
  read.Clear();
  ASSERT_TRUE(BlockFraming::TryRead(wire, read));
  // Reading stops exactly at the end of the first block, where the second one begins.
  EXPECT_EQ(wire.Position(), end);
  read.Clear();
  ASSERT_TRUE(BlockFraming::TryRead(wire, read));
  EXPECT_EQ(Hex(read), "09");
}

TEST(Block, InvalidHeaderIsRefusedImmediately) {
  for (std::vector<std::uint8_t> header :
       std::vector<std::vector<std::uint8_t>>{{0xFE, 0, 0, 0, 0, 0, 0, 0, 0, 0},              // not a block
                                              {0xFF, 1, 0, 0, 0, 0, 0, 0, 0, 0},              // not a block, either
                                              {0xFF, 0, 0xFF, 0xFF, 0xFF, 0xFF, 0, 0, 0, 0},  // -1 bits
                                              {0xFF, 0, 0, 0, 0x9C, 0x41, 0, 0, 0, 0},        // 40001 bits
                                              {0xFF, 0, 0, 0, 0, 0, 0x80, 0, 0, 0},  // a negative number of bytes
                                              {0xFF, 0, 0, 0, 0, 0, 0x7F, 0xFF, 0xFF, 0xFF}}) {  // 2 GB
    MemoryCodecStream stream;
    stream.Write(header.data(), header.size());
    stream.Rewind();
    ProtocolBuffer buffer;
    // Returning false would make the caller wait for more bytes, although none could repair this
    // header.
    EXPECT_THROW(BlockFraming::TryRead(stream, buffer), InvalidBlockException) << Hex(stream);
  }
}

TEST(BitBuffer, BitsAreReadBackInOrder) {
  BitBuffer bits;
  for (bool bit : {true, true, false}) bits.WriteBit(bit);
  // PopBit takes the last bit written, while ReadBit goes from the front.
  EXPECT_FALSE(bits.PopBit());
  EXPECT_EQ(bits.Length(), 2);
  EXPECT_TRUE(bits.ReadBit() && bits.ReadBit());
  EXPECT_THROW(bits.ReadBit(), EndOfStreamException);
  bits.Clear();
  EXPECT_THROW(bits.PopBit(), IndexError);
  for (int i = 0; i < BitBuffer::Capacity; ++i) bits.WriteBit(true);
  EXPECT_THROW(bits.WriteBit(true), IndexError);
  bits.Clear();
  // Clearing must also reset the bits themselves, because GetBit can look beyond the current
  // length.
  EXPECT_FALSE(bits.GetBit(BitBuffer::Capacity - 1));
}

TEST(BitBuffer, CompactFormRoundsUpTheNumberOfBits) {
  struct Case {
    int Count, Length, Bytes;  // bits written, bits read, and bytes sent
  };
  // Up to 29 bits, three bits of the first byte are taken, so two bytes hold 13 bits. Beyond that,
  // whole bytes follow a prefix: 30 bits take four bytes and one more, 504 take 63 and one, and
  // 505 take 64 and three.
  for (auto [count, length, bytes] : {Case{0, 5, 1},
                                      {4, 5, 1},
                                      {6, 13, 2},
                                      {14, 21, 3},
                                      {29, 29, 4},
                                      {30, 32, 5},
                                      {504, 504, 64},
                                      {505, 512, 67},
                                      {40000, 40000, 5003}}) {
    BitBuffer bits, read;
    for (int i = 0; i < count; ++i) bits.WriteBit(i % 3 == 0);
    MemoryCodecStream stream;
    BitBuffer::WriteCompact(bits, stream);
    EXPECT_EQ(stream.Length(), static_cast<std::size_t>(bytes)) << count;
    stream.Rewind();
    BitBuffer::ReadCompact(stream, read);
    EXPECT_EQ(read.Length(), length);
    // The reader learns only the rounded length, so the added bits must be 0. ASSERT stops at the
    // first wrong bit instead of reporting thousands.
    for (int i = 0; i < length; ++i) ASSERT_EQ(read.GetBit(i), i < count && i % 3 == 0) << count << " " << i;
  }
}
