#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace platform {

/// An argument of a bundled asset that contains a whole file: "data:" and the bytes in base64. The bundle then needs no
/// other files.
struct BundleData {
  static constexpr std::string_view Mark = "data:";
  static bool IsIn(std::string_view argument) { return argument.starts_with(Mark); }
  static std::vector<std::uint8_t> Read(std::string_view argument);  // throws FormatError
  static std::string Write(const std::vector<std::uint8_t>& bytes);
};

}  // namespace platform
