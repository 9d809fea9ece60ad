#pragma once

#include <deque>

#include "account/chat_message.h"
#include "platform/ui/text.h"

namespace game {

/// The latest lines of a chat in one text, and a preview of the newest one.
class ChatLog : public Behaviour, public IComponent {
 public:
  static constexpr std::size_t MaxLines = 50;
  Ref<platform::Text> LogText, PreviewText;
  FIELDS(Behaviour, LogText, PreviewText)
  std::deque<ChatMessage> Lines;

  void AddLine(const ChatMessage& message);
  void FormatLine(const ChatMessage& message) const { PreviewText->SetContent(LineOf(message)); }
  void Rebuild(std::uint32_t mode, const std::vector<ChatMessage>& messages);

 private:
  static std::string LineOf(const ChatMessage& message);
  void Show() const;
};

}  // namespace game
