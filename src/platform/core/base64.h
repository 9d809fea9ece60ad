#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace platform {

/// Writes bytes as text, and reads them from it.
struct Base64 {
  static std::string Encode(std::span<const std::uint8_t> bytes);
  static std::vector<std::uint8_t> Decode(std::string_view text);  // throws FormatError
};

}  // namespace platform
