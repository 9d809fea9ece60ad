#pragma once

#include "ui/text/localization.h"

namespace game {

/// A TextPopupView stands beside it.
class LocalizedTextPopup : public Behaviour {
 public:
  LocalizedKey Key;
  FIELDS(Behaviour, Key)
  void Show();
};

}  // namespace game
