/*
 * Prepares strings for rich texts: colours become six hex digits without alpha, and angle brackets
 * become similar characters that form no tags.
 */
#include "ui/text/color_tags.h"

#include "platform/core/mathf.h"

namespace game {

std::string UiColorUtil::ToHex(const Color& color) {
  std::string digits;
  for (float channel : {color.R, color.G, color.B}) {
    // 0.5 gives 127.5, cut to 127, which splits into 7 and 15: "7F". Channels from 0 to 1 keep
    // both digits within the table.
    int value = TruncToInt32(channel * 255);
    digits += HexDigit(value / 16);
    digits += HexDigit(value % 16);
  }
  return digits;
}
char UiColorUtil::HexDigit(int index) { return At(std::string_view("0123456789ABCDEF"), index); }

std::string WithoutMarkup(std::string_view text) { return ReplaceAll(ReplaceAll(text, "<", "‹"), ">", "›"); }

}  // namespace game
