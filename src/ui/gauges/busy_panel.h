#pragma once

#include "framework/component.h"
#include "ui/looks/color_palette.h"
#include "ui/text/localization.h"
#include "ui/tooltips/tooltip_trigger.h"

namespace platform {
class Text;
}

namespace game {

/// Shows a button panel that can be busy: then the panel is grey, disabled, and has a spinner.
class BusyPanel : public ButtonPanelBase, public IComponent {
 public:
  PaletteColorRef Colour;
  Ref<Component> Spinner;
  Ref<Text> Caption;
  LocalizedKey CaptionKey;
  FIELDS(ButtonPanelBase, Colour, Spinner, Caption, CaptionKey)

  bool Busy = false;
  std::int32_t Value = 0;  // value of the slot that the panel shows
  bool Flag = false;

  void SetBusy(bool busy);
  void SetStep(std::uint8_t step);  // the first step is 0, shown as 1
  platform::Color Color() const { return PaletteColorRef::ColorChecked(Colour); }
};

}  // namespace game
