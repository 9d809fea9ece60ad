/*
 * Converts bytes to padded base64 text and back, three bytes to four digits at a time.
 */
#include "platform/core/base64.h"

#include "platform/core/errors.h"

namespace platform {

static constexpr std::string_view digits = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";

std::string Base64::Encode(std::span<const std::uint8_t> bytes) {
  std::string text;
  text.reserve((bytes.size() + 2) / 3 * 4);
  for (std::size_t i = 0; i < bytes.size(); i += 3) {
    std::size_t count = std::min<std::size_t>(3, bytes.size() - i);
    std::uint32_t group = 0;
    for (std::size_t k = 0; k < 3; ++k) group = group << 8 | (k < count ? bytes[i + k] : 0);
    // A group of n bytes gives n + 1 digits, and "=" fills the rest: the single byte 77 becomes
    // "TQ==".
    for (std::size_t k = 0; k < 4; ++k) text += k <= count ? digits[group >> (18 - 6 * k) & 63] : '=';
  }
  return text;
}

std::vector<std::uint8_t> Base64::Decode(std::string_view text) {
  if (text.size() % 4 != 0) throw FormatError("invalid base64: the length is not a multiple of four");
  for (int i = 0; i < 2 && text.ends_with('='); ++i) text.remove_suffix(1);
  std::vector<std::uint8_t> bytes;
  bytes.reserve(text.size() * 3 / 4);
  std::uint32_t group = 0;
  int bits = 0;
  for (char c : text) {
    std::size_t digit = digits.find(c);
    if (digit == digits.npos) throw FormatError("invalid base64: unexpected character");
    group = group << 6 | static_cast<std::uint32_t>(digit);
    // Counts the bits not yet written. For "TQ" the digits 19 and 16 give 12 bits; the upper 8
    // become the byte 77, and the 4 left over are dropped.
    if ((bits += 6) >= 8) bytes.push_back(static_cast<std::uint8_t>(group >> (bits -= 8)));
  }
  return bytes;
}

}  // namespace platform
