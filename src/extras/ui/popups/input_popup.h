#pragma once

#include "ui/popups/popup_base.h"

namespace platform {
class InputField;
class Selectable;
}  // namespace platform

namespace game {

/// A popup that asks for a text.
class InputPopup : public PopupBase {
 public:
  Ref<Selectable> SubmitButton;
  Ref<platform::InputField> InputField;
  FIELDS(PopupBase, SubmitButton, InputField)

  void Open() override;
  void Focus();
};

}  // namespace game
