/*
 * Declares a label with a highlighted and a normal colour, whose texts end in a fixed suffix.
 */
#pragma once

#include "ui/looks/color_palette.h"

namespace platform {
class Text;
}

namespace game {

class TintedLabel : public Behaviour {
 public:
  // SetText adds this, so callers pass the text without it: "Go" is shown as "Go!".
  static constexpr std::string_view Suffix = "!";

  Ref<Text> Label;
  PaletteColorRef NormalColour;
  FIELDS(Behaviour, Label, NormalColour)

  void SetHighlighted(bool on);
  void SetText(std::string_view value);
};

}  // namespace game
