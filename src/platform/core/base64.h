#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace platform {

/// Bytes inside of texts.
struct Base64 {
  static std::string Encode(std::span<const std::uint8_t> bytes);
  static std::vector<std::uint8_t> Decode(std::string_view text);  // FormatError
};

}  // namespace platform
