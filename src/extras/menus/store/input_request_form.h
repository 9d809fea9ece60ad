#pragma once

#include "framework/component.h"
#include "framework/event.h"
#include "platform/core/behaviour.h"

namespace platform {
class InputField;
}

namespace game {

/// Next to an AnimatedFocusPanel: clears the text and hides the panel if the server refuses the text.
class InputRequestForm : public Behaviour, public IComponent {
 public:
  Ref<InputField> Field;
  FIELDS(Behaviour, Field)
};
// To the user, in this order, when the server has accepted the text.
struct InputRequestAcceptedEvent : EcsEvent {};
struct InputRequestFinishedEvent : EcsEvent {};

}  // namespace game
