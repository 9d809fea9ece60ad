#pragma once

#include "ui/text/localization.h"

namespace platform {
class Button;
class Text;
}  // namespace platform

namespace game {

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

}  // namespace game
