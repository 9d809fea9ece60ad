#pragma once

#include "framework/component.h"
#include "ui/looks/color_palette.h"
#include "ui/popups/popup_base.h"
#include "ui/text/localization.h"

namespace platform {
class Button;
class InputField;
class Selectable;
class Text;
}  // namespace platform

namespace game {

/// A notice that the back action closes.
class NoticePopup : public Behaviour {
 public:
  Ref<Component> Detail;
  FIELDS(Behaviour, Detail)

  void Show(bool withDetail);
  void Hide();
  void HideOnButton2();

  // Late: while the key is still being answered by the back action, that must find the notice open.
  void LateUpdate() override { HideOnButton2(); }
};

/// A notice that locks the back action until its button is clicked.
class LockingNotice : public Behaviour {
 public:
  Ref<platform::Text> Text;
  Ref<Button> CloseButton;
  LocalizedKey MessageKey;
  FIELDS(Behaviour, Text, CloseButton, MessageKey)

  void Show();
  void Close();  // its animator hides it
  void Hide();   // at once; the lock stays

  void Start() override;
};

/// A text of the language's table with a value in it, which has a colour of its own.
struct ColouredValueText {
  static constexpr std::string_view Placeholder = "{value}";
  static std::string Fill(const LocalizedKey& text, const PaletteColorRef& colour, std::string_view value);
};

class SlotHintMessage : public Behaviour {
 public:
  Ref<Text> Label;
  LocalizedKey Template;
  PaletteColorRef ValueColour;
  FIELDS(Behaviour, Label, Template, ValueColour)

  void Show(std::string_view value);
};

/// A popup that asks for a text, and then answers with a message about it.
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
