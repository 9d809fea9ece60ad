#pragma once

#include "framework/framework.h"
#include "platform/core/color.h"

namespace game {

struct UiColorUtil {
  static std::string ToHex(const Color& color);  // as in "FF8000", for the colour tags of rich texts

 private:
  static char HexDigit(int index);
};

/// Replaces the brackets of tags, so that a player's text has no effect in a rich text.
std::string WithoutMarkup(std::string_view text);

}  // namespace game
