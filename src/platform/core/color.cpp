/*
 * Converts colours between hue, floats, bytes and hex text. Bytes are the middle step for hex:
 * writing packs a Color32 into one number, and parsing splits such a number into a Color32 that
 * widens to floats.
 */
#include "platform/core/color.h"

#include <charconv>

#include "platform/core/text.h"

namespace platform {

Color Color::HSVToRGB(float h, float s, float v, bool hdr) {
  float sector = std::floor(h * 6), part = h * 6 - sector;
  float low = v * (1 - s), falling = v * (1 - s * part), rising = v * (1 - s * (1 - part));
  Color color;
  // Wrapping makes hue 1 (sector 6) the same red as hue 0. For h = 0.5 and s = v = 1, sector is 3
  // and part 0, so low is 0 and falling 1, which gives cyan (0, 1, 1).
  switch (static_cast<int>(Mathf::Repeat(sector, 6))) {
    case 1:
      color = {falling, v, low};
      break;
    case 2:
      color = {low, v, rising};
      break;
    case 3:
      color = {low, falling, v};
      break;
    case 4:
      color = {rising, low, v};
      break;
    case 5:
      color = {v, low, falling};
      break;
    default:
      color = {v, rising, low};
  }
  return hdr ? color : Color(Mathf::Clamp01(color.R), Mathf::Clamp01(color.G), Mathf::Clamp01(color.B));
}

std::string Color::ToText(std::string_view format) const { return "RGBA" + Vector4(*this).ToText(format); }

Color32::Color32(const Color& color) {
  auto byte = [](float channel) { return static_cast<std::uint8_t>(Mathf::RoundToInt(Mathf::Clamp01(channel) * 255)); };
  *this = {byte(color.R), byte(color.G), byte(color.B), byte(color.A)};
}

std::string ColorUtility::ToHtmlStringRGB(const Color& color) {
  Color32 bytes(color);
  // Six digits keep leading zeros: the bytes 0, 128, 255 become "0080FF".
  return FormatNumber(bytes.R << 16 | bytes.G << 8 | bytes.B, "X6");
}

bool ColorUtility::TryParseHtmlString(std::string_view text, Color& color) {
  // Reset first, so that each failing return leaves the promised zeros.
  color = {};
  std::string digits;
  if (!text.starts_with('#')) return false;
  // The size counts the '#', so up to four digits are doubled, the fourth being alpha.
  for (char digit : text.substr(1)) digits.append(text.size() <= 5 ? 2 : 1, digit);  // "#F80" is short for "#FF8800"
  if (digits.size() == 6) digits += "FF";
  std::uint32_t number = 0;
  auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), number, 16);
  // Parsing stops quietly at the first character that is not a hex digit, hence the comparison of
  // `end`.
  if (digits.size() != 8 || error != std::errc() || end != digits.data() + digits.size()) return false;
  auto byte = [&](int shift) { return static_cast<std::uint8_t>(number >> shift); };
  color = Color32(byte(24), byte(16), byte(8), byte(0));
  return true;
}

}  // namespace platform
