#pragma once

#include "framework/component.h"
#include "ui/looks/color_palette.h"
#include "ui/popups/popup_base.h"
#include "ui/text/localization.h"

namespace platform {
class InputField;
class Selectable;
class Text;
}  // namespace platform

namespace game {

/// Shows a popup that asks for a text, and afterwards a message about the entered text.
class ColoredValueMessage : public PopupBase, public IComponent {
 public:
  Ref<GameObject> InputState, MessageState;
  Ref<Selectable> ConfirmButton;
  Ref<Text> TitleText, MessageText;
  LocalizedKey TitleKey, MessageKey;
  PaletteColorRef ValueColour;
  Ref<platform::InputField> InputField;
  FIELDS(PopupBase, InputState, MessageState, ConfirmButton, TitleText, MessageText, TitleKey, MessageKey, ValueColour,
         InputField)

  void Open() override;
  void ResetToInput();
  using PopupBase::Show;
  void Show(std::string_view value);
  void SetTitleShown(bool shown);
};

}  // namespace game
