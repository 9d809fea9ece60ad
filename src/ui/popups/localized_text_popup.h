#pragma once

#include "ui/text/localization.h"

namespace game {

/// Shows the text of a key in the TextPopupView on the same object.
class LocalizedTextPopup : public Behaviour {
 public:
  LocalizedKey Key;
  FIELDS(Behaviour, Key)
  void Show();
};

}  // namespace game
