/*
 * Converts a hash between its two 64-bit halves and text, with High as the first 16 digits.
 */
#include "platform/core/hash128.h"

#include <charconv>

#include "platform/core/text.h"

namespace platform {

Hash128 Hash128::Parse(std::string_view text) {
  if (text.empty()) return {};
  Hash128 hash;
  auto read = [&](std::size_t start, std::uint64_t& half) {
    const char *first = text.data() + start, *last = first + 16;
    auto [end, error] = std::from_chars(first, last, half, 16);
    // Refuses a half in which parsing stops early, as at a letter beyond f. The length is tested
    // before any read, so `last` stays within the text.
    return error == std::errc() && end == last;
  };
  if (text.size() != 32 || !read(0, hash.High) || !read(16, hash.Low)) {
    throw FormatError("'" + std::string(text.substr(0, 40)) + "' is not a hash of 32 hexadecimal digits");
  }
  return hash;
}

std::string Hash128::ToText() const { return FormatNumber(High, "x16") + FormatNumber(Low, "x16"); }

}  // namespace platform
