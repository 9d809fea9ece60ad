#pragma once

#include "ui/popups/dialog_popup.h"

namespace game {

/// A dialog that plays a sound when it opens.
class SoundDialogPopup : public DialogPopup {
 public:
  FIELDS(DialogPopup)
  void Open() override;
};

}  // namespace game
