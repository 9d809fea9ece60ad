#pragma once

#include "ui/text/localization.h"

namespace platform {
class Text;
}

namespace game {

/// A text of the language's table that is shown on request.
class LocalizedTextView : public Behaviour {
 public:
  Ref<Text> Label;
  LocalizedKey Key;
  FIELDS(Behaviour, Label, Key)

  void Show();
};

}  // namespace game
