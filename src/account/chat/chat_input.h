#pragma once

#include "framework/component.h"
#include "framework/event.h"
#include "platform/ui/input_field.h"

namespace game {

/// Without blanks at its ends, and without the tags that others' games would carry out.
std::string CleanChatText(std::string_view text);

/// A single line from which the player posts in the channel that is shown. It stands beside its `EntityBehaviour`.
class ChatInputView : public Behaviour, public IComponent {
 public:
  Ref<InputField> Input;
  int MaxLength = 200;
  FIELDS(Behaviour, Input, MaxLength)
  bool WantsCaretAtEnd = false;  // once: typing goes on behind what is there

  static Ref<ChatInputView> Build(GameObject& parent);
  void LateUpdate() override;
};

struct ChatInputSendEvent : EcsEvent {};  // its button

}  // namespace game
