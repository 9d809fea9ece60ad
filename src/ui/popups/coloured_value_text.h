#pragma once

#include "ui/looks/color_palette.h"
#include "ui/text/localization.h"

namespace game {

/// A text of the language's table with a value in it, which has a colour of its own.
struct ColouredValueText {
  static constexpr std::string_view Placeholder = "{value}";
  static std::string Fill(const LocalizedKey& text, const PaletteColorRef& colour, std::string_view value);
};

}  // namespace game
