#pragma once

#include "framework/component.h"
#include "ui/looks/color_palette.h"
#include "ui/text/localization.h"
#include "ui/tooltips/tooltip_trigger.h"

namespace platform {
class Text;
}

namespace game {

// What the player sees while he waits.

/// A button panel that greys out and shows a spinner while its operation runs.
class BusyPanel : public ButtonPanelBase, public IComponent {
 public:
  PaletteColorRef Colour;
  Ref<Component> Spinner;
  Ref<Text> Caption;
  LocalizedKey CaptionKey;
  FIELDS(ButtonPanelBase, Colour, Spinner, Caption, CaptionKey)

  bool Busy = false;
  std::int32_t Value = 0;  // of the slot that it stands for
  bool Flag = false;

  void SetBusy(bool busy);
  void SetStep(std::uint8_t step);  // shown from 1 on
  platform::Color Color() const { return PaletteColorRef::ColorChecked(Colour); }
};

}  // namespace game
