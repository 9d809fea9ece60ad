#pragma once

#include "framework/framework.h"
#include "platform/core/color.h"

namespace game {

struct UiColorUtil {
  static std::string ToHex(const Color& color);  // "FF8000", as the colour tags of rich texts take it

 private:
  static char HexDigit(int index);
};

}  // namespace game
