#pragma once

#include "ui/popups/popup_base.h"

namespace platform {
class InputField;
}  // namespace platform

namespace game {

/// A popup with a text field that is cleared when the popup closes.
class ItemPopupView : public PopupBase {
 public:
  Ref<InputField> Field;  // can be null
  FIELDS(PopupBase, Field)
  void FinishHide() override;
  void OpenLater() { StartCoroutine(OpenInNextFrame()); }

 private:
  Routine OpenInNextFrame();
};

}  // namespace game
