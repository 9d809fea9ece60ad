#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace platform {

/// Arguments of bundled assets that hold a whole file: "data:" and its bytes in base64. So a bundle can travel alone.
struct BundleData {
  static constexpr std::string_view Mark = "data:";
  static bool IsIn(std::string_view argument) { return argument.starts_with(Mark); }
  static std::vector<std::uint8_t> Read(std::string_view argument);  // FormatError
  static std::string Write(const std::vector<std::uint8_t>& bytes);
};

}  // namespace platform
