/*
 * Wraps the value in a colour tag and puts it at each placeholder of the translated text.
 */
#include "ui/popups/coloured_value_text.h"

#include "ui/text/color_tags.h"

namespace game {

std::string ColouredValueText::Fill(const LocalizedKey& text, const PaletteColorRef& colour, std::string_view value) {
  // Without a palette there is no colour to look up, so white is used.
  Color shade = colour.Palette ? colour.Color() : Color::White;
  return ReplaceAll(text.Text(), Placeholder, FormatText("<color=#{0}>{1}</color>", UiColorUtil::ToHex(shade), value));
}

}  // namespace game
