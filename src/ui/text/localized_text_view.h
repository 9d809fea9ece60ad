#pragma once

#include "ui/text/localization.h"

namespace platform {
class Text;
}

namespace game {

/// Shows the text of a key on request.
class LocalizedTextView : public Behaviour {
 public:
  Ref<Text> Label;
  LocalizedKey Key;
  FIELDS(Behaviour, Label, Key)

  void Show();
};

}  // namespace game
