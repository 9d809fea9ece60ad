#pragma once

#include "services/application/input_names.h"
#include "services/boot/engine_access.h"
#include "ui/text_input/text_focus.h"

namespace game {

/// Sends an event when the player presses the "cancel" key outside of a text field.
template <class E>
class ButtonEventSender : public Behaviour {
 public:
  bool Blocked = false;
  FIELDS(Behaviour, Blocked)
  std::shared_ptr<IEntity> Target;

  void Update() override {
    if (!Blocked && !TextFocus::IsEditingText() && InputNames::Button2Down()) {
      EngineAccess::SendEventToBoundEntity<E>(Target);
    }
  }
};

}  // namespace game
