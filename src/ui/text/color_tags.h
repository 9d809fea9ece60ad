#pragma once

#include "framework/framework.h"
#include "platform/core/color.h"

namespace game {

struct UiColorUtil {
  static std::string ToHex(const Color& color);  // as in "FF8000", for the colour tags of rich texts

 private:
  static char HexDigit(int index);
};

}  // namespace game
