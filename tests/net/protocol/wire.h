#pragma once

#include <gtest/gtest.h>

#include "net/protocol/protocol.h"

namespace game {

/// Writes the content as text, such as "101 2A FF": the bits, then the bytes. Without bits, there are only the bytes.
inline std::string Hex(const ProtocolBuffer& buffer) {
  std::string text;
  for (int i = 0; i < buffer.Bits.Length(); ++i) text += buffer.Bits.GetBit(i) ? '1' : '0';
  for (std::uint8_t byte : buffer.Stream.Content()) text += (text.empty() ? "" : " ") + FormatText("{0:X2}", byte);
  return text;
}
inline std::string Hex(const MemoryCodecStream& stream) {
  std::string text;
  for (std::uint8_t byte : stream.Content()) text += (text.empty() ? "" : " ") + FormatText("{0:X2}", byte);
  return text;
}

}  // namespace game
