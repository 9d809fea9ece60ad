#pragma once

#include "ui/text/localization.h"

namespace platform {
class Button;
class Text;
}  // namespace platform

namespace game {

/// A notice that blocks the back key until its button is clicked.
class LockingNotice : public Behaviour {
 public:
  Ref<platform::Text> Text;
  Ref<Button> CloseButton;
  LocalizedKey MessageKey;
  FIELDS(Behaviour, Text, CloseButton, MessageKey)

  void Show();
  void Close();  // plays the animation that hides it
  void Hide();   // hides it immediately; the back key stays blocked

  void Start() override;
};

}  // namespace game
