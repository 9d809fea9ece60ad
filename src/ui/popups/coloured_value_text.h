#pragma once

#include "ui/looks/color_palette.h"
#include "ui/text/localization.h"

namespace game {

/// Inserts a coloured value into a text of the player's language.
struct ColouredValueText {
  static constexpr std::string_view Placeholder = "{value}";
  static std::string Fill(const LocalizedKey& text, const PaletteColorRef& colour, std::string_view value);
};

}  // namespace game
