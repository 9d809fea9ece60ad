#pragma once

#include <cstdint>
#include <span>

namespace platform {

/// Returns the CRC-32 as in zip files. `before` is the result for the preceding bytes.
std::uint32_t Crc32(std::span<const std::uint8_t> bytes, std::uint32_t before = 0);

}  // namespace platform
