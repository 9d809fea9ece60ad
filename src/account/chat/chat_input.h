#pragma once

#include "framework/component.h"
#include "framework/event.h"
#include "platform/ui/input_field.h"

namespace game {

/// Removes spaces at both ends, and tags that would work in the chats of other players.
std::string CleanChatText(std::string_view text);

/// A line in which the player writes to the visible channel. On the same object as its `EntityBehaviour`.
class ChatInputView : public Behaviour, public IComponent {
 public:
  Ref<InputField> Input;
  int MaxLength = 200;
  FIELDS(Behaviour, Input, MaxLength)
  bool WantsCaretAtEnd = false;  // moves the caret behind the text once

  static Ref<ChatInputView> Build(GameObject& parent);
  bool IsSelected() const;  // whether keys write into this line, and not into the chat window
  void SetAvailable(bool isAvailable) const;
  void LateUpdate() override;
};

struct ChatInputSendEvent : EcsEvent {};  // sent by the button next to the input

}  // namespace game
