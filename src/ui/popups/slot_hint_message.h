/*
 * Declares a hint whose label shows a localized sentence with one coloured value.
 */
#pragma once

#include "ui/looks/color_palette.h"
#include "ui/text/localization.h"

namespace platform {
class Text;
}

namespace game {

class SlotHintMessage : public Behaviour {
 public:
  Ref<Text> Label;
  // The sentence marks the value's position with the placeholder of ColouredValueText.
  LocalizedKey Template;
  PaletteColorRef ValueColour;
  FIELDS(Behaviour, Label, Template, ValueColour)

  void Show(std::string_view value);
};

}  // namespace game
