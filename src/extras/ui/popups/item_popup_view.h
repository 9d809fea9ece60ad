#pragma once

#include "ui/popups/popup_base.h"

namespace platform {
class InputField;
}  // namespace platform

namespace game {

/// A popup with a field that is empty again when it has gone.
class ItemPopupView : public PopupBase {
 public:
  Ref<InputField> Field;  // may be none
  FIELDS(PopupBase, Field)
  void FinishHide() override;
  void OpenLater() { StartCoroutine(OpenInNextFrame()); }

 private:
  Routine OpenInNextFrame();
};

}  // namespace game
