/*
 * Computes a CRC-32 byte by byte with a table of 256 entries that is built at compile time.
 */
#include "platform/core/checksum.h"

#include <array>

namespace platform {

static constexpr std::array<std::uint32_t, 256> table = [] {
  std::array<std::uint32_t, 256> made{};
  for (std::uint32_t i = 0; i < made.size(); ++i) {
    made[i] = i;
    for (int bit = 0; bit < 8; ++bit) made[i] = made[i] >> 1 ^ (made[i] & 1 ? 0xEDB88320 : 0);
  }
  return made;
}();

std::uint32_t Crc32(std::span<const std::uint8_t> bytes, std::uint32_t before) {
  // Undoes the final inversion of the preceding result, so Crc32(b, Crc32(a)) equals the checksum
  // of a followed by b.
  std::uint32_t crc = ~before;
  for (std::uint8_t byte : bytes) crc = crc >> 8 ^ table[(crc ^ byte) & 0xFF];
  return ~crc;
}

}  // namespace platform
