#pragma once

#include <cstdint>
#include <span>

namespace platform {

/// CRC-32 as in zip files. `before` is that of the bytes in front.
std::uint32_t Crc32(std::span<const std::uint8_t> bytes, std::uint32_t before = 0);

}  // namespace platform
