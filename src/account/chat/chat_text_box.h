#pragma once

#include "framework/framework.h"
#include "platform/ui/text.h"

namespace game {

/// A line of a chat: the sender's name, and the message.
class ChatTextBox : public Behaviour {
 public:
  Ref<platform::Text> Text, Message;
  FIELDS(Behaviour, Text, Message)

  void SetText(std::string_view name) const;
  void SetMessage(std::string_view text) const { Message->SetContent(text); }
  void SetNameColor(const Color& color) const { Text->SetColor(color); }
  void SetMessageColor(const Color& color) const { Message->SetColor(color); }
};

}  // namespace game
